// What the HUD needs of any gun: how many bullets it holds, and what becomes of the hunter's states.
#pragma once

#include "engine/ui/Text.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/widgets/UIScrollBase.h"
#include "game/ui/windows/UIViewPartBase.h"

namespace game {

class Buff;
class SniperGunHunt;

class GunInputUIPartBase : public UIViewPartBase {
  public:
    Ref<UIScrollBase> scroll;                               // where the finger aims
    Ref<UIBtnBase> Hud_fireBtn;                             // for the hand that doesn't aim
    Ref<Text> Hud_Shot_Cus_CurValue, Hud_Shot_Cus_MaxValue; // bullets in the magazine, and how many it takes

    void OnChildStart() override;
    void ShowMagazine(); // of the rifle that is in hand now

    REFLECT(GunInputUIPartBase, UIViewPartBase, scroll, Hud_fireBtn, Hud_Shot_Cus_CurValue,
            Hud_Shot_Cus_MaxValue)

  protected:
    static SniperGunHunt* Rifle(); // of whoever's turn it is; none outside a battle
    virtual void OnPointDown() {}  // the fire button is pressed,
    virtual void OnPointUp() {}    // and let go
    virtual void OnAddBuff(Ref<Buff>) {}
    virtual void OnRemoveBuff(Ref<Buff>) {}

  private:
    void HunterChangeCurrentButtleCount(bool) { ShowMagazine(); }
    void OnCurrentCountChange(int count) { Hud_Shot_Cus_CurValue->text = ToText(count); }
    void OnMaxCountChange(int count) { Hud_Shot_Cus_MaxValue->text = ToText(count); }
};

} // namespace game
