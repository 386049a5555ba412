// What is offered to who is short of something, mostly for a video. No screen opens these windows by itself.
#include <cmath>

#include "engine/services/Preferences.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/SkillName.h"
#include "game/core/Util.h"
#include "game/data/config/ShopTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/ads/UIAdsController.h"
#include "game/progression/shop/NewGiftType.h"
#include "game/time/Clock.h"
#include "game/time/TimeUtil.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/SpriteRenderersDoColor.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIController.h"
#include "game/world/ChapterController.h"

namespace game {
namespace {

using Reports = AnalyticsSDKManager;

void ReportClick(const std::string& placement) {
    Reports::AnalyticsEvent("ad_button_click", E_AnalyticsType::QarnData,
                            {{"ad_type", "rewarded_video"}, {"ad_id", placement}});
}

// `type` as the reports have always called it.
void ReportGain(int64_t count, const char* type, const char* reason) {
    Reports::AnalyticsEvent(
        "currency_change", E_AnalyticsType::QarnData,
        {{"change_count", "+" + std::to_string(count)}, {"change_type", type}, {"change_reason", reason}});
}

// Twice as much with each chapter that can be played.
int64_t GoldOfChapter(int64_t first, int increase) {
    const Chapter* chapter = ChapterController::Instance().GetNearestChapter();
    return first * static_cast<int64_t>(std::pow(increase, (chapter ? chapter->index : 1) - 1));
}

// A video, or not.
class VideoOffer : public UIViewBase {
  public:
    Ref<UIBtnBase> CancelButton, AdsButton;

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        CancelButton->AddListener([this] { OnPhysicalBack(); });
        AdsButton->AddListener([this] { Watch(); });
    }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(VideoOffer, UIViewBase, CancelButton, AdsButton)

  protected:
    virtual void Watch() = 0;
};

// ---- Short of money ----

// 500 gold for a video. [0] the window to return to
class HunterMoneyDeficit : public UIViewBase {
  public:
    Ref<Text> Tips, Des, Replenish, ClickToClosebtn;
    Ref<SceneObject> btn;

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        Tips->text = Words("hunt_127");
        Des->text = Words("hunt_128");
        Replenish->text = Words("hunt_129");
        ClickToClosebtn->text = Words("hunt_095");
        btn->Get<UIBtnBase>()->AddListener([this] { GotMoney(); });
        ClickToClosebtn->object->NearestAbove<UIBtnBase>()->AddListener([this] { ClickToClose(); });
    }
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        if (const WinName* from = args.Get<WinName>(0)) fromWinName = *from;
    }
    void GotMoney() {
        Reports::AnalyticsEvent("RewardVideo_click", E_AnalyticsType::Firebase);
        UIAdsController::Instance().Offer(RewardAdsType::HunterMoneyDeficit, "coin_fill",
                                          [self = Ref<HunterMoneyDeficit>(this)] { Earn(self); });
    }
    void VideoGotMoney() {}
    void ClickToClose() {
        // First the other one, so that the screen is never empty.
        if (fromWinName != WinName::None) UIController::Instance().OpenWin(fromWinName, OpenFlag::Ignore);
        CloseSelf();
    }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(HunterMoneyDeficit, UIViewBase, Tips, Des, Replenish, ClickToClosebtn, btn, GotMoney,
            VideoGotMoney, ClickToClose)

  private:
    static void Earn(const Ref<HunterMoneyDeficit>& window) { // who has watched is paid, window or not
        constexpr int kGold = 500;
        HunterPlayer::hunterPlayer->UpdateHunterCurrency(kGold);
        BlackFlyTipSpawner::Show(FormatText("Get {0} Gold", kGold));
        Reports::AnalyticsEvent("RewardVideo_done", E_AnalyticsType::Firebase);
        if (window && window->object->ActiveInScene()) window->ClickToClose();
    }
    WinName fromWinName = WinName::None;
};
REGISTER_COMPONENT(HunterMoneyDeficit)

