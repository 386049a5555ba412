// Plays the game's sound on this machine. A background thread opens the device and decodes the clips, so that
// no frame waits for it. Does nothing if there is no device.
#pragma once

#include <future>
#include <memory>
#include <thread>

#include "engine/audio/SoundOutput.h"

namespace engine {

class SoundDevice : public SoundOutput {
  public:
    SoundDevice();
    ~SoundDevice() override; // takes at most two seconds, even if the sound server hangs
    void Update(std::vector<HeardSound> sounds, double seconds) override;

  private:
    struct Speaker;
    std::shared_ptr<Speaker> speaker_; // plays on `thread_`, and is shared with it
    std::future<void> threadEnd_;      // ready when `thread_` has finished
    std::thread thread_;
};

} // namespace engine
