// Base class of the HUD's aiming inputs. Shows the magazine, and passes the hunter's buffs to the subclass.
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
    Ref<UIScrollBase> scroll;                               // the area on which the player aims
    Ref<UIBtnBase> Hud_fireBtn;                             // the fire button, for the hand that doesn't aim
    Ref<Text> Hud_Shot_Cus_CurValue, Hud_Shot_Cus_MaxValue; // bullets in the magazine; its capacity

    void OnChildStart() override;
    void ShowMagazine(); // of the current rifle

    REFLECT(GunInputUIPartBase, UIViewPartBase, scroll, Hud_fireBtn, Hud_Shot_Cus_CurValue,
            Hud_Shot_Cus_MaxValue)

  protected:
    static SniperGunHunt* Rifle(); // of the hunter whose turn it is; null outside a battle
    virtual void OnPointDown() {}  // the fire button is pressed
    virtual void OnPointUp() {}    // the fire button is released
    virtual void OnAddBuff(Ref<Buff>) {}
    virtual void OnRemoveBuff(Ref<Buff>) {}

  private:
    void HunterChangeCurrentButtleCount(bool) { ShowMagazine(); } // after a shot
    // Show the number of bullets in the magazine, and how many it holds.
    void OnCurrentCountChange(int bulletCount) { Hud_Shot_Cus_CurValue->text = ToText(bulletCount); }
    void OnMaxCountChange(int capacity) { Hud_Shot_Cus_MaxValue->text = ToText(capacity); }
};

} // namespace game
