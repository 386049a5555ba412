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
    bool FitWidth = false; // also makes it wider by the difference
    void OnStarted() override;
    REFLECT(RectAnchorPositionTools, Component, AnchorFiter, FitWidth)
};

// Scales by the difference between the screen's and the design's aspect ratio. "Pad" means 16:9 or narrower.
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
    void SetText(const std::string& words);
    void OnCreated() override;
    REFLECT(AutoResizeText, Text)
};

} // namespace game
