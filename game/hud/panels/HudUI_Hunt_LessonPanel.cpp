#include "game/hud/panels/HudUI_Hunt_LessonPanel.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "game/battle/BattleAICtrl.h"
#include "game/core/LanguageController.h"
#include "game/gun/Role.h"
#include "game/hud/aim/LetFingersThrough.h"
#include "game/player/Player.h"
#include "game/ui/widgets/Appear.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

REGISTER_COMPONENT(HudUI_Hunt_LessonPanel)

void HudUI_Hunt_LessonPanel::Begin(bool isLesson) {
    LetFingersThrough(*object);
    isLesson_ = isLesson;
    patience_ = isLesson ? 0 : 6;
    next_ = "hud_lesson_press";
    object->SetActive(true);
}

void HudUI_Hunt_LessonPanel::End() {
    said_ = {};
    isOut_ = false;
    for (const Ref<SceneObject>& part : {Sign, Press, Ref(object)}) part->SetActive(false);
}

void HudUI_Hunt_LessonPanel::BreathIsOut(bool isOut) {
    if (isOut == isOut_) return;
    if (!isOut && !isLesson_) return End();
    isOut_ = isOut;
    object->SetActive(true);
}

void HudUI_Hunt_LessonPanel::OnUpdate() {
    Ref<Role> hunter = Player::player->role;
    if (!hunter) return;
    if (isOut_) return Say("hud_lesson_breath");
    if (isLesson_) return Teach();
    if (hunter->ContainBuff(BuffID::GunOpenAim) || hunter->ContainBuff(BuffID::GunAim)) return End();
    patience_ -= engine::Time::realDt;
    if (patience_ <= 0) Say(next_);
}

// While a bullet flies that far, it is somewhere else.
static bool PreyRuns() {
    auto* roster = Battle().animals;
    if (!roster) return false;
    return std::ranges::any_of(roster->CurrentNodeAIs, [](const Ref<AIBase>& animal) {
        const Ref<HuntAITransform> view = animal && !animal->isDead() ? animal->aiView : nullptr;
        return view && (view->CurPlayAnimName == "Run" || view->CurPlayAnimName == "Trot");
    });
}

void HudUI_Hunt_LessonPanel::Teach() {
    const Role& hunter = *Player::player->role;
    if (hunter.ContainBuff(BuffID::HuntGunFire)) { // what it did is seen meanwhile
        if (!flies_) missed_ = PreyRuns() ? "hud_lesson_ahead" : "hud_lesson_missed";
        flies_ = true;
        next_ = isHit_ ? "hud_lesson_hurt" : missed_;
        return Say({});
    }
    isHit_ = flies_ = false;
    if (hunter.ContainBuff(BuffID::GunAim)) return Say(PreyRuns() ? "hud_lesson_lead" : "hud_lesson_point");
    Say(hunter.ContainBuff(BuffID::GunOpenAim) ? std::string_view() : next_);
}

void HudUI_Hunt_LessonPanel::Say(std::string_view text) {
    if (said_ == text) return;
    said_ = text;
    if (!text.empty()) TextLesson->text = Words(text);
    Appear(Sign, !text.empty());
    Appear(Press, !text.empty() && text == next_);
}

} // namespace game
