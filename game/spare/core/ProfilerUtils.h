// Writes five seconds of frame times into a file of the data folder, with a countdown on the screen.
#pragma once

#include <functional>

namespace game {

namespace ProfilerUtils {

void BeginRecord(); // does nothing while one runs
// Logs how many seconds it takes, done `num` times.
void ProfilerTest(int num, const std::function<void()>& e);
} // namespace ProfilerUtils

} // namespace game
