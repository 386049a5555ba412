// Calls something again and again, by name, until it answers no.
#pragma once

#include <functional>
#include <string>

namespace game {

class SecondClock {
  public:
    using Call = std::function<bool()>;
    // First in the next frame, then every `updateTimer` seconds. Takes the place of one of the same name.
    static void AddClock(const std::string& index, float updateTimer, bool ignoreTimerScale,
                         Call onUpdateCallBack);
    static void StopTimer(const std::string& index);
};

} // namespace game
