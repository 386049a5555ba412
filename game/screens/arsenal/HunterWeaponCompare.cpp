// Compares the equipped rifle with another one and highlights the better values. The player can level up
// either rifle here, and unlock or equip the other one.

#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/RiflePages.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/screens/Kept.h"
#include "game/screens/parts/RiflePanel.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterWeaponCompare : public UIViewBase {
  public:
    Ref<RiflePanel> card, cardOther;
    Ref<Text> Money, DiamondNum, EquipText, About;
    Ref<Image> LevelEffect;
    Ref<SceneObject> OtherLock, OtherClickUnlock;
    Ref<SceneObject> LockOtherBtn, OtherUnlockBtn, EqiupOtherBtn; // one of them is shown

    // Without arguments, shows the same two rifles as before.
    void Refresh(const WinArgs& args) override;
    void OnPlayerChanged() override { Refresh({}); }

    void LevelUpLeftClick() { LevelUp(*card, *curInfo, *otherInfo, false); }
    void LevelUpRightClick() { LevelUp(*cardOther, *otherInfo, *curInfo, true); }
    void UnlockWeapon();
    void EquipBtn(); // equips the other rifle and closes the window
    void Close();
    void OnPhysicalBack() override { Close(); }
    void OpenShopUIGolds() { HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Coins, false); }
    void OpenShopUI() { HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Diamonds, false); }

    REFLECT(HunterWeaponCompare, UIViewBase, card, cardOther, Money, DiamondNum, EquipText, About,
            LevelEffect, OtherLock, OtherClickUnlock, LockOtherBtn, OtherUnlockBtn, EqiupOtherBtn,
            LevelUpLeftClick, LevelUpRightClick, UnlockWeapon, EquipBtn, Close, OpenShopUIGolds, OpenShopUI)

  private:
    static bool IsLeaving() { return UIController::Instance().IsSwitching(); }
    void LevelUp(RiflePanel& panel, HunterWeaponInfo& rifle, HunterWeaponInfo& otherRifle, bool isRightRifle);
    void OpenUpgradeWindow(const RifleUpgrade& upgrade);

    HunterWeaponInfo *curInfo = nullptr, *otherInfo = nullptr; // the rifles on the left and on the right
    MoneyCount goldDisplay_, diamondDisplay_;
};

REGISTER_COMPONENT(HunterWeaponCompare)

void HunterWeaponCompare::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    if (const auto* rifles = args.Get<ComparedRifles>()) {
        curInfo = rifles->carried;
        otherInfo = rifles->other;
    }
    if (!curInfo) curInfo = Rifles().currentWeapon;
    if (!otherInfo) otherInfo = curInfo;
    closeAnimationTime = 0;
    LevelEffect->object->SetActive(false);
    goldDisplay_.Show(Money, HunterPlayer::hunterPlayer->HunterGold.ownCount);
    diamondDisplay_.Show(DiamondNum, HunterPlayer::hunterPlayer->HunterDiamond);

    card->Show(*curInfo);
    cardOther->Show(*otherInfo);
    for (size_t i = 0; i < kRifleValues.size(); ++i) {
        const float leftValue = kRifleValues[i].valueAt(*curInfo->HunterWeaponUpgrade);
        const float rightValue = kRifleValues[i].valueAt(*otherInfo->HunterWeaponUpgrade);
        card->Values[i]->ShowBetter(leftValue > rightValue);
        cardOther->Values[i]->ShowBetter(rightValue > leftValue);
    }

    const bool isOwned = otherInfo->IsOwner, canUnlock = !isOwned && RifleLevel(*otherInfo).IsReady();
    OtherLock->SetActive(!isOwned && !canUnlock);
    OtherClickUnlock->SetActive(canUnlock);
    LockOtherBtn->SetActive(!isOwned && !canUnlock);
    OtherUnlockBtn->SetActive(canUnlock);
    EqiupOtherBtn->SetActive(isOwned);
    About->text = Words(otherInfo->weaponInfo.weaponData->des);
    EquipText->text = FormatText(Words("compare_equip"), Words(otherInfo->weaponInfo.name));
}

void HunterWeaponCompare::LevelUp(RiflePanel& panel, HunterWeaponInfo& rifle, HunterWeaponInfo& otherRifle,
                                  bool isRightRifle) {
    if (IsLeaving() || !panel.RaiseLevel()) return;
    ShowRays(LevelEffect, rifle, *panel.WeaponClassColor);
    closeAnimationTime = 0.6f; // shows the gains for a moment before the next window opens
    OpenUpgradeWindow(
        RifleUpgrade{.back = winName, .rifle = &rifle, .comparedWith = &otherRifle, .isRight = isRightRifle});
}

void HunterWeaponCompare::UnlockWeapon() {
    if (IsLeaving() || otherInfo->IsOwner) return;
    Rifles().HunterUnlockWeapon(otherInfo->WeaponId);
    if (otherInfo->IsOwner)
        OpenUpgradeWindow(
            RifleUpgrade{.isUnlock = true, .back = winName, .rifle = otherInfo, .comparedWith = curInfo});
}

void HunterWeaponCompare::OpenUpgradeWindow(const RifleUpgrade& upgrade) {
    UIController::Instance().OpenWin(WinName::HunterWeaponGunLevelUp, OpenFlag::Ignore, upgrade);
}

void HunterWeaponCompare::EquipBtn() {
    if (IsLeaving()) return;
    Rifles().EquipWeapon(otherInfo->WeaponId);
    PlayUISound("zhaungbeiwuqi");
    Close();
}

void HunterWeaponCompare::Close() {
    if (IsLeaving()) return;
    UIController::Instance().Back();
    kRestoreRifleSortOrder = true;
    goldDisplay_.Forget(), diamondDisplay_.Forget();
}

} // namespace
} // namespace game
