// One control of the hunt in the window that arranges them: a tap chooses it, a drag or the arrows move it.
#pragma once

#include "game/hud/CustomPlace.h"
#include "game/ui/widgets/UIBtnBase.h"

namespace game {

class CustomChange : public UIBtnBase {
  public:
    Ref<SceneObject> selectKuang; // the frame around the chosen one
    float moveDis = 5;            // canvas units for a tap on an arrow
    float pointDis = 1;           // for each frame that it is held
    CustomInfo tempCustomInfo;    // as it is now; the settings have what was saved

    void InitInfo(bool isPvp);
    void SaveInfo(bool isPvp);
    void SetKuang(bool isShown) { selectKuang->SetActive(isShown); }
    void ChangeScale(float percent);
    void PellucidityChange(float percent);
    void RefWeaponBtnPos(); // turned towards the edge that it lies at now
    void Move(Vector2 way); // and no further than it stays whole

    REFLECT(CustomChange, UIBtnBase, selectKuang, moveDis, pointDis)

  private:
    Ref<CustomPlace> Place() { return object->GetOrAdd<CustomPlace>(); }
};

} // namespace game
