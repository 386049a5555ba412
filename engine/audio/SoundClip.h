// A recorded sound. It stays compressed in memory and is decoded while it plays, so that long music doesn't
// delay the start.
#pragma once

#include <memory>
#include <string>

#include "engine/assets/Assets.h"

namespace engine {

class SoundClip : public Asset {
  public:
    std::string name;
    float length = 0;  // seconds
    std::string bytes; // Ogg Vorbis; empty for silence

    static std::shared_ptr<Asset> Read(const AssetSource& source);
    static std::shared_ptr<SoundClip> Silence(std::string name, float length);
};

} // namespace engine
