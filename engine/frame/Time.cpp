#include "engine/frame/Time.h"

#include <chrono>

namespace engine {

namespace {
std::function<double()>& Clock() {
    static std::function<double()> clock;
    return clock;
}
} // namespace

double Time::UnixNow() {
    if (Clock()) return Clock()();
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void Time::SetUnixClock(std::function<double()> clock) {
    Clock() = std::move(clock);
}

} // namespace engine
