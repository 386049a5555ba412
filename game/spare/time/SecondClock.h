// Calls a function at regular intervals, until it returns false.
#pragma once

#include <functional>
#include <string>

namespace game {

class SecondClock {
  public:
    using Call = std::function<bool()>;
    // Makes the first call in the next frame, then one every `updateTimer` seconds. `index` is the
    // clock's name. Replaces a clock of the same name.
    static void AddClock(const std::string& index, float updateTimer, bool ignoreTimerScale,
                         Call onUpdateCallBack);
    static void StopTimer(const std::string& index);
};

} // namespace game
