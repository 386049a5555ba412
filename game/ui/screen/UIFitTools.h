// Keep widgets clear of the display's cut-out, which lies left or right depending on how the device is
// turned.
#pragma once

#include "engine/services/Screen.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(FitType, Fit_Left, Fit_Right, Fit_Both)
REFLECT_ENUM(FitSide, Pos_Left, Pos_Right)

// Makes a rectangle narrower by what the safe area lacks, on the side of the cut-out.
class UIFitTools : public engine::Component {
  public:
    FitType fitType = FitType::Fit_Left; // which side may give way
    bool isStretchAll = false;           // treat it as filling the screen, whatever its anchors say

    void OnStarted() override;
    void OnDestroyed() override;
    void SetSize(ScreenOrientation orientation);

    REFLECT(UIFitTools, Component, fitType, isStretchAll)

  private:
    void FitStretched(ScreenOrientation orientation);
    void FitCentred(ScreenOrientation orientation);
    Vector2 startPosition_{0}, startSizeDelta_{0};
};

// Moves a widget away from the edge that it hangs on, once.
class UIFitTools_Pos : public engine::Component {
  public:
    FitSide fitType = FitSide::Pos_Left;
    void OnStarted() override;
    REFLECT(UIFitTools_Pos, Component, fitType)
};

// Moves it only while the cut-out is on its side.
class UIFitTools_Pos_Dynamic : public engine::Component {
  public:
    FitSide fitType = FitSide::Pos_Left;
    float ratio = 1; // how much of the lost width it moves

    void OnStarted() override;
    void OnDestroyed() override;
    REFLECT(UIFitTools_Pos_Dynamic, Component, fitType, ratio)

  private:
    void Fit(ScreenOrientation orientation);
    Vector2 startPosition_{0};
};

} // namespace game
