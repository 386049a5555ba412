// Tells a beginner what to do next: all through his first hunt, and in the next ones when he hesitates.
// Until he has once aimed well at an animal that moves, he is told in any hunt to aim ahead of it. Whoever
// has run out of breath is always told so.
#pragma once

#include <optional>
#include <string_view>

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

class HudUI_Hunt_LessonPanel : public engine::Component {
  public:
    Ref<SceneObject> Press; // a finger shows where
    Ref<SceneObject> Sign;
    Ref<Text> TextLesson;
    Ref<SceneObject> Chat; // while he writes, it lies where he would be told

    void Begin(bool isLesson); // his turn: the rifle is his
    void Hit(bool isOrgan);
    void BreathIsOut(bool isOut); // the scope has shut by itself; until the finger lets go
    void End();

    void OnLateUpdate() override; // the animals have moved
    REFLECT(HudUI_Hunt_LessonPanel, engine::Component, Press, Sign, TextLesson, Chat)

  private:
    void Teach();
    bool PreyRuns();
    void Say(std::string_view text); // empty: nothing

    std::string_view said_, next_; // the second one is for when the rifle is down again
    std::string_view missed_;      // what to say when the bullet hits nothing
    float patience_ = 0;           // seconds that he may still look around
    std::optional<Vector3> place_; // of the animal, in the last frame
    bool isLesson_ = false, isHit_ = false, flies_ = false, isOut_ = false;
};

} // namespace game
