#include "game/screens/settings/CustomChange.h"

namespace game {

REGISTER_COMPONENT(CustomChange)

void CustomChange::InitInfo(bool isPvp) {
    const auto saved = PlayerSetting::playerSetting->GetCustom(object->name, isPvp);
    tempCustomInfo = saved ? *saved : PlayerSetting::DefaultPlace(object->name, isPvp);
    Place()->SetCustom(tempCustomInfo, isPvp);
}

void CustomChange::SaveInfo(bool isPvp) {
    tempCustomInfo = Place()->Entry(tempCustomInfo, isPvp);
    PlayerSetting::playerSetting->RefCustomInfo(std::make_shared<CustomInfo>(tempCustomInfo), isPvp);
}

void CustomChange::ChangeScale(float percent) {
    // In canvas units. The zoom control is mirrored while it is in the right half of the screen. The
    // tolerance keeps it from flipping back and forth near the middle while the player changes its size.
    constexpr float kFlipTolerance = 50;
    tempCustomInfo.size = static_cast<int32_t>(percent);
    Place()->SetSize(tempCustomInfo.size, kFlipTolerance);
    Place()->KeepClear();
}

void CustomChange::PellucidityChange(float percent) {
    tempCustomInfo.pellucidity = static_cast<int32_t>(percent);
    Place()->SetOpacity(tempCustomInfo.pellucidity);
}

void CustomChange::Move(Vector2 offset) {
    auto* rect = RectOf(object);
    rect->SetAnchoredPosition(rect->AnchoredPosition() + offset);
    RefWeaponBtnPos();
}

void CustomChange::RefWeaponBtnPos() {
    Place()->KeepClear();
    Place()->SetSize(tempCustomInfo.size);
}

} // namespace game
