// A control of the hunt's HUD in the layout editor (`CustomViewPopUI`). A tap selects it; a drag or the arrow
// buttons move it.
#pragma once

#include "game/hud/CustomPlace.h"
#include "game/ui/widgets/UIBtnBase.h"

namespace game {

class CustomChange : public UIBtnBase {
  public:
    Ref<SceneObject> selectKuang; // the frame around the selected control
    float moveDis = 5;            // canvas units for a tap on an arrow
    float pointDis = 1;           // canvas units per frame while an arrow is held
    CustomInfo tempCustomInfo;    // current values; `PlayerSetting` has the saved ones

    void InitInfo(bool isPvp);
    void SaveInfo(bool isPvp);
    void SetKuang(bool isShown) { selectKuang->SetActive(isShown); }
    void ChangeScale(float percent);
    void PellucidityChange(float percent);
    // Call it after a move. Keeps the control on the screen. Mirrors the zoom control if it is in the right
    // half of the screen.
    void RefWeaponBtnPos();
    void Move(Vector2 offset); // stops at the edges of the screen

    REFLECT(CustomChange, UIBtnBase, selectKuang, moveDis, pointDis)

  private:
    Ref<CustomPlace> Placement() { return object->GetOrAdd<CustomPlace>(); }
};

} // namespace game
