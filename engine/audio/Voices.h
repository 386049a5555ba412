// Sounds what is heard, in whichever device is open. Whatever ends early and every loop is faded, so that
// nothing clicks.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/audio/SoundOutput.h"

namespace engine {

class Voices {
  public:
    Voices();
    ~Voices();

    // `seconds` since the last time. To be called several times a second: the voices are fed by it.
    void Show(const std::vector<HeardSound>& sounds, double seconds);
    bool Silent() const { return voices_.empty(); }

  private:
    class Voice;
    std::map<int, std::unique_ptr<Voice>> voices_; // by the sound's id
};

} // namespace engine