// The way to the shop. [0] what is missing: 1 gold, 2 diamonds
class MoneyNotEnoughWindowUI : public UIViewBase {
  public:
    Ref<UIBtnBase> CloseButton, StoreButton;
    Ref<Text> TipText;

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        CloseButton->AddListener([this] { CloseSelf(); });
        StoreButton->AddListener([this] { GoToShop(); });
    }
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        const int* kind = args.Get<int>(0);
        if (!kind) return;
        type = static_cast<PurchaseType>(*kind);
        if (type == PurchaseType::Gold) TipText->text = Words("Equip023");
        if (type == PurchaseType::Diamond) TipText->text = Words("Equip024");
    }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(MoneyNotEnoughWindowUI, UIViewBase, CloseButton, StoreButton, TipText)

  private:
    void GoToShop() {
        CloseSelf();
        auto open = [](NewGiftType tab) {
            UIController::Instance().OpenWin(WinName::GiftBagUI, OpenFlag::Popup, {tab});
        };
        if (type == PurchaseType::Gold) open(NewGiftType::Coins);
        if (type == PurchaseType::Diamond) open(NewGiftType::Diamonds);
    }
    PurchaseType type{};
};
REGISTER_COMPONENT(MoneyNotEnoughWindowUI)

// ---- A video for a reward ----

// [0] 1 gold, 2 diamonds, 7 battle tokens; [1] 0 from missions, 1 from duels; for diamonds of a milestone
// also [2] their count and [3] which milestone
class PlayAdsRewardWindowUI : public VideoOffer {
  public:
    Ref<Text> DiamondText, GoldText, PVPGoldText;
    Ref<SceneObject> DiamondObj, GoldObj, PVPGoldObj;
    Ref<SpriteRenderersDoColor> spriteRenderersDoColor;
    int increase = 2;

    static int DiamondCount() { return static_cast<int>(std::ceil(Share())) * 10; }
    static int PVPGoldCount() { return static_cast<int>(std::ceil(Share() * 6)) * 50; }
    int64_t GoldCount() const { return GoldOfChapter(1000, increase); }

    void Refresh(const WinArgs& args) override {
        VideoOffer::Refresh(args);
        auto number = [&](size_t at) {
            const int* given = args.Get<int>(at);
            return given ? *given : 0;
        };
        offer_ = {static_cast<PurchaseType>(number(0)), args.size() == 4, number(3)};
        isDuel_ = number(1) != 0;
        DiamondText->text = ToText(DiamondCount());
        GoldText->text = ToText(GoldCount());
        PVPGoldText->text = ToText(PVPGoldCount());
        DiamondObj->SetActive(offer_.kind == PurchaseType::Diamond);
        GoldObj->SetActive(offer_.kind == PurchaseType::Gold);
        PVPGoldObj->SetActive(offer_.kind == PurchaseType::PVPGold);
        UIAdsController::Instance().OnCloseAds.Add(this, &PlayAdsRewardWindowUI::OnCloseAds);
    }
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
            PVPGoldObj, spriteRenderersDoColor, increase)

  private:
    struct Reward {
        PurchaseType kind{};
        bool milepost = false;
        int milepostID = 0;
    };
    static float Share() { return static_cast<float>(GamePlay::Instance()->addRewardPercent); }

    void Watch() override {
        // Gold and tokens of older play modes have no purse yet: nobody watches for nothing.
        if (offer_.kind != PurchaseType::Diamond) return UIController::TellLater();
        CloseSelf();
        const char* placement = isDuel_ ? "PVP_DoubleMainReward" : "DoubleMainReward";
        ReportClick(placement);
        UIAdsController::Instance().ShowAds(isDuel_ ? RewardAdsType::PVPMainWindow
                                                    : RewardAdsType::DiamondWindow,
                                            placement, [reward = offer_] { Grant(reward); });
    }
    static void Grant(const Reward& reward) {
        Player::player->diamond.Earn(DiamondCount());
        if (reward.milepost) EventCenter::Dispatch(ConstKey::Event_PVP_MilepostRef, reward.milepostID);
        ReportGain(DiamondCount(), "gold", "playads_pop");
    }
    void OnCloseAds() {
        if (!UIAdsController::Instance().CanPlay(AdsType::Reward)) CloseSelf();
    }
    Reward offer_;
    bool isDuel_ = false;
};
REGISTER_COMPONENT(PlayAdsRewardWindowUI)

class PlayAdsWuRenJi : public VideoOffer {
  public:
    REFLECT(PlayAdsWuRenJi, VideoOffer)

