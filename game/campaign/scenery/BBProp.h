// Props that blink: a signal lamp, the eye of a machine.
#pragma once

#include <memory>

#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class BBProp : public Component { // blinks by itself while it is enabled
  public:
    Color color;          // when it is lit
    Color c{0, 0, 0, 1};  // when it is dark
    float Time = 2;       // seconds between two blinks
    float StayTime = -1;  // seconds of blinking; -1: endless
    float bbInterval = 1; // seconds to light up; going dark takes as long

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(BBProp, Component, color, c, Time, StayTime, bbInterval)

  private:
    static Routine Blink(Ref<BBProp> self);
    RoutineHandle blinkRoutine_;
    std::shared_ptr<Material> material_;
    Tween glowTween_;
};

class BBPropCtrl : public Component { // flashes when `FlashLight` is called
  public:
    Color c{0, 0, 0, 1};
    float bbTime = 0.5f;
    void FlashLight(const std::string& seconds); // lights up and goes dark, `seconds` each; empty: `bbTime`
    void OnDisabled() override { flashSequence_.Kill(); }

    REFLECT(BBPropCtrl, Component, c, bbTime, FlashLight)

  private:
    Sequence flashSequence_;
};

} // namespace game
