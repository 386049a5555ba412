// A recorded sound. It stays compressed in memory and is unpacked while it plays, so that long music costs no
// start-up.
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
