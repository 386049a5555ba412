// Props that blink: a signal lamp, the eye of a machine.
#pragma once

#include <memory>

#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class BBProp : public Component { // by itself, for as long as it is seen
  public:
    Color color;          // at its brightest,
    Color c{0, 0, 0, 1};  // and when it is off
    float Time = 2;       // seconds between two blinks
    float StayTime = -1;  // of blinking; -1: for ever
    float bbInterval = 1; // for the way up, and for the way down

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(BBProp, Component, color, c, Time, StayTime, bbInterval)

  private:
    static Routine Blink(Ref<BBProp> self);
    engine::RoutineHandle blinking_;
    std::shared_ptr<Material> material_;
    engine::Tween glow_;
};

class BBPropCtrl : public Component { // when it is told to
  public:
    Color c{0, 0, 0, 1};
    float bbTime = 0.5f;
    void FlashLight(const std::string& seconds); // each way; none: `bbTime`
    void OnDisabled() override { glow_.Kill(); }

    REFLECT(BBPropCtrl, Component, c, bbTime, FlashLight)

  private:
    engine::Sequence glow_;
};

} // namespace game
