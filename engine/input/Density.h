// How fine the screen is, for movements that shall be as long in the hand on every device.
#pragma once

namespace engine {

float DotsPerInch(); // 0: nobody knows

} // namespace engine
