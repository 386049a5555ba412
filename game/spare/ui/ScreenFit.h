// Components that adapt single widgets to other aspect ratios. Use anchors where they suffice, as our own
// templates do.
#pragma once

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(AnchorFiter, Left, Middle, Right, None)

// Moves a widget that was designed for a canvas 1920 wide, so that it keeps its distance to a side or the
// middle.
class RectAnchorPositionTools : public Component {
  public:
    game::AnchorFiter AnchorFiter = AnchorFiter::None;
    bool FitWidth = false; // also widens the widget by as much as the canvas is wider than 1920
    void OnStarted() override;
    REFLECT(RectAnchorPositionTools, Component, AnchorFiter, FitWidth)
};

// Scales by the screen's aspect ratio divided by that of the design (`…FitWidth`), or by the inverse of this
// (`…FitHeight`). "Pad" is for screens of 16:9 or narrower, "Normal" for all others.
class FitScaleTools : public Component {
  public:
    bool NormalFitWidth = false, NormalFitHeight = false, PadFitWidth = false, PadFitHeight = false;
    float FitWidthValue = 1920, FitHeightValue = 1080;
    void OnStarted() override;
    REFLECT(FitScaleTools, Component, NormalFitWidth, NormalFitHeight, PadFitWidth, PadFitHeight,
            FitWidthValue, FitHeightValue)
};

class ScaleWithScreenHeight : public Component {
  public:
    void OnStarted() override;
    REFLECT(ScaleWithScreenHeight, Component)
};

class ScaleWithScreenWidth : public Component {
  public:
    void OnStarted() override;
    REFLECT(ScaleWithScreenWidth, Component)
};

// Shows its object on some platforms only. A desktop counts as Android.
class PlatformActiveTools : public Component {
  public:
    bool androidActive = true, iosActive = true, huaweiActive = true;
    void OnCreated() override;
    REFLECT(PlatformActiveTools, Component, androidActive, iosActive, huaweiActive)
};

// A label that is as wide as its text.
class AutoResizeText : public Text {
  public:
    void SetText(const std::string& newText);
    void OnCreated() override;
    REFLECT(AutoResizeText, Text)
};

} // namespace game
