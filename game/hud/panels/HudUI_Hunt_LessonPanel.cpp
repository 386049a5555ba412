#include "game/hud/panels/HudUI_Hunt_LessonPanel.h"

#include "game/core/LanguageController.h"
#include "game/gun/Role.h"
#include "game/hud/aim/LetFingersThrough.h"
#include "game/player/Player.h"
#include "game/ui/widgets/Appear.h"

namespace game {

REGISTER_COMPONENT(HudUI_Hunt_LessonPanel)

void HudUI_Hunt_LessonPanel::Begin() {
    LetFingersThrough(*object);
    next_ = "hud_lesson_press";
    object->SetActive(true);
}

void HudUI_Hunt_LessonPanel::End() {
    object->SetActive(false);
}

void HudUI_Hunt_LessonPanel::OnUpdate() {
    Ref<Role> hunter = Player::player->role;
    if (!hunter) return;
    if (hunter->ContainBuff(BuffID::HuntGunFire)) { // what it did is seen meanwhile
        next_ = isHit_ ? "hud_lesson_hurt" : "hud_lesson_missed";
        return Say(nullptr);
    }
    isHit_ = false;
    if (hunter->ContainBuff(BuffID::GunAim)) return Say("hud_lesson_point");
    Say(hunter->ContainBuff(BuffID::GunOpenAim) ? nullptr : next_);
}

void HudUI_Hunt_LessonPanel::Say(const char* text) {
    if (said_ == text) return;
    said_ = text;
    if (text) TextLesson->text = Words(text);
    Appear(Sign, text != nullptr);
    Appear(Press, text && text == next_);
}

} // namespace game
