// Shows what a chest may contain, and how to open it: by waiting, by watching a video that shortens the wait
// by an hour, or at once for diamonds. In the shop, this window sells the chest. For a chest in a pack, it
// only shows the contents.

#include <cmath>

#include "engine/services/Preferences.h"
#include "engine/ui/RectTransform.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/RankTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/online/reports/ReportOnce.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/HunterPlayer.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/ads/UIAdsController.h"
#include "game/progression/chests/ChestPages.h"
#include "game/progression/chests/ChestRolls.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/screens/parts/ChestLand.h"
#include "game/screens/shop/GoodsItemBase.h"
#include "game/time/TimeUtil.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

constexpr int kSecondsSavedByVideo = 3600;

// A bubble with the chance of each quality, the best one first. Leaves out qualities without a chance.
class ChestOdds : public Component {
  public:
    std::vector<Ref<Text>> Odds; // three lines
    float lineHeight = 55;

    void Show(const char* textKey, std::array<float, 3> chances, std::array<const char*, 3> qualityTextKeys) {
        constexpr const char* kQualityColours[] = {"#8B51CD", "#6C9DDF", "#62B38A"};
        size_t lineCount = 0;
        for (size_t i = 0; i < 3; ++i) {
            if (chances[i] == 0) continue;
            const float percent = std::round(chances[i] * 1000) / 10;
            Odds.at(lineCount)->object->SetActive(true);
            Odds.at(lineCount++)->text = FormatText(Words(textKey), percent,
                                                    std::string("<color=") + kQualityColours[i] + ">" +
                                                        Words(qualityTextKeys[i]) + "</color>");
        }
        for (size_t i = lineCount; i < 3; ++i) Odds.at(i)->object->SetActive(false);
        // The bottom edge stays beside the button that opened the bubble.
        Ref<RectTransform> rect = RectOf(object);
        const Vector2 bottomLeft = rect->OffsetMin();
        rect->SetOffsets(bottomLeft, {rect->OffsetMax().x,
                                      bottomLeft.y + 95 + lineHeight * static_cast<float>(lineCount)});
    }

    REFLECT(ChestOdds, Component, Odds, lineHeight)
};

class HunterChestUI_Info : public UIViewBase {
  public:
    Ref<Text> Money; // diamonds
    Ref<ClassTag> ChestGrade;
    Ref<Text> chestName, Tour_text, chestDescription;
    Ref<Image> chestIcon, Land;

    // ---- What is inside ----
    Ref<SceneObject> epicInfo, rareInfo, randomBullet_info;
    Ref<Text> GoldNum, DiamondNum;
    Ref<SceneObject> DiamondSign;
    Ref<Text> EpicNum_text, RareNum_text, EpicPieces, RarePieces, randomCardsNum_text, randomBulletText;
    Ref<Text> divisionBonus_Epic, divisionBonus_Rare, divisionBonus_RandomCards; // bonus of the player's tier
    Ref<ChestOdds> qipao, qipaoBullet;
    Ref<SceneObject> LeftTopTips, closeTouchArea;

