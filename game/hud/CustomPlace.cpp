#include "game/hud/CustomPlace.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/World.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/ui/widgets/UIDrage.h"

namespace game {

REGISTER_COMPONENT(CustomPlace)

namespace {

Vector2 PositionOf(const CustomInfo& info) {
    return {Util::ToFloat(info.posX), Util::ToFloat(info.posY)};
}

} // namespace

void CustomPlace::Arrange(const Ref<SceneObject>& control, const std::string& controlName) {
    const auto savedInfo = PlayerSetting::playerSetting->GetCustom(controlName, false);
    const CustomInfo info = savedInfo ? *savedInfo : PlayerSetting::DefaultPlace(controlName, false);
    Ref<CustomPlace> customPlace = control->Parent()->Get<CustomPlace>();
    if (!customPlace && info == PlayerSetting::DefaultPlace(controlName, false)) return;
    if (!customPlace) {
        RectTransform& controlRect = *RectOf(control.Get());
        Ref<SceneObject> wrapper = Create(controlName, control->Parent());
        auto wrapperRect = wrapper->Add<RectTransform>();
        wrapperRect->SetAnchors(controlRect.AnchorMin(), controlRect.AnchorMax());
        wrapperRect->SetAnchoredPosition(controlRect.AnchoredPosition());
        wrapperRect->SetSizeDelta(controlRect.SizeDelta());
        wrapper->SetSiblingIndex(control->SiblingIndex());
        control->SetParent(wrapper, false);
        controlRect.SetAnchors(Vector2(0.5f), Vector2(0.5f));
        controlRect.SetAnchoredPosition(Vector2(0));
        customPlace = wrapper->Add<CustomPlace>();
    }
    customPlace->SetCustom(info, false);
}

Vector2 CustomPlace::LayoutPosition() {
    if (!layoutPosition_) layoutPosition_ = Rectangle().AnchoredPosition();
    return *layoutPosition_;
}

void CustomPlace::SetCustom(const CustomInfo& info, bool isPvp) {
    const Vector2 offset = PositionOf(info) - PositionOf(PlayerSetting::DefaultPlace(info.subject, isPvp));
    Rectangle().SetAnchoredPosition(LayoutPosition() + offset);
    canMirror_ = info.subject == "Magnification_Cus";
    SetSize(info.size);
    SetOpacity(info.pellucidity);
    MoveIntoFreeArea();
}

CustomInfo CustomPlace::WithCurrentPosition(CustomInfo info, bool isPvp) {
    const Vector2 position = PositionOf(PlayerSetting::DefaultPlace(info.subject, isPvp)) +
                             Rectangle().AnchoredPosition() - LayoutPosition();
    info.posX = ToText(position.x);
    info.posY = ToText(position.y);
    return info;
}

float CustomPlace::XFromCentre() const {
    const float width = RootCanvas::Instance()->CurrentCanvas->Size().x;
    return Rectangle().AnchoredPosition().x + (Rectangle().AnchorMin().x - 0.5f) * width;
}

void CustomPlace::SetSize(int percent, float mirrorDistance) {
    const bool isMirrored = canMirror_ && XFromCentre() > mirrorDistance;
    const float scale = static_cast<float>(percent) / 100;
    transform->SetLocalScale({isMirrored ? -scale : scale, scale, scale});
    if (std::exchange(isMirrored_, isMirrored) == isMirrored) return;
    for (const Ref<Text>& label : object->AllBelow<Text>(true))
        label->transform->SetLocalScale({isMirrored ? -1 : 1, 1, 1});
}

void CustomPlace::SetOpacity(int percent) {
    object->GetOrAdd<CanvasGroup>()->alpha = static_cast<float>(percent) / 100;
}

void CustomPlace::MoveIntoFreeArea() {
    constexpr float kCardsHeight = 244; // the hunters' cards at the upper edge, and the notice below them
    constexpr float kNoticeWidth = 560; // the notice is in the middle
    RectTransform& rect = Rectangle();
    const Vector2 size = rect.Size() * transform->LocalScale().y, position = rect.AnchoredPosition();
    auto [min, max] = UIDrage::PositionLimits(rect, size);
    max.y -= kCardsHeight;
    // A control may always be as high as in the layout, unless the player has moved it below the notice.
    const bool isBelowNotice = std::abs(XFromCentre()) < (kNoticeWidth + size.x) / 2;
    if (!isBelowNotice || position.x == LayoutPosition().x) max.y = std::max(max.y, LayoutPosition().y);
    rect.SetAnchoredPosition(glm::clamp(position, min, max));
}

} // namespace game
