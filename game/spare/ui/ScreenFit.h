// Adjusters for single widgets on screens of other shapes. Anchors do that job in our own templates; these
// are for what anchors can't say.
#pragma once

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(AnchorFiter, Left, Middle, Right, None)

// Shifts a widget that was placed on a sheet 1920 wide: it keeps its distance to one side of that sheet.
class RectAnchorPositionTools : public engine::Component {
  public:
    game::AnchorFiter AnchorFiter = AnchorFiter::None;
    bool FitWidth = false; // and grows by the extra width
    void OnStarted() override;
    REFLECT(RectAnchorPositionTools, engine::Component, AnchorFiter, FitWidth)
};

// Scales by how much the screen's shape differs from the design's. "Pad": screens of 16:9 and squarer ones.
class FitScaleTools : public engine::Component {
  public:
    bool NormalFitWidth = false, NormalFitHeight = false, PadFitWidth = false, PadFitHeight = false;
    float FitWidthValue = 1920, FitHeightValue = 1080;
    void OnStarted() override;
    REFLECT(FitScaleTools, engine::Component, NormalFitWidth, NormalFitHeight, PadFitWidth, PadFitHeight,
            FitWidthValue, FitHeightValue)
};

class ScaleWithScreenHeight : public engine::Component {
  public:
    void OnStarted() override;
    REFLECT(ScaleWithScreenHeight, engine::Component)
};

class ScaleWithScreenWidth : public engine::Component {
  public:
    void OnStarted() override;
    REFLECT(ScaleWithScreenWidth, engine::Component)
};

// Shown on some platforms only. A desktop counts as the phone that the game is made for.
class PlatformActiveTools : public engine::Component {
  public:
    bool androidActive = true, iosActive = true, huaweiActive = true;
    void OnCreated() override;
    REFLECT(PlatformActiveTools, engine::Component, androidActive, iosActive, huaweiActive)
};

// A label that is as wide as its words.
class AutoResizeText : public engine::Text {
  public:
    void SetText(const std::string& words);
    void OnCreated() override;
    REFLECT(AutoResizeText, engine::Text)
};

} // namespace game
