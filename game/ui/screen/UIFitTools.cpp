#include "game/ui/screen/UIFitTools.h"

#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/ui/screen/SafeArea.h"

namespace game {

REGISTER_COMPONENT(UIFitTools)
REGISTER_COMPONENT(UIFitTools_Pos)
REGISTER_COMPONENT(UIFitTools_Pos_Dynamic)

namespace {
float LostWidth() {
    return RootCanvas::Width - RootCanvas::SafeWidth;
}
auto& OrientationChanged() {
    return *EventCenter::GetEvent(ConstKey::Event_ScreenOrientationChange);
}
} // namespace

// ---- UIFitTools ----

void UIFitTools::OnStarted() {
    auto* rect = RectOf(object);
    startPosition_ = rect->AnchoredPosition();
    startSizeDelta_ = rect->SizeDelta();
    SetSize(Screen::Orientation());
    OrientationChanged().Register(this, &UIFitTools::SetSize);
}

void UIFitTools::OnDestroyed() {
    OrientationChanged().Unregister(this, &UIFitTools::SetSize);
}

void UIFitTools::SetSize(ScreenOrientation orientation) {
    if (orientation != ScreenOrientation::Landscape && orientation != ScreenOrientation::LandscapeRight)
        return;
    auto* rect = RectOf(object);
    bool spansParent = rect->AnchorMin() == Vector2(0) && rect->AnchorMax() == Vector2(1);
    GameDebug::Log(spansParent ? "全屏适配" : isStretchAll ? "强制全屏适配" : "中心点适配");
    if (spansParent || isStretchAll)
        FitStretched(orientation);
    else
        FitCentred(orientation);
}

void UIFitTools::FitStretched(ScreenOrientation orientation) {
    Vector2 left(0), right(0);
    if (orientation == ScreenOrientation::Landscape && fitType != FitType::Fit_Right)
        left.x = LostWidth() / 2;
    if (orientation == ScreenOrientation::LandscapeRight && fitType != FitType::Fit_Left)
        right.x = -LostWidth() / 2;
    RectOf(object)->SetOffsets(left, right);
}

void UIFitTools::FitCentred(ScreenOrientation orientation) {
    auto* rect = RectOf(object);
    rect->SetAnchoredPosition(startPosition_);
    rect->SetSizeDelta(startSizeDelta_);
    bool cutOutLeft = orientation == ScreenOrientation::Landscape;
    GameDebug::Log(cutOutLeft ? "左边适配" : "右边适配");
    if (fitType == (cutOutLeft ? FitType::Fit_Right : FitType::Fit_Left)) return;
    rect->SetWidth(RootCanvas::SafeWidth);
    rect->SetAnchoredX(startPosition_.x + LostWidth() * (cutOutLeft ? 0.5f : -0.5f));
}

// ---- UIFitTools_Pos ----

void UIFitTools_Pos::OnStarted() {
    auto* rect = RectOf(object);
    bool stretched = rect->AnchorMin().x != rect->AnchorMax().x, left = fitType == FitSide::Pos_Left;
    Vector2 margin(LostWidth() / 2, 0);
    if (!stretched)
        rect->SetAnchoredPosition(rect->AnchoredPosition() + (left ? margin : -margin));
    else if (left)
        rect->SetOffsets(rect->OffsetMin() + margin, rect->OffsetMax());
    else
        rect->SetOffsets(rect->OffsetMin(), rect->OffsetMax() - margin);
}

// ---- UIFitTools_Pos_Dynamic ----

void UIFitTools_Pos_Dynamic::OnStarted() {
    startPosition_ = RectOf(object)->AnchoredPosition();
    Fit(Screen::Orientation());
    OrientationChanged().Register(this, &UIFitTools_Pos_Dynamic::Fit);
}

void UIFitTools_Pos_Dynamic::OnDestroyed() {
    OrientationChanged().Unregister(this, &UIFitTools_Pos_Dynamic::Fit);
}

void UIFitTools_Pos_Dynamic::Fit(ScreenOrientation orientation) {
    bool left = fitType == FitSide::Pos_Left;
    bool moves = orientation == (left ? ScreenOrientation::Landscape : ScreenOrientation::LandscapeRight);
    const float width = static_cast<float>(Screen::Width()), safeWidth = SafeScreen::safeArea().width,
                offset = (width - safeWidth) * ratio;
    GameDebug::LogError(FormatText("总宽度:    {0}\n安全宽度:    {1}", width, safeWidth));
    GameDebug::LogError("needMove: " + ToText(moves));
    GameDebug::LogError("offset: " + ToText(offset));
    if (moves) GameDebug::Log(left ? "适配左" : "适配右");
    RectOf(object)->SetAnchoredX(startPosition_.x + (moves ? offset * (left ? 1.0f : -1.0f) : 0));
}

} // namespace game
