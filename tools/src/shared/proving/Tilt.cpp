// Script step that tilts the device:
//
//     tilt PITCH YAW   the angles in degrees; takes a second
#include "engine/input/Motion.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;

namespace proving {

namespace {

Routine TiltDevice(Program&, const Script::Step& step) {
    Motion::Feed({step.numbers[0], step.numbers[1], 0});
    co_await RealSeconds(1);
    Motion::Feed(Vector3(0));
}

[[maybe_unused]] const bool isTiltStepRegistered = Script::Register("tilt", 2, TiltDevice);

} // namespace

} // namespace proving
