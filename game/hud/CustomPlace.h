// A control of the hunt where the player wants it, as large and as plain as he wants it.
//
// The numbers of its entry (`CustomInfo`) count from the first ones that the game gave it, and those stand
// for where it is drawn: who never moved it sees it there, on every display.
#pragma once

#include <optional>

#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"
#include "game/player/PlayerSetting.h"

namespace game {

class CustomPlace : public engine::Component {
  public:
    // In the hunt. Only what was ever moved gets a frame around it, and in that goes on as before: it comes,
    // goes and fades by itself.
    static void Arrange(const Ref<SceneObject>& control, const std::string& subject);

    void SetCustom(const CustomInfo& info, bool isPvp);
    CustomInfo Entry(CustomInfo info, bool isPvp); // the same, for the place that it has now
    // The zoom is turned towards the edge that it lies at: so far past the middle of the screen.
    void SetSize(int percent, float beyond = 0);
    void SetOpacity(int percent);

    void KeepClear(); // of the canvas' edges and the hunters' cards

    REFLECT(CustomPlace, engine::Component)

  private:
    RectTransform& Rectangle() const { return *engine::RectOf(object); }
    Vector2 Drawn();
    std::optional<Vector2> drawn_; // its anchored position there
    bool turns_ = false, isTurned_ = false;
};

} // namespace game
