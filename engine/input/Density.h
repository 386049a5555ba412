// The screen's pixel density, for gestures that should have the same physical length on every device.
#pragma once

namespace engine {

float DotsPerInch(); // 0 = unknown

} // namespace engine