  private:
    void Watch() override {
        CloseSelf();
        ReportClick("Drone ");
        UIAdsController::Instance().ShowAds(RewardAdsType::UAV, "UAV", [] {
            if (Clock* drone = Clock::Get(SkillName::EagleEye)) drone->Reset();
            BlackFlyTipSpawner::Show(Words("mp67"));
        });
    }
};
REGISTER_COMPONENT(PlayAdsWuRenJi)

// The reward of a battle once more. [0] whether it was a main mission. Its total is told by the battle's
// values, which no battle has yet: until then the window shows none.
class MainResultAdsPop : public VideoOffer {
  public:
    Ref<Text> addnum;
    Ref<SpriteRenderersDoColor> spriteRenderersDoColor;

    void Refresh(const WinArgs& args) override {
        VideoOffer::Refresh(args);
        Preferences().SetText("MainResultAdsPop", std::to_string(static_cast<int64_t>(
                                                      (TimeUtil::GetServerTimeNow() - DateTime()) * 1e7)));
        const bool* isMain = args.Get<bool>(0);
        doubleMain = isMain && *isMain;
    }
    void OnShowStart() override {
        VideoOffer::OnShowStart();
        spriteRenderersDoColor->Show();
    }
    void OnCloseStart() override {
        VideoOffer::OnCloseStart();
        spriteRenderersDoColor->Hide();
    }
    REFLECT(MainResultAdsPop, VideoOffer, addnum, spriteRenderersDoColor)

  private:
    void Watch() override {
        CloseSelf();
        ReportClick("Confirm ");
        UIAdsController::Instance().ShowAds(
            doubleMain ? RewardAdsType::DoubleMainReward : RewardAdsType::DoubleSideReward, "Confirm",
            [] { EventCenter::Dispatch(ConstKey::Event_PVEResultADS); });
    }
    bool doubleMain = false;
};
REGISTER_COMPONENT(MainResultAdsPop)

// A bit of everything, once a day. Of it the diamonds arrive: energy and older gold have no purse yet.
class WatchADS : public UIViewBase {
  public:
    Ref<UIBtnBase> CloseButton, AdsButton;
    Ref<Text> EnergyText, GoldText, DiamondText;

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        CloseButton->AddListener([this] { CloseSelf(); });
        AdsButton->AddListener([this] { Watch(); });
    }
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        EnergyText->text = "x10";
        GoldText->text = "x" + ToText(Gold());
        DiamondText->text = "x" + ToText(kDiamonds);
    }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(WatchADS, UIViewBase, CloseButton, AdsButton, EnergyText, GoldText, DiamondText)

  private:
    static constexpr int kDiamonds = 40;
    static int64_t Gold() { return GoldOfChapter(2000, 2); }

    void Watch() {
        ReportClick("Ad_assistance");
        UIAdsController::Instance().ShowAds(RewardAdsType::PveEnergyNew, "Ad_assistance",
                                            [self = Ref<WatchADS>(this)] {
                                                if (self && self->object->ActiveInScene()) self->CloseSelf();
                                                Player::player->SetWatchTime();
                                                Player::player->diamond.Earn(kDiamonds);
                                                EventCenter::Dispatch(ConstKey::Event_RefMainAds);
                                                ReportGain(kDiamonds, "gold", "Ad_assistance");
                                            });
    }
};
REGISTER_COMPONENT(WatchADS)

// ---- An older chest ----

// [0] its row
class ShowChestDetailPopWin : public UIViewBase {
  public:
    Ref<UIBtnBase> confirm;
    Ref<Image> icon_img, bg_img;
    Ref<Text> describe;

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        confirm->AddListener([this] { CloseSelf(); });
    }

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        const auto* chest = args.Get<std::shared_ptr<ChestData>>(0);
        if (!chest || !*chest) return;
        Util::LoadSprite(icon_img, "UI/ChestIcon/" + std::string((*chest)->icon));
        describe->text = FormatText(Words((*chest)->text), (*chest)->num);
        icon_img->color = bg_img->color = Util::GetSilkColor(**chest);
    }
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(ShowChestDetailPopWin, UIViewBase, confirm, icon_img, bg_img, describe)
};
REGISTER_COMPONENT(ShowChestDetailPopWin)

} // namespace
} // namespace game
