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

Vector2 Numbers(const CustomInfo& info) {
    return {Util::ToFloat(info.posX), Util::ToFloat(info.posY)};
}

} // namespace

void CustomPlace::Arrange(const Ref<SceneObject>& control, const std::string& subject) {
    const auto wanted = PlayerSetting::playerSetting->GetCustom(subject, false);
    const CustomInfo info = wanted ? *wanted : PlayerSetting::DefaultPlace(subject, false);
    Ref<CustomPlace> place = control->Parent()->Get<CustomPlace>();
    if (!place && info == PlayerSetting::DefaultPlace(subject, false)) return;
    if (!place) {
        RectTransform& inner = *RectOf(control.Get());
        Ref<SceneObject> frame = Create(subject, control->Parent());
        auto outer = frame->Add<RectTransform>();
        outer->SetAnchors(inner.AnchorMin(), inner.AnchorMax());
        outer->SetAnchoredPosition(inner.AnchoredPosition());
        outer->SetSizeDelta(inner.SizeDelta());
        frame->SetSiblingIndex(control->SiblingIndex());
        control->SetParent(frame, false);
        inner.SetAnchors(Vector2(0.5f), Vector2(0.5f));
        inner.SetAnchoredPosition(Vector2(0));
        place = frame->Add<CustomPlace>();
    }
    place->SetCustom(info, false);
}

Vector2 CustomPlace::LayoutPosition() {
    if (!layoutPosition_) layoutPosition_ = Rectangle().AnchoredPosition();
    return *layoutPosition_;
}

void CustomPlace::SetCustom(const CustomInfo& info, bool isPvp) {
    const Vector2 moved = Numbers(info) - Numbers(PlayerSetting::DefaultPlace(info.subject, isPvp));
    Rectangle().SetAnchoredPosition(LayoutPosition() + moved);
    canMirror_ = info.subject == "Magnification_Cus";
    SetSize(info.size);
    SetOpacity(info.pellucidity);
    KeepClear();
}

CustomInfo CustomPlace::Entry(CustomInfo info, bool isPvp) {
    const Vector2 place = Numbers(PlayerSetting::DefaultPlace(info.subject, isPvp)) +
                          Rectangle().AnchoredPosition() - LayoutPosition();
    info.posX = ToText(place.x);
    info.posY = ToText(place.y);
    return info;
}

float CustomPlace::RightOfCentre() const {
    const float width = RootCanvas::Instance()->CurrentCanvas->Size().x;
    return Rectangle().AnchoredPosition().x + (Rectangle().AnchorMin().x - 0.5f) * width;
}

void CustomPlace::SetSize(int percent, float beyond) {
    const bool isMirrored = canMirror_ && RightOfCentre() > beyond;
    const float scale = static_cast<float>(percent) / 100;
    transform->SetLocalScale({isMirrored ? -scale : scale, scale, scale});
    if (std::exchange(isMirrored_, isMirrored) == isMirrored) return;
    for (const Ref<Text>& words : object->AllBelow<Text>(true))
        words->transform->SetLocalScale({isMirrored ? -1 : 1, 1, 1});
}

void CustomPlace::SetOpacity(int percent) {
    object->GetOrAdd<CanvasGroup>()->alpha = static_cast<float>(percent) / 100;
}

void CustomPlace::KeepClear() {
    constexpr float kCards = 244; // height of the hunters' cards at the upper edge, and of the notice below
    constexpr float kNoticeWidth = 560; // the notice is in the middle
    RectTransform& rect = Rectangle();
    const Vector2 size = rect.Size() * transform->LocalScale().y, place = rect.AnchoredPosition();
    auto [least, most] = UIDrage::WholeOnCanvas(rect, size);
    most.y -= kCards;
    // A control may always be as high as in the layout, unless the player has moved it below the notice.
    const bool isBelowNotice = std::abs(RightOfCentre()) < (kNoticeWidth + size.x) / 2;
    if (!isBelowNotice || place.x == LayoutPosition().x) most.y = std::max(most.y, LayoutPosition().y);
    rect.SetAnchoredPosition(glm::clamp(place, least, most));
}

} // namespace game
