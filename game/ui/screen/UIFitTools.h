// These components keep widgets clear of the notch, which is on the left or right, depending on how the
// device is held.
#pragma once

#include "engine/services/Screen.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(FitType, Fit_Left, Fit_Right, Fit_Both)
REFLECT_ENUM(FitSide, Pos_Left, Pos_Right)

// Makes a rectangle narrower on the side of the notch, so that it stays within the safe area.
class UIFitTools : public Component {
  public:
    FitType fitType = FitType::Fit_Left; // the side on which the rectangle may become narrower
    bool isStretchAll = false; // treats the rectangle as filling its parent, whatever its anchors are

    void OnStarted() override;
    void OnDestroyed() override;
    void SetSize(ScreenOrientation orientation);

    REFLECT(UIFitTools, Component, fitType, isStretchAll)

  private:
    void FitStretchedRect(ScreenOrientation orientation);
    void FitCentredRect(ScreenOrientation orientation);
    Vector2 startPosition_{0}, startSizeDelta_{0};
};

// Moves a widget away from its edge once, when it starts, whichever side the notch is on.
class UIFitTools_Pos : public Component {
  public:
    FitSide fitType = FitSide::Pos_Left;
    void OnStarted() override;
    REFLECT(UIFitTools_Pos, Component, fitType)
};

// Moves a widget away from its edge while the notch is on that side.
class UIFitTools_Pos_Dynamic : public Component {
  public:
    FitSide fitType = FitSide::Pos_Left;
    float ratio = 1; // share of the notch's width by which it moves

    void OnStarted() override;
    void OnDestroyed() override;
    REFLECT(UIFitTools_Pos_Dynamic, Component, fitType, ratio)

  private:
    void FitToNotch(ScreenOrientation orientation);
    Vector2 startPosition_{0};
};

} // namespace game
