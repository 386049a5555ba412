// Tells a beginner what to do next, for as long as he hunts his first animal.
#pragma once

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

class HudUI_Hunt_LessonPanel : public engine::Component {
  public:
    Ref<SceneObject> Press; // a finger shows where
    Ref<SceneObject> Sign;
    Ref<Text> TextLesson;

    void Begin(); // the rifle is his
    void Hit() { isHit_ = true; }
    void End();

    void OnUpdate() override;
    REFLECT(HudUI_Hunt_LessonPanel, engine::Component, Press, Sign, TextLesson)

  private:
    void Say(const char* text); // none: nothing

    const char* said_ = nullptr;
    const char* next_ = nullptr; // when the rifle is down again
    bool isHit_ = false;
};

} // namespace game
