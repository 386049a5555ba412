// Redeems a code and shows the rewards.
#include "engine/frame/Time.h"
#include "engine/ui/controls/InputField.h"
#include "game/core/FormatText.h"
#include "game/player/HunterPlayer.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/codes/CDKeySystem.h"
#include "game/screens/parts/RewardLook.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/ListRows.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {
namespace {

class HunterRedeemCodeCell : public Component {
  public:
    Ref<ClassTag> giftbg;
    Ref<Text> giftName, giftNum;
    Ref<Image> weaponIcon, bulletIcon, chestIcon, currIcon;

    void Show(const CDKAward& award);

    REFLECT(HunterRedeemCodeCell, Component, giftbg, giftName, giftNum, weaponIcon, bulletIcon, chestIcon,
            currIcon)
};

class HunterRedeemCodePopUI : public UIViewBase {
  public:
    Ref<InputField> InputCDKey;
    Ref<UIBtnBase> RedeemBtn;
    Ref<SceneObject> Award;
    Ref<HunterRedeemCodeCell> Cell;
    Ref<SceneObject> Parent;

    void OnClickExchangeCDKeyButton(); // redeems the typed code
    void CloseAward();
    void Close() { CloseSelf(); }

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        InputCDKey->onEnter.Add(this, &HunterRedeemCodePopUI::OnEnterKey);
    }
    void Refresh(const WinArgs& args) override;
    void OnUpdate() override { RedeemBtn->interactable = CanRedeem(); }
    void OnPhysicalBack() override;

    REFLECT(HunterRedeemCodePopUI, UIViewBase, InputCDKey, RedeemBtn, Award, Cell, Parent,
            OnClickExchangeCDKeyButton, CloseAward, Close)

  private:
    // Allows one try in three seconds and one request at a time, even if the window was closed and opened
    // again.
    bool CanRedeem() const { return Time::time >= canClickCDK && !CDKeySystem::Instance().IsAsking(); }
    void OnEnterKey() {
        InputCDKey->Focus(); // so that the player can correct a wrong code
        OnClickExchangeCDKeyButton();
    }
    void ShowAwards(const std::vector<CDKAward>& awards);

    ListRows<HunterRedeemCodeCell> cellList{Cell, Parent};
    double canClickCDK = 0; // game time of the next try
};

REGISTER_COMPONENT(HunterRedeemCodeCell)
REGISTER_COMPONENT(HunterRedeemCodePopUI)

HunterChestInfo RewardOf(const CDKAward& award) {
    switch (award.Type) {
    case CDKAwardType::Weapon:
        return {.AwardType = ChestAwardType::WeaponDebris,
                .WeaponDebrisID = award.Id,
                .WeaponDebrisCount = award.Count};
    case CDKAwardType::Bullet:
        return {.AwardType = ChestAwardType::Bullet, .BulletID = award.Id, .BulletCount = award.Count};
    default:
        return {.AwardType = ChestAwardType::Currency,
                .CurrencyID = award.Id == HunterPlayer::Gold ? "gold" : "diamond",
                .CurrencyCount = award.Count};
    }
}

void HunterRedeemCodeCell::Show(const CDKAward& award) {
    const RewardLook rewardLook = RewardLook::Of(RewardOf(award));
    const bool isKnownType = award.Type <= CDKAwardType::Bullet; // other types only show their amount
    giftNum->text = "+" + Grouped(award.Count);
    giftName->text = isKnownType ? rewardLook.name : "";
    giftbg->Show(rewardLook.grade);
    ShowPicture(weaponIcon, rewardLook.kind == RewardLook::Rifle ? rewardLook.picture : "");
    ShowPicture(bulletIcon, rewardLook.kind == RewardLook::Bullet ? rewardLook.bulletBoxPicture : "");
    ShowPicture(chestIcon, "");
    ShowPicture(currIcon, isKnownType && award.Type == CDKAwardType::Currency ? rewardLook.picture : "");
}

void HunterRedeemCodePopUI::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    Award->SetActive(false);
    InputCDKey->Write("");
    InputCDKey->Focus();
}

void HunterRedeemCodePopUI::OnClickExchangeCDKeyButton() {
    if (!CanRedeem()) return;
    canClickCDK = Time::time + 3;
    CDKeySystem::Instance().ExchangeCDKey(InputCDKey->Written(),
                                          [self = Ref(this)](const std::vector<CDKAward>& awards) {
                                              if (self) self->ShowAwards(awards);
                                          });
}

void HunterRedeemCodePopUI::ShowAwards(const std::vector<CDKAward>& awards) {
    InputCDKey->EndEdit();
    Appear(Award, true);
    PlayUISound("Successful_Purchase");
    for (size_t i = 0; i < awards.size(); ++i) cellList.At(i).Show(awards[i]);
    cellList.HideFrom(awards.size());
    cellList.FadeIn();
}

void HunterRedeemCodePopUI::CloseAward() {
    Appear(Award, false);
    InputCDKey->Write("");
}

void HunterRedeemCodePopUI::OnPhysicalBack() {
    if (Award->ActiveSelf()) return CloseAward();
    Close();
}

} // namespace
} // namespace game
