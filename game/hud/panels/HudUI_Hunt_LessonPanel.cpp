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

void HudUI_Hunt_LessonPanel::Begin(bool isLesson) {
    LetTouchesThrough(*object);
    constexpr int kBeginnerHunts = 3;
    isLesson_ = isLesson;
    delay_ = isLesson ? 0 : 6;
    next_ = isLesson || HunterPlayer::hunterPlayer->BattleCount < kBeginnerHunts ? "hud_lesson_press" : "";
    object->SetActive(true);
}

void HudUI_Hunt_LessonPanel::End() {
    said_ = next_ = {};
    isOutOfBreath_ = flies_ = false;
    lastPosition_.reset();
    for (const Ref<SceneObject>& part : {Sign, Press, Ref(object)}) part->SetActive(false);
}

void HudUI_Hunt_LessonPanel::BreathIsOut(bool isOut) {
    isOutOfBreath_ = isOut;
    if (isOut) object->SetActive(true);
}

void HudUI_Hunt_LessonPanel::Hit(bool isOrgan) {
    isHit_ = true;
    if (isOrgan && flies_ && missed_ == "hud_lesson_ahead") kKnowsToAimAhead = true;
}

void HudUI_Hunt_LessonPanel::OnLateUpdate() {
    if (!Player::player->role) return;
    if (isOutOfBreath_) return Say("hud_lesson_breath");
    Teach();
}

// Returns whether the player must aim ahead of the animal. That is so if it moves by more than half the size
// of its lungs while the bullet flies.
bool HudUI_Hunt_LessonPanel::PreyRuns() {
    auto* roster = Battle().animals;
    const auto rifle = Player::player->role->HuntRifle();
    if (!roster || !rifle || !rifle->HuntBullet) return false;
    const auto prey = std::ranges::find_if(roster->CurrentNodeAIs, [](const Ref<AIBase>& animal) {
        return animal && !animal->isDead() && animal->aiView;
    });
    if (prey == roster->CurrentNodeAIs.end()) return false;
    const HuntAITransform& view = *(*prey)->aiView;
    const auto lungs = std::ranges::find(view.AnimalParts, E_BodyPort::Lung, &HuntAnimalPart::PartType);
    if (lungs == view.AnimalParts.end() || !(*lungs)->Render) return false;
    const Vector3 size = (*lungs)->Render->WorldBounds().Size(), place = view.transform->Position(),
                  before = std::exchange(lastPosition_, place).value_or(place);
    const float flight =
        glm::distance(place, Player::player->role->transform->Position()) / rifle->HuntBullet->Speed;
    return glm::distance(place, before) * flight > Time::dt * std::max(size.x, size.z) / 2;
}

void HudUI_Hunt_LessonPanel::Teach() {
    const Role& hunter = *Player::player->role;
    const bool runs = (isLesson_ || !kKnowsToAimAhead) && PreyRuns();
    auto lesson = [this](std::string_view text) { return isLesson_ ? text : std::string_view(); };
    if (hunter.ContainBuff(BuffID::HuntGunFire)) { // a bullet flies, or its result is shown
        if (!flies_) missed_ = runs ? "hud_lesson_ahead" : lesson("hud_lesson_missed");
        flies_ = true;
        next_ = isHit_ ? lesson("hud_lesson_hurt") : missed_;
        return Say({});
    }
    isHit_ = flies_ = false;
    if (hunter.ContainBuff(BuffID::GunAim)) return Say(runs ? "hud_lesson_lead" : lesson("hud_lesson_point"));
    if (hunter.ContainBuff(BuffID::GunOpenAim)) {
        next_ = lesson(next_);
        delay_ = 0;
        return Say({});
    }
    delay_ -= Time::realDt;
    Say(delay_ <= 0 && !Chat->ActiveInScene() ? next_ : std::string_view());
}

void HudUI_Hunt_LessonPanel::Say(std::string_view text) {
    if (said_ == text) return;
    said_ = text;
    if (!text.empty()) TextLesson->text = Words(text);
    Appear(Sign, !text.empty());
    // After a miss in a later hunt, players already know where to press.
    Appear(Press, !text.empty() && text == next_ && (isLesson_ || text != missed_));
}

} // namespace game
