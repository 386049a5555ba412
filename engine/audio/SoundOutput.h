// Lets the device play what the game says is heard. It opens the device, unpacks the clips and feeds them on
// a thread of its own, so none of that costs a frame anything. Without a device it does nothing.
#pragma once

#include <condition_variable>
#include <memory>
#include <mutex>
#include <thread>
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
    Vector3 direction{0}; // from the ears: right, up, forward; zero is everywhere
};

class SoundOutput {
  public:
    SoundOutput();
    ~SoundOutput();

    // From now on this is heard, and nothing else.
    void Show(std::vector<HeardSound> sounds);

  private:
    void Work();

    std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<HeardSound> sounds_;
    bool news_ = false, ending_ = false;
    std::thread thread_;
};

} // namespace engine