    // ---- Ways to open it ----
    Ref<Text> TimeLabel, Text_time;
    // Buttons: `tishi_lv` plays a video, `tishi_cheng` takes diamonds, `closeButton_lv` starts the wait.
    // `xuxianButton` is a text: only one chest can open at a time.
    Ref<SceneObject> Time, tishi_lv, tishi_cheng, xuxianButton, closeButton_lv, ButtonShopBuy;
    Ref<SceneObject> acce, lijihuoqu; // texts of the video button: "an hour less" and "open now"
    Ref<Text> diamond_num, free, ButtonShopBuyText, BuyLabel;
    Ref<SceneObject> diamondIcon, BuyPrice, ButtonShopBuyDiamondImage, ButtonShopBuyVideoImage;
    Ref<SceneObject> GuideTips, GuideTipsObj1, GuideTipsObj2;

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        if (const auto* page = args.Get<ChestPage>()) ReadArguments(*page);
        HideBubbles();
        GuideTips->SetActive(false);
        chest = Row<HuntingChest>(chestId);
        if (!chest) return GoBack(); // the tables no longer contain this chest
        Money->text = MoneyCount::AmountText(OwnedDiamonds());
        ShowChest();
        ShowContents();
        ShowWaysToOpen();
        ReportOnce("tutorial_step_4_2");
    }

    void OnPlayerChanged() override {
        if (!chest) return;
        Money->text = MoneyCount::AmountText(OwnedDiamonds());
        if (mode == Mode::Opening || mode == Mode::OtherIsOpening) ShowOpeningCost(SecondsLeft());
        if (mode == Mode::ForSale) ShowBuyButton();
    }

    void OnCloseStart() override {
        UIViewBase::OnCloseStart();
        readyDeadline.Clear();
    }
    void OnPhysicalBack() override { GoBack(); }
    void CloseHunterChestUiInfo() { GoBack(); }

    // ---- Bubbles ----
    void ShowMessage() { ShowBubble(qipao->object); }             // chances of rifle pieces
    void ShowMessageBullet() { ShowBubble(qipaoBullet->object); } // chances of bullets
    void ShowLeftTopTips() { ShowBubble(LeftTopTips); }           // says what a higher tier adds
    void OnClickCloseQipao() { HideBubbles(); }

    // ---- Opening it ----
    void OnClickOpenChest();        // starts the wait
    void OnClickOpenButton_lv();    // plays a video that shortens the wait by an hour
    void OnClickOpenButton_cheng(); // opens the chest at once, for diamonds
    void BuyShopGoods() {
        if (shopCard) shopCard->Buy();
    }
    void OpenShopUIDiamonds() { HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Diamonds, false); }
    // Opens the window without a chest: it shows nothing and leads back to the main screen.
    void OpenChestOpenUI() { UIController::Instance().OpenWin(WinName::HunterChestUI_OpenChest); }

    REFLECT(HunterChestUI_Info, UIViewBase, Money, ChestGrade, chestName, Tour_text, chestDescription,
            chestIcon, Land, GoldNum, DiamondNum, DiamondSign, epicInfo, rareInfo, randomBullet_info,
            EpicNum_text, RareNum_text, EpicPieces, RarePieces, randomCardsNum_text, randomBulletText,
            divisionBonus_Epic, divisionBonus_Rare, divisionBonus_RandomCards, qipao, qipaoBullet,
            LeftTopTips, closeTouchArea, TimeLabel, Text_time, Time, tishi_lv, tishi_cheng, xuxianButton,
            closeButton_lv, ButtonShopBuy, acce, lijihuoqu, diamond_num, free, ButtonShopBuyText, BuyLabel,
            diamondIcon, BuyPrice, ButtonShopBuyDiamondImage, ButtonShopBuyVideoImage, GuideTips,
            GuideTipsObj1, GuideTipsObj2, CloseHunterChestUiInfo, ShowMessage, ShowMessageBullet,
            ShowLeftTopTips, OnClickCloseQipao, OnClickOpenChest, OnClickOpenButton_lv,
            OnClickOpenButton_cheng, BuyShopGoods, OpenShopUIDiamonds, OpenChestOpenUI)

  private:
    enum class Mode { Closed, Opening, OtherIsOpening, OnlyContents, ForSale };

    void ReadArguments(const ChestPage& page) {
        chestId = page.chest;
        slot = page.slot;
        shopItem = page.item;
        shopCard = page.seller;
        mode = shopItem && shopCard    ? Mode::ForSale
               : page.isOnlyLookedAt   ? Mode::OnlyContents
               : page.isOpening        ? Mode::Opening
               : page.isAnotherOpening ? Mode::OtherIsOpening
                                       : Mode::Closed;
    }

    static int OwnedDiamonds() { return HunterPlayer::hunterPlayer->HunterDiamond; }
    int64_t ReadyTime() const {
        auto row =
            Table<HunterPlayerChestData>().Where([this](const auto& each) { return each.Index == slot; });
        return row && row->ChestID == chestId ? row->LastTime : 0;
    }
    static int64_t OtherChestReadyTime() {
        auto row = Table<HunterPlayerChestData>().Where(
            [](const auto& each) { return each.CurState == HuntingChestSystem::Opening; });
        return row ? row->LastTime : 0;
    }
    int64_t SecondsLeft() const {
        if (mode == Mode::OtherIsOpening) return chest->openTime;
        return std::max<int64_t>(0, ReadyTime() - Deadline::Now(Deadline::By::Device));
    }

    void ShowChest() {
        chestName->text = Words(chest->name);
        ChestGrade->Show(chest->grade);
        ShowPicture(chestIcon, kChestPictures.Of(chest->icon));
        ShowLandOf(*chest, Land);
        Tour_text->text = FormatText(Words("hunt_077"), chest->tour);
        chestDescription->text =
            FormatText(Words(chest->tourMin == chest->tourMax ? "chest_one_ground" : "hunt_099"),
                       chest->tourMin, chest->tourMax);
    }

    void ShowContents() {
        auto tier = Row<HunterRank>(HunterPlayer::hunterPlayer->PlayerRank);
        const float tierBonus = tier ? tier->buff : 0;
        auto showBonus = [tierBonus](const Ref<Text>& text, int cardCount) {
            const long long extraCards = RoundHalfEven(tierBonus * static_cast<float>(cardCount));
            text->object->SetActive(extraCards != 0);
            text->text = "+" + Grouped(extraCards) + " " + Words("hunt_228");
        };
        auto showCount = [](const Ref<Text>& text, const char* prefix, int count, const char* textKey) {
            text->text = prefix + Grouped(count) + " " + FormatText(Words(textKey), count);
        };
        auto rangeText = [this](int (*amountOf)(const HuntingChest&, float)) {
            const int minAmount = amountOf(*chest, 1 - chest->awardFloat),
                      maxAmount = amountOf(*chest, 1 + chest->awardFloat);
            return minAmount == maxAmount ? Grouped(maxAmount)
                                          : Grouped(minAmount) + "–" + Grouped(maxAmount);
        };
        GoldNum->text = rangeText(&ChestRolls::Gold);
        DiamondNum->text = rangeText(&ChestRolls::Diamonds);
        DiamondNum->object->SetActive(chest->diamond != 0);
        DiamondSign->SetActive(chest->diamond != 0);
        epicInfo->SetActive(chest->pondCards3 != 0);
        rareInfo->SetActive(chest->pondCards2 != 0);
        randomBullet_info->SetActive(chest->pondBullets != 0);
        showCount(EpicNum_text, "X", chest->pondCards3, "hunt_110");
        showCount(RareNum_text, "X", chest->pondCards2, "hunt_109");
        EpicPieces->text = FormatText(Words("chest_pieces"), chest->pondCards3);
        RarePieces->text = FormatText(Words("chest_pieces"), chest->pondCards2);
        showCount(randomCardsNum_text, "+", chest->pondCards1, "hunt_098");
        showCount(randomBulletText, "+", chest->pondBullets, "hunt_097");
        showBonus(divisionBonus_Epic, chest->pondCards3);
        showBonus(divisionBonus_Rare, chest->pondCards2);
        showBonus(divisionBonus_RandomCards, chest->pondCards1);
        qipao->Show("hunt_101", {chest->cardProp3, chest->cardProp2, chest->cardProp1},
                    {"hunt_110", "hunt_109", "hunt_108"});
        qipaoBullet->Show("hunt_216", {chest->bulletProp3, chest->bulletProp2, chest->bulletProp1},
                          {"hunt_110", "hunt_109", "hunt_108"});
    }

    void ShowWaysToOpen() {
        // While another chest is opening, a chest that costs 0 diamonds can still be opened at once.
        const bool isOpeningFree =
            mode == Mode::OtherIsOpening && HuntingChestSystem::DiamondsToOpen(chest->openTime) == 0;
        tishi_lv->SetActive(mode == Mode::Opening);
        tishi_cheng->SetActive(mode == Mode::Opening || mode == Mode::OtherIsOpening);
        xuxianButton->SetActive(mode == Mode::OtherIsOpening && !isOpeningFree);
        closeButton_lv->SetActive(mode == Mode::Closed);
        ButtonShopBuy->SetActive(mode == Mode::ForSale);
        const bool isOpenedAtOnce =
            mode == Mode::ForSale || isOpeningFree || chest->openTime == 0; // 0 for chests in packs
        Time->SetActive(!isOpenedAtOnce);
        TimeLabel->text = Words(isOpenedAtOnce          ? "chest_at_once"
                                : mode == Mode::Opening ? "chest_opens_in"
                                                        : "chest_takes");
        readyDeadline.Clear();
        if (mode == Mode::Opening) {
            readyDeadline.Set(ReadyTime(), [this] {
                const UIController& windows = UIController::Instance();
                // Does nothing while a popup is in front, because the popup would stay open.
                if (windows.currentUI() == windows.Get(winName)) GoBack();
            });
            Countdown::Show(Text_time, ReadyTime(), Deadline::By::Device, [this](int64_t secondsLeft) {
                ShowOpeningCost(secondsLeft);
                acce->SetActive(secondsLeft >= kSecondsSavedByVideo);
                lijihuoqu->SetActive(secondsLeft < kSecondsSavedByVideo);
                tishi_lv->SetActive(!free->object->ActiveSelf()); // no video if opening is free
                return TimeUtil::GetRefreshTime(static_cast<double>(secondsLeft));
            });
            ShowGuide(ChestGuide::TowEnterChestUI, GuideTipsObj2);
            CultivateSystem::Instance().hunterGuideSystam->ChangeChestGuide(ChestGuide::End);
            return;
        }
        if (auto countdown = Text_time->object->Get<Countdown>()) DestroyNow(countdown);
        Text_time->text = TimeUtil::GetRefreshTime(chest->openTime);
        if (mode == Mode::OtherIsOpening) ShowOpeningCost(SecondsLeft());
        if (mode == Mode::OtherIsOpening && !isOpeningFree)
            readyDeadline.Set(OtherChestReadyTime(), [this] { // this chest may start to open now
                mode = Mode::Closed;
                ShowWaysToOpen();
            });
        if (mode == Mode::Closed) ShowGuide(ChestGuide::OneEnterChestUI, GuideTipsObj1);
        if (mode == Mode::ForSale) ShowBuyButton();
    }

    void ShowOpeningCost(int64_t secondsLeft) {
        const int price = HuntingChestSystem::DiamondsToOpen(secondsLeft);
        free->object->SetActive(price == 0);
        diamondIcon->SetActive(price != 0);
        diamond_num->object->SetActive(price != 0);
        ShowPrice(diamond_num, price, OwnedDiamonds());
    }

    void ShowBuyButton() {
        const bool isForDiamonds = shopItem->m_data->Stype == static_cast<int>(HunterShopGetWayType::diamond);
        const bool isForVideo = shopItem->m_data->Stype == static_cast<int>(HunterShopGetWayType::video);
        BuyLabel->text = Words(isForDiamonds ? "button_buy" : "hunt_116");
        BuyPrice->SetActive(isForDiamonds || isForVideo);
        ButtonShopBuyDiamondImage->SetActive(isForDiamonds);
        ButtonShopBuyVideoImage->SetActive(isForVideo);
        ButtonShopBuyText->object->SetActive(isForDiamonds);
        ShowPrice(ButtonShopBuyText, chest->cost, OwnedDiamonds());
    }

    // Shows new players what to press, until they have been guided through their first chest.
    void ShowGuide(ChestGuide step, const Ref<SceneObject>& tip) {
        HunterGuideSystam& guide = *CultivateSystem::Instance().hunterGuideSystam;
        guide.ChangeChestGuide(step);
        GuideTips->SetActive(!guide.IsChestGuideEnd);
        GuideTipsObj1->SetActive(tip == GuideTipsObj1);
        GuideTipsObj2->SetActive(tip == GuideTipsObj2);
    }

    void ShowBubble(Ref<SceneObject> bubble) {
        Appear(bubble, true);
        closeTouchArea->SetActive(true); // the next tap anywhere hides the bubble
    }
    void HideBubbles() {
        for (SceneObject* bubble : {qipao->object, qipaoBullet->object, LeftTopTips.Get()})
            bubble->SetActive(false);
        closeTouchArea->SetActive(false);
    }

    void GoBack() {
        readyDeadline.Clear();
        if (mode == Mode::ForSale)
            UIController::Instance().OpenWin(WinName::GiftBagUI, OpenFlag::Popup, {NewGiftType::HunterChest});
        else
            UIController::Instance().Back();
    }

    void ReportSpeedup(const HuntingChest& spedUpChest, const char* speedupWay) const {
        AnalyticsSDKManager::Pairs eventDetails = {
            {"huntingground_name", "tour" + std::to_string(spedUpChest.tour)},
            {"chest_quality", HuntingChestSystem::SwtichChestGrade(spedUpChest.grade)},
            {"speedup_way", speedupWay}};
        if (speedupWay == std::string("speedup_ad"))
            eventDetails.emplace_back("speedup_times", std::to_string(chestSpeedupNum));
        AnalyticsSDKManager::AnalyticsEvent("chest_speedup", E_AnalyticsType::QarnData, eventDetails);
    }

    // Grants the contents, then opens the window that shows them. Returns false if the slot no longer holds
    // this chest.
    bool OpenChestNow(int price) {
        const HuntingChestSystem::Rewards rewards = Chests().OpenSlot(chestId, slot, price);
        if (rewards.empty()) return false;
        readyDeadline.Clear();
        UIController::Instance().OpenWin(WinName::HunterChestUI_OpenChest, OpenFlag::Ignore,
                                         ChestOpening{.slot = slot, .chest = chestId, .rewards = rewards});
        return true;
    }
    void ShortenWaitByAnHour(const HuntingChest& videoChest, int videoSlot);

    int chestId = 0, slot = 0;
    Mode mode = Mode::Closed;
    PurchaseItem* shopItem = nullptr;
    Ref<GoodsItemBase> shopCard;
    std::shared_ptr<HuntingChest> chest;
    Deadline readyDeadline{Deadline::By::Device};
    int chestSpeedupNum = 0; // number of videos, for analytics
};

