// Shows the equipped rifle and levels it up.

#include "game/core/WinName.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/RiflePages.h"
#include "game/screens/Kept.h"
#include "game/screens/parts/RiflePanel.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterWeaponLevelUp : public UIViewBase {
  public:
    Ref<RiflePanel> card;
    Ref<Text> Money;
    Ref<Image> LevelEffect;

    // `args[0]`: the rifle; without arguments, shows the same one as before
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        if (auto* rifle = args.Get<HunterWeaponInfo*>(0)) curInfo = *rifle;
        if (!curInfo) curInfo = Rifles().currentWeapon;
        closeAnimationTime = 0;
        LevelEffect->object->SetActive(false);
        goldDisplay_.Show(Money, HunterPlayer::hunterPlayer->HunterGold.ownCount);
        card->Show(*curInfo);
    }

    void OnPlayerChanged() override { Refresh({}); }

    void LevelUpBtnClick() {
        if (IsLeaving() || !card->RaiseLevel()) return;
        ShowRays(LevelEffect, *curInfo, *(*card).WeaponClassColor);
        closeAnimationTime = 0.6f; // shows the gains for a moment before the next window opens
        UIController::Instance().OpenWin(WinName::HunterWeaponGunLevelUp, OpenFlag::Ignore,
                                         RifleUpgrade{.back = winName, .rifle = curInfo});
    }

    void Close() {
        if (IsLeaving()) return;
        UIController::Instance().Back();
        kRestoreRifleSortOrder = true;
        goldDisplay_.Forget();
    }
    void OnPhysicalBack() override { Close(); }

    REFLECT(HunterWeaponLevelUp, UIViewBase, card, Money, LevelEffect, LevelUpBtnClick, Close)

  private:
    static bool IsLeaving() { return UIController::Instance().IsSwitching(); }
    HunterWeaponInfo* curInfo = nullptr; // the rifle
    MoneyCount goldDisplay_;
};

REGISTER_COMPONENT(HunterWeaponLevelUp)

} // namespace
} // namespace game
