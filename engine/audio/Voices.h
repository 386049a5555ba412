// Plays sounds on the current OpenAL device. Fades loops in and out, and fades out sounds that end early, so
// that nothing clicks.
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

    // `seconds` is the time since the last call. Call it several times a second, because it also refills the
    // buffers.
    void Update(const std::vector<HeardSound>& sounds, double seconds);
    bool Silent() const { return voices_.empty(); }

  private:
    class Voice;
    std::map<int, std::unique_ptr<Voice>> voices_; // by `HeardSound::id`
};

} // namespace engine
