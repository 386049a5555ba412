#include "game/screens/settings/CustomChange.h"

namespace game {

REGISTER_COMPONENT(CustomChange)

void CustomChange::InitInfo(bool isPvp) {
    const auto savedInfo = PlayerSetting::playerSetting->GetCustom(object->name, isPvp);
    tempCustomInfo = savedInfo ? *savedInfo : PlayerSetting::DefaultPlace(object->name, isPvp);
    Placement()->SetCustom(tempCustomInfo, isPvp);
}

void CustomChange::SaveInfo(bool isPvp) {
    tempCustomInfo = Placement()->WithCurrentPosition(tempCustomInfo, isPvp);
    PlayerSetting::playerSetting->RefCustomInfo(std::make_shared<CustomInfo>(tempCustomInfo), isPvp);
}

void CustomChange::ChangeScale(float percent) {
    // In canvas units. The zoom control is mirrored while it is in the right half of the screen. The
    // tolerance keeps it from flipping back and forth near the middle while the player changes its size.
    constexpr float kFlipTolerance = 50;
    tempCustomInfo.size = static_cast<int32_t>(percent);
    Placement()->SetSize(tempCustomInfo.size, kFlipTolerance);
    Placement()->MoveIntoFreeArea();
}

void CustomChange::PellucidityChange(float percent) {
    tempCustomInfo.pellucidity = static_cast<int32_t>(percent);
    Placement()->SetOpacity(tempCustomInfo.pellucidity);
}

void CustomChange::Move(Vector2 offset) {
    auto* rect = RectOf(object);
    rect->SetAnchoredPosition(rect->AnchoredPosition() + offset);
    RefWeaponBtnPos();
}

void CustomChange::RefWeaponBtnPos() {
    Placement()->MoveIntoFreeArea();
    Placement()->SetSize(tempCustomInfo.size);
}

} // namespace game
