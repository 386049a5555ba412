// Where the game's sound goes: to the device of this machine, or into a file.
#pragma once

#include <memory>
#include <vector>

#include "engine/audio/SoundClip.h"
#include "engine/base/Math.h"

namespace engine {

// One sound at one moment. The same id in the next list is the same sound, going on.
struct HeardSound {
    int id = 0;
    std::shared_ptr<SoundClip> clip;
    double from = 0; // seconds into the clip, when it begins
    bool loop = false, paused = false;
    float gain = 1, pitch = 1;
    float treble = 1;     // what is left of it, after its way through the air
    Vector3 direction{0}; // from the ears: right, up, forward; zero is everywhere
};

class SoundOutput {
  public:
    virtual ~SoundOutput() = default;

    // From now on this is heard, and nothing else. `seconds` of the game's real clock have passed since.
    virtual void Show(std::vector<HeardSound> sounds, double seconds) = 0;
};

} // namespace engine
