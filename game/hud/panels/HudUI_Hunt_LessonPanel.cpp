#include "game/hud/panels/HudUI_Hunt_LessonPanel.h"

#include <algorithm>
#include <utility>

#include "engine/frame/Time.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/Kept.h"
#include "game/core/LanguageController.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/hud/aim/LetTouchesThrough.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/ui/widgets/Appear.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"

namespace game {

REGISTER_COMPONENT(HudUI_Hunt_LessonPanel)

void HudUI_Hunt_LessonPanel::Begin(bool isTutorial) {
    LetTouchesThrough(*object);
    constexpr int kBeginnerHunts = 3;
    isTutorial_ = isTutorial;
    adviceDelay_ = isTutorial ? 0 : 6;
    nextAdvice_ =
        isTutorial || HunterPlayer::hunterPlayer->BattleCount < kBeginnerHunts ? "hud_lesson_press" : "";
    object->SetActive(true);
}

void HudUI_Hunt_LessonPanel::End() {
    shownAdvice_ = nextAdvice_ = {};
    isOutOfBreath_ = isBulletFlying_ = false;
    lastAnimalPosition_.reset();
    for (const Ref<SceneObject>& each : {Sign, Press, Ref(object)}) each->SetActive(false);
}

void HudUI_Hunt_LessonPanel::SetOutOfBreath(bool isOutOfBreath) {
    isOutOfBreath_ = isOutOfBreath;
    if (isOutOfBreath) object->SetActive(true);
}

void HudUI_Hunt_LessonPanel::OnAnimalHit(bool isOrganHit) {
    isAnimalHit_ = true;
    if (isOrganHit && isBulletFlying_ && missAdvice_ == "hud_lesson_ahead") kKnowsToAimAhead = true;
}

void HudUI_Hunt_LessonPanel::OnLateUpdate() {
    if (!Player::player->role) return;
    if (isOutOfBreath_) return ShowAdvice("hud_lesson_breath");
    UpdateAdvice();
}

// Returns whether the player must aim ahead of the animal. That is so if it moves by more than half the size
// of its lungs while the bullet flies. Also stores the animal's position, so call it once per frame.
bool HudUI_Hunt_LessonPanel::MustAimAhead() {
    auto* roster = Battle().animals;
    const auto rifle = Player::player->role->HuntRifle();
    if (!roster || !rifle || !rifle->HuntBullet) return false;
    const auto prey = std::ranges::find_if(roster->CurrentNodeAIs, [](const Ref<AIBase>& animal) {
        return animal && !animal->isDead() && animal->aiView;
    });
    if (prey == roster->CurrentNodeAIs.end()) return false;
    const HuntAITransform& animalView = *(*prey)->aiView;
    const auto lungs = std::ranges::find(animalView.AnimalParts, E_BodyPort::Lung, &HuntAnimalPart::PartType);
    if (lungs == animalView.AnimalParts.end() || !(*lungs)->Render) return false;
    const Vector3 lungSize = (*lungs)->Render->WorldBounds().Size(),
                  animalPosition = animalView.transform->Position(),
                  lastAnimalPosition =
                      std::exchange(lastAnimalPosition_, animalPosition).value_or(animalPosition);
    const float flightSeconds =
        glm::distance(animalPosition, Player::player->role->transform->Position()) / rifle->HuntBullet->Speed;
    return glm::distance(animalPosition, lastAnimalPosition) * flightSeconds >
           Time::dt * std::max(lungSize.x, lungSize.z) / 2;
}

void HudUI_Hunt_LessonPanel::UpdateAdvice() {
    const Role& hunter = *Player::player->role;
    const bool mustAimAhead = (isTutorial_ || !kKnowsToAimAhead) && MustAimAhead();
    auto adviceInTutorial = [this](std::string_view textKey) {
        return isTutorial_ ? textKey : std::string_view();
    };
    if (hunter.ContainBuff(BuffID::HuntGunFire)) { // a bullet flies, or its result is shown
        if (!isBulletFlying_)
            missAdvice_ = mustAimAhead ? "hud_lesson_ahead" : adviceInTutorial("hud_lesson_missed");
        isBulletFlying_ = true;
        nextAdvice_ = isAnimalHit_ ? adviceInTutorial("hud_lesson_hurt") : missAdvice_;
        return ShowAdvice({});
    }
    isAnimalHit_ = isBulletFlying_ = false;
    if (hunter.ContainBuff(BuffID::GunAim))
        return ShowAdvice(mustAimAhead ? "hud_lesson_lead" : adviceInTutorial("hud_lesson_point"));
    if (hunter.ContainBuff(BuffID::GunOpenAim)) {
        nextAdvice_ = adviceInTutorial(nextAdvice_);
        adviceDelay_ = 0;
        return ShowAdvice({});
    }
    adviceDelay_ -= Time::realDt;
    ShowAdvice(adviceDelay_ <= 0 && !Chat->ActiveInScene() ? nextAdvice_ : std::string_view());
}

void HudUI_Hunt_LessonPanel::ShowAdvice(std::string_view textKey) {
    if (shownAdvice_ == textKey) return;
    shownAdvice_ = textKey;
    if (!textKey.empty()) TextLesson->text = Words(textKey);
    Appear(Sign, !textKey.empty());
    // After a miss in a later hunt, players already know where to press.
    Appear(Press, !textKey.empty() && textKey == nextAdvice_ && (isTutorial_ || textKey != missAdvice_));
}

} // namespace game
