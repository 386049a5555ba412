// Places a control of the hunt's HUD where the player wants it, in the size and opacity that they chose.
//
// `CustomInfo` holds a position, but only its distance from the default in `PlayerSetting::DefaultPlace`
// counts. It is added to the control's place in the layout, so that unmoved controls fit every display.
#pragma once

#include <optional>

#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"
#include "game/player/PlayerSetting.h"

namespace game {

class CustomPlace : public Component {
  public:
    // Applies the player's settings to a control of the hunt, if there are any. Moves, scales and fades a new
    // parent node instead of the control, so that the control's own animations still work.
    static void Arrange(const Ref<SceneObject>& control, const std::string& controlName);

    void SetCustom(const CustomInfo& info, bool isPvp);
    CustomInfo WithCurrentPosition(CustomInfo info, bool isPvp); // returns `info` with the current position
    // Also mirrors the zoom control if it is more than `mirrorDistance` canvas units right of the screen's
    // centre, so that it faces the nearest edge.
    void SetSize(int percent, float mirrorDistance = 0);
    void SetOpacity(int percent);

    // Moves it away from the canvas's edges, the hunters' cards and the notice of the rival's turn.
    void MoveIntoFreeArea();

    REFLECT(CustomPlace, Component)

  private:
    RectTransform& Rectangle() const { return *RectOf(object); }
    Vector2 LayoutPosition();
    float XFromCentre() const;              // from the canvas's centre to the right
    std::optional<Vector2> layoutPosition_; // its anchored position in the layout
    bool canMirror_ = false, isMirrored_ = false;
};

} // namespace game