void HunterChestUI_Info::OnClickOpenChest() {
    if (mode != Mode::Closed) return;
    Chests().StartOpenChest(chestId, slot);
    CultivateSystem::Instance().hunterGuideSystam->ChangeChestGuide(ChestGuide::TowEnterMainUI);
    UIController::Instance().OpenWin(WinName::HunterMainUI);
    ReportOnce("tutorial_step_4_3");
}

void HunterChestUI_Info::OnClickOpenButton_lv() {
    AnalyticsSDKManager::AnalyticsEvent("RewardVideo_click", E_AnalyticsType::Firebase);
    UIAdsController::Instance().Offer(
        RewardAdsType::HunterReduceChestTime, "chest_speedup",
        [self = Ref<HunterChestUI_Info>(this), videoChest = chest, videoSlot = slot] {
            if (self) self->ShortenWaitByAnHour(*videoChest, videoSlot);
        });
}

// Takes the chest as an argument: the player may have left before the video began, and may be looking at
// another chest now.
void HunterChestUI_Info::ShortenWaitByAnHour(const HuntingChest& videoChest, int videoSlot) {
    ++chestSpeedupNum;
    AnalyticsSDKManager::AnalyticsEvent("RewardVideo_done", E_AnalyticsType::Firebase);
    ReportSpeedup(videoChest, "speedup_ad");
    Chests().ShortenOpening(videoChest.ID, videoSlot, kSecondsSavedByVideo);
    const bool isChestVisible =
        mode == Mode::Opening && slot == videoSlot && UIController::Instance().Get(winName)->isVisiable();
    if (isChestVisible && SecondsLeft() == 0 && OpenChestNow(0)) return;
    BlackFlyTipSpawner::Show(Words("hunt_103"));
    if (isChestVisible) ShowWaysToOpen();
}

void HunterChestUI_Info::OnClickOpenButton_cheng() {
    const int price = HuntingChestSystem::DiamondsToOpen(SecondsLeft());
    if (OwnedDiamonds() < price) {
        PlayUISound("jinggao1");
        return HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Diamonds, true);
    }
    if (OpenChestNow(price)) ReportSpeedup(*chest, "speedup_dia");
}

REGISTER_COMPONENT(ChestOdds)
REGISTER_COMPONENT(HunterChestUI_Info)

} // namespace
} // namespace game
