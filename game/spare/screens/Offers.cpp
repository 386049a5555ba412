// Windows that offer money or other items to a player who lacks them, mostly for watching a video.
#include <cmath>

#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/SkillName.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/ShopTables.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/player/PlayerOtherModes.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/NewGiftType.h"
#include "game/spare/core/GameUtil.h"
#include "game/spare/screens/VideoOffer.h"
#include "game/spare/world/Lookups.h"
#include "game/time/Clock.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/SpriteRenderersDoColor.h"

namespace game {
namespace {

using Reports = AnalyticsSDKManager;

// Reports have their own names for currencies: "cash" is gold, "gold" is diamonds, "token" is PVP gold.
void ReportCurrencyGain(int64_t count, const char* currencyName, const char* reason) {
    Reports::AnalyticsEvent("currency_change", E_AnalyticsType::QarnData,
                            {{"change_count", "+" + std::to_string(count)},
                             {"change_type", currencyName},
                             {"change_reason", reason}});
}

// ---- Too little money ----

// Offers 500 gold for a video. Argument [0]: the window to return to.
class HunterMoneyDeficit : public UIViewBase {
  public:
    Ref<Text> Tips, Des, Replenish, ClickToClosebtn;

    void OnChildStart() override { // once, when the window is created
        UIViewBase::OnChildStart();
        Tips->text = Words("hunt_127");
        Des->text = Words("hunt_128");
        Replenish->text = Words("hunt_129");
        ClickToClosebtn->text = Words("hunt_095");
    }
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        if (const WinName* returnWindow = args.Get<WinName>(0)) fromWinName = *returnWindow;
    }
    void GotMoney() { // the player accepts the offer
        Reports::AnalyticsEvent("RewardVideo_click", E_AnalyticsType::Firebase);
        UIAdsController::Instance().Offer(RewardAdsType::HunterMoneyDeficit, "coin_fill",
                                          [self = Ref<HunterMoneyDeficit>(this)] { PayReward(self); });
    }
    void VideoGotMoney() {} // only exists so that templates can name it
    void ClickToClose() {
        // Opens the other window first, so that the screen is never empty.
        if (fromWinName != WinName::None) UIController::Instance().OpenWin(fromWinName, OpenFlag::Ignore);
        CloseSelf();
    }
    void OnPhysicalBack() override { CloseSelf(); } // the back key
    REFLECT(HunterMoneyDeficit, UIViewBase, Tips, Des, Replenish, ClickToClosebtn, GotMoney, VideoGotMoney,
            ClickToClose)

  private:
    // Pays the player even if the window is closed.
    static void PayReward(const Ref<HunterMoneyDeficit>& window) {
        constexpr int kGoldReward = 500;
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(kGoldReward);
        BlackFlyTipSpawner::Show(FormatText("Get {0} Gold", kGoldReward));
        Reports::AnalyticsEvent("RewardVideo_done", E_AnalyticsType::Firebase);
        if (window && window->object->ActiveInScene()) window->ClickToClose();
    }
    WinName fromWinName = WinName::None; // the window to return to
};
REGISTER_COMPONENT(HunterMoneyDeficit)

// Leads to the shop. Argument [0]: what the player lacks, 1 = gold, 2 = diamonds.
class MoneyNotEnoughWindowUI : public UIViewBase {
  public:
    Ref<Text> TipText;

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        const int* missingCurrency = args.Get<int>(0);
        if (!missingCurrency) return;
        type = static_cast<PurchaseType>(*missingCurrency);
        if (type == PurchaseType::Gold) TipText->text = Words("Equip023");
        if (type == PurchaseType::Diamond) TipText->text = Words("Equip024");
    }
    void OnPhysicalBack() override { CloseSelf(); } // the back key
    void GoToShop() {
        CloseSelf();
        auto openTab = [](NewGiftType tab) {
            UIController::Instance().OpenWin(WinName::GiftBagUI, OpenFlag::Popup, {tab});
        };
        if (type == PurchaseType::Gold) openTab(NewGiftType::Coins);
        if (type == PurchaseType::Diamond) openTab(NewGiftType::Diamonds);
    }
    REFLECT(MoneyNotEnoughWindowUI, UIViewBase, TipText, GoToShop)

