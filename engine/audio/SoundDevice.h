// Lets the machine play what the game says is heard. It opens the device, unpacks the clips and feeds them on
// a thread of its own, so none of that costs a frame anything. Without a device it does nothing.
#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/audio/SoundOutput.h"

namespace engine {

class SoundDevice : public SoundOutput {
  public:
    SoundDevice();
    ~SoundDevice() override;
    void Show(std::vector<HeardSound> sounds, double seconds) override;

  private:
    void Work();

    std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<HeardSound> sounds_;
    bool news_ = false, ending_ = false;
    std::thread thread_;
};

} // namespace engine
