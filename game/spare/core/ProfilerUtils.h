// Writes the frame times of five seconds to a file in the data folder, with a countdown on the screen.
#pragma once

#include <functional>

namespace game {

namespace ProfilerUtils {

void BeginRecord(); // does nothing during a recording
// Runs `e` `num` times, and logs how many seconds that takes.
void ProfilerTest(int num, const std::function<void()>& e);
} // namespace ProfilerUtils

} // namespace game
