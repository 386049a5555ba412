// Tells a beginner what to do next: all through his first hunt, and in the next ones when he hesitates.
// Whoever has run out of breath is told so in any hunt.
#pragma once

#include <string_view>

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

class HudUI_Hunt_LessonPanel : public engine::Component {
  public:
    Ref<SceneObject> Press; // a finger shows where
    Ref<SceneObject> Sign;
    Ref<Text> TextLesson;

    void Begin(bool isLesson); // his turn: the rifle is his
    void Hit() { isHit_ = true; }
    void BreathIsOut(bool isOut); // the scope has shut by itself; until the finger lets go
    void End();

    void OnUpdate() override;
    REFLECT(HudUI_Hunt_LessonPanel, engine::Component, Press, Sign, TextLesson)

  private:
    void Teach();
    void Say(std::string_view text); // empty: nothing

    std::string_view said_, next_; // the second one is for when the rifle is down again
    std::string_view missed_;      // what to say when the bullet hits nothing
    float patience_ = 0;           // seconds that he may still look around
    bool isLesson_ = false, isHit_ = false, flies_ = false, isOut_ = false;
};

} // namespace game
