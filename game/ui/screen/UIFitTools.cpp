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
float UnsafeWidth() {
    return RootCanvas::Width - RootCanvas::SafeWidth;
}
auto& OrientationEvent() {
    return *EventCenter::GetEvent(ConstKey::Event_ScreenOrientationChange);
}
} // namespace

// ---- UIFitTools ----

void UIFitTools::OnStarted() {
    auto* rect = RectOf(object);
    startPosition_ = rect->AnchoredPosition();
    startSizeDelta_ = rect->SizeDelta();
    SetSize(Screen::Orientation());
    OrientationEvent().Register(this, &UIFitTools::SetSize);
}

void UIFitTools::OnDestroyed() {
    OrientationEvent().Unregister(this, &UIFitTools::SetSize);
}

void UIFitTools::SetSize(ScreenOrientation orientation) {
    if (orientation != ScreenOrientation::Landscape && orientation != ScreenOrientation::LandscapeRight)
        return;
    auto* rect = RectOf(object);
    bool isFillingParent = rect->AnchorMin() == Vector2(0) && rect->AnchorMax() == Vector2(1);
    GameDebug::Log(isFillingParent ? "全屏适配" : isStretchAll ? "强制全屏适配" : "中心点适配");
    if (isFillingParent || isStretchAll)
        FitStretchedRect(orientation);
    else
        FitCentredRect(orientation);
}

void UIFitTools::FitStretchedRect(ScreenOrientation orientation) {
    Vector2 offsetMin(0), offsetMax(0);
    if (orientation == ScreenOrientation::Landscape && fitType != FitType::Fit_Right)
        offsetMin.x = UnsafeWidth() / 2;
    if (orientation == ScreenOrientation::LandscapeRight && fitType != FitType::Fit_Left)
        offsetMax.x = -UnsafeWidth() / 2;
    RectOf(object)->SetOffsets(offsetMin, offsetMax);
}

void UIFitTools::FitCentredRect(ScreenOrientation orientation) {
    auto* rect = RectOf(object);
    rect->SetAnchoredPosition(startPosition_);
    rect->SetSizeDelta(startSizeDelta_);
    bool isNotchLeft = orientation == ScreenOrientation::Landscape;
    GameDebug::Log(isNotchLeft ? "左边适配" : "右边适配");
    if (fitType == (isNotchLeft ? FitType::Fit_Right : FitType::Fit_Left)) return;
    rect->SetWidth(RootCanvas::SafeWidth);
    rect->SetAnchoredX(startPosition_.x + UnsafeWidth() * (isNotchLeft ? 0.5f : -0.5f));
}

// ---- UIFitTools_Pos ----

void UIFitTools_Pos::OnStarted() {
    auto* rect = RectOf(object);
    bool isStretched = rect->AnchorMin().x != rect->AnchorMax().x,
         isAtLeftEdge = fitType == FitSide::Pos_Left;
    Vector2 margin(UnsafeWidth() / 2, 0);
    if (!isStretched)
        rect->SetAnchoredPosition(rect->AnchoredPosition() + (isAtLeftEdge ? margin : -margin));
    else if (isAtLeftEdge)
        rect->SetOffsets(rect->OffsetMin() + margin, rect->OffsetMax());
    else
        rect->SetOffsets(rect->OffsetMin(), rect->OffsetMax() - margin);
}

// ---- UIFitTools_Pos_Dynamic ----

void UIFitTools_Pos_Dynamic::OnStarted() {
    startPosition_ = RectOf(object)->AnchoredPosition();
    FitToNotch(Screen::Orientation());
    OrientationEvent().Register(this, &UIFitTools_Pos_Dynamic::FitToNotch);
}

void UIFitTools_Pos_Dynamic::OnDestroyed() {
    OrientationEvent().Unregister(this, &UIFitTools_Pos_Dynamic::FitToNotch);
}

void UIFitTools_Pos_Dynamic::FitToNotch(ScreenOrientation orientation) {
    bool isAtLeftEdge = fitType == FitSide::Pos_Left;
    bool isAtNotch =
        orientation == (isAtLeftEdge ? ScreenOrientation::Landscape : ScreenOrientation::LandscapeRight);
    const float screenWidth = static_cast<float>(Screen::Width()), safeWidth = SafeScreen::safeArea().width,
                notchOffset = (screenWidth - safeWidth) * ratio;
    GameDebug::LogError(FormatText("总宽度:    {0}\n安全宽度:    {1}", screenWidth, safeWidth));
    GameDebug::LogError("needMove: " + ToText(isAtNotch));
    GameDebug::LogError("offset: " + ToText(notchOffset));
    if (isAtNotch) GameDebug::Log(isAtLeftEdge ? "适配左" : "适配右");
    RectOf(object)->SetAnchoredX(startPosition_.x +
                                 (isAtNotch ? notchOffset * (isAtLeftEdge ? 1.0f : -1.0f) : 0));
}

} // namespace game
