// Lets the machine play what the game says is heard. It opens the device, unpacks the clips and feeds them on
// a thread of its own, so none of that costs a frame anything. Without a device it does nothing.
#pragma once

#include <future>
#include <memory>
#include <thread>

#include "engine/audio/SoundOutput.h"

namespace engine {

class SoundDevice : public SoundOutput {
  public:
    SoundDevice();
    ~SoundDevice() override; // takes two seconds at most, whatever the machine's sound server does
    void Show(std::vector<HeardSound> sounds, double seconds) override;

  private:
    struct Speaker;
    std::shared_ptr<Speaker> speaker_;
    std::future<void> ended_;
    std::thread thread_;
};

} // namespace engine