  private:
    PurchaseType type{}; // what the player lacks
};
REGISTER_COMPONENT(MoneyNotEnoughWindowUI)

// ---- A video for a reward ----

class PlayAdsRewardWindowUI : public VideoOffer {
  public:
    Ref<Text> DiamondText, GoldText, PVPGoldText;
    Ref<SceneObject> DiamondObj, GoldObj, PVPGoldObj;
    Ref<SpriteRenderersDoColor> spriteRenderersDoColor;

    // The reward in each currency.
    static int DiamondCount() { return static_cast<int>(std::ceil(RewardFactor())) * 10; }
    static int PVPGoldCount() { return static_cast<int>(std::ceil(RewardFactor() * 6)) * 50; }
    static int64_t GoldCount() { return Lookups::GetGoldNum(1000); }

    void Refresh(const WinArgs& args) override {
        VideoOffer::Refresh(args);
        reward_ = args.As<VideoReward>();
        SwitchWidowStype(reward_.isForDuels);
        DiamondText->text = ToText(DiamondCount());
        GoldText->text = Grouped(GoldCount());
        PVPGoldText->text = ToText(PVPGoldCount());
        DiamondObj->SetActive(reward_.currency == PurchaseType::Diamond);
        GoldObj->SetActive(reward_.currency == PurchaseType::Gold);
        PVPGoldObj->SetActive(reward_.currency == PurchaseType::PVPGold);
        UIAdsController::Instance().OnCloseAds.Add(this, &PlayAdsRewardWindowUI::OnCloseAds);
    }
    void SwitchWidowStype(int style) { isForDuels_ = style != 0; } // 0 = the window outside of duels
    void OnShowStart() override {
        VideoOffer::OnShowStart();
        spriteRenderersDoColor->Show();
    }
    void OnCloseStart() override {
        VideoOffer::OnCloseStart();
        spriteRenderersDoColor->Hide();
    }
    void OnCloseComplete() override {
        VideoOffer::OnCloseComplete();
        UIAdsController::Instance().OnCloseAds.Remove(this, &PlayAdsRewardWindowUI::OnCloseAds);
    }
    REFLECT(PlayAdsRewardWindowUI, VideoOffer, DiamondText, GoldText, PVPGoldText, DiamondObj, GoldObj,
            PVPGoldObj, spriteRenderersDoColor)

  private:
    static float RewardFactor() { return static_cast<float>(GamePlay::Instance()->addRewardPercent); }

    void Watch() override {
        CloseSelf();
        const char* placement = isForDuels_ ? "PVP_DoubleMainReward" : "DoubleMainReward";
        ReportClick(placement);
        UIAdsController::Instance().ShowAds(
            isForDuels_ ? RewardAdsType::PVPMainWindow : RewardAdsType::DiamondWindow, placement,
            [reward = reward_, goldCount = GoldCount()] { GrantReward(reward, goldCount); });
    }
    static void GrantReward(const VideoReward& reward, int64_t goldCount) {
        PlayerOtherModes& otherModes = PlayerOtherModes::Instance();
        auto earnAndReport = [](IPropertyObject& currency, int64_t count, const char* currencyName) {
            currency.Earn(count);
            ReportCurrencyGain(count, currencyName, "playads_pop");
        };
        if (reward.currency == PurchaseType::Gold) earnAndReport(otherModes.gold, goldCount, "cash");
        if (reward.currency == PurchaseType::PVPGold)
            earnAndReport(otherModes.pvpGold, PVPGoldCount(), "token");
        if (reward.currency != PurchaseType::Diamond) return;
        earnAndReport(Player::player->diamond, DiamondCount(), "gold");
        if (reward.milepost) EventCenter::Dispatch(ConstKey::Event_PVP_MilepostRef, *reward.milepost);
    }
    void OnCloseAds() { // an ad was closed
        if (!UIAdsController::Instance().CanPlay(AdsType::Reward)) CloseSelf();
    }
    VideoReward reward_;
    bool isForDuels_ = false;
};
REGISTER_COMPONENT(PlayAdsRewardWindowUI)

