#include "engine/frame/Time.h"

#include <chrono>

namespace engine {

namespace {
std::function<double()>& CustomClock() {
    static std::function<double()> clock;
    return clock;
}
} // namespace

double Time::UnixNow() {
    if (CustomClock()) return CustomClock()();
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void Time::SetUnixClock(std::function<double()> clock) {
    CustomClock() = std::move(clock);
}

} // namespace engine
