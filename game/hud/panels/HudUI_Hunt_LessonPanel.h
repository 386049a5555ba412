// Tells beginners what to do next: all through the tutorial, and in their first hunts when they hesitate.
// Advice to aim ahead of a moving animal is given in every hunt, until the player has once done it well.
// Players who run out of breath are always told so.
#pragma once

#include <optional>
#include <string_view>

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

class HudUI_Hunt_LessonPanel : public Component {
  public:
    Ref<SceneObject> Press; // a finger that shows where to press
    Ref<SceneObject> Sign;
    Ref<Text> TextLesson;
    Ref<SceneObject> Chat; // the chat's picker; covers the advice while open

    void Begin(bool isTutorial); // the player's turn begins
    void OnAnimalHit(bool isOrganHit);
    void
    SetOutOfBreath(bool isOutOfBreath); // true when the scope closes by itself, false when the finger lifts
    void End();

    void OnLateUpdate() override; // after the animals have moved
    REFLECT(HudUI_Hunt_LessonPanel, Component, Press, Sign, TextLesson, Chat)

  private:
    void UpdateAdvice();
    bool MustAimAhead();
    void ShowAdvice(std::string_view textKey); // an empty key hides the advice

    std::string_view shownAdvice_, nextAdvice_; // text keys: shown now; shown once the rifle is lowered
    std::string_view missAdvice_;               // advice if the bullet misses
    float adviceDelay_ = 0;                     // seconds until advice is given
    std::optional<Vector3> lastAnimalPosition_; // the animal's position in the last frame
    bool isTutorial_ = false, isAnimalHit_ = false, isBulletFlying_ = false, isOutOfBreath_ = false;
};

} // namespace game
