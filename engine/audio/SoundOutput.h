// An output for the game's sound: the device of this machine, or a file.
#pragma once

#include <memory>
#include <vector>

#include "engine/audio/SoundClip.h"
#include "engine/base/Math.h"

namespace engine {

// The state of one sound at one moment. A sound keeps its `id` until it ends or jumps to another position.
struct HeardSound {
    int id = 0;
    std::shared_ptr<SoundClip> clip;
    double secondsIntoClip = 0; // used only when the sound starts
    bool loop = false, paused = false;
    float gain = 1, pitch = 1;
    float treble = 1;     // fraction of the high frequencies that remains at this distance
    Vector3 direction{0}; // from the listener: right, up, forward; zero = not placed
};

class SoundOutput {
  public:
    virtual ~SoundOutput() = default;

    // Replaces everything that is heard. `seconds` is the unscaled game time since the last call.
    virtual void Update(std::vector<HeardSound> sounds, double seconds) = 0;
};

} // namespace engine