// Ends the drone's cooldown if the player watches a video. "Wu ren ji" is Chinese for drone.
class PlayAdsWuRenJi : public VideoOffer {
  public:
    REFLECT(PlayAdsWuRenJi, VideoOffer)

  private:
    void Watch() override {
        CloseSelf();
        ReportClick("Drone ");
        UIAdsController::Instance().ShowAds(RewardAdsType::UAV, "UAV", [] {
            if (Clock* droneClock = Clock::Get(SkillName::EagleEye)) droneClock->Reset();
            BlackFlyTipSpawner::Show(Words("mp67"));
        });
    }
};
REGISTER_COMPONENT(PlayAdsWuRenJi)

// Offers energy, gold and diamonds for a video.
class WatchADS : public VideoOffer {
  public:
    Ref<Text> EnergyText, GoldText, DiamondText;

    void Refresh(const WinArgs& args) override {
        VideoOffer::Refresh(args);
        EnergyText->text = "x" + ToText(kEnergyReward);
        GoldText->text = "x" + Grouped(GoldReward());
        DiamondText->text = "x" + ToText(kDiamondReward);
    }
    REFLECT(WatchADS, VideoOffer, EnergyText, GoldText, DiamondText)

  private:
    static constexpr int kEnergyReward = 10, kDiamondReward = 40;
    static constexpr const char* kPlacement = "Ad_assistance";
    static int64_t GoldReward() { return Lookups::GetGoldNum(2000); }

    void Watch() override {
        ReportClick(kPlacement);
        UIAdsController::Instance().ShowAds(RewardAdsType::PveEnergyNew, kPlacement,
                                            [self = Ref<WatchADS>(this), goldCount = GoldReward()] {
                                                if (self && self->object->ActiveInScene()) self->CloseSelf();
                                                GrantRewards(goldCount);
                                            });
    }
    static void GrantRewards(int64_t goldCount) {
        Player::player->SetWatchTime();
        InTransaction([goldCount] {
            PlayerOtherModes& otherModes = PlayerOtherModes::Instance();
            otherModes.energyValue.GetObjDirect(kEnergyReward);
            Player::player->diamond.Earn(kDiamondReward);
            otherModes.gold.Earn(goldCount);
        });
        EventCenter::Dispatch(ConstKey::Event_RefMainAds);
        ReportCurrencyGain(kDiamondReward, "gold", kPlacement);
        ReportCurrencyGain(goldCount, "cash", kPlacement);
    }
};
REGISTER_COMPONENT(WatchADS)

// ---- An older chest ----

// Describes a chest from the table `ChestData`. The hunt's chests are in `HuntingChest`. Argument [0]: the
// chest's row.
class ShowChestDetailPopWin : public UIViewBase {
  public:
    Ref<Image> icon_img, bg_img;
    Ref<Text> describe;

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        const auto* chest = args.Get<std::shared_ptr<ChestData>>(0);
        if (!chest || !*chest) return;
        Util::LoadSprite(icon_img, "UI/ChestIcon/" + std::string((*chest)->icon));
        describe->text = FormatText(Words((*chest)->text), (*chest)->num);
        icon_img->color = bg_img->color = Util::GetSilkColor(**chest);
    }
    void OnPhysicalBack() override { CloseSelf(); } // the back key
    REFLECT(ShowChestDetailPopWin, UIViewBase, icon_img, bg_img, describe)
};
REGISTER_COMPONENT(ShowChestDetailPopWin)

} // namespace
} // namespace game
