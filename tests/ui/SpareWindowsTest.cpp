// Tests windows that a script opens, mainly those that players can't reach yet.
#include <array>

#include <gtest/gtest.h>

#include "engine/program/Script.h"
#include "engine/services/PhoneSdk.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/Text.h"
#include "engine/ui/layout/HorizontalGroup.h"
#include "game/core/EventCenter.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/player/ArsenalTables.h"
#include "game/online/phone/SdkRecords.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/PlayerOtherModes.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/progression/shop/StorePurchases.h"
#include "game/spare/core/RunTimeSequence.h"
#include "game/spare/screens/HunterBuyButtons.h"
#include "game/spare/screens/ScrollMoveGroup.h"
#include "game/spare/screens/VideoOffer.h"
#include "game/spare/ui/ClickContinueTools.h"
#include "game/spare/ui/PopupUI.h"
#include "game/spare/ui/UIEffect.h"
#include "game/spare/world/Lookups.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/notices/Question.h"
#include "game/ui/widgets/UIAnimationBase.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

UIController& Windows() {
    return UIController::Instance();
}
Ref<SceneObject> FindBelow(const SceneObject& root, const std::string& name) {
    for (const auto& node : root.AllBelow<RectTransform>(true))
        if (node->object->name == name) return node->object;
    ADD_FAILURE() << "no node " << name;
    return nullptr;
}

// Checks that every text fits into its rectangle.
void ExpectWordsFit(const SceneObject& window) {
    for (const auto& text : window.AllBelow<Text>()) {
        const Rect textRect = RectOf(text->object)->LocalRect();
        for (int i = 0; i < text->CharacterCount(); ++i) {
            const Rect characterRect = text->CharacterRect(i);
            const size_t index = static_cast<size_t>(i);
            if (index < text->text.size() && text->text[index] == ' ')
                continue; // may stick out at a line's end
            if (characterRect.x >= textRect.x - 1 &&
                characterRect.x + characterRect.width <= textRect.x + textRect.width + 1 &&
                characterRect.y + characterRect.height / 2 >= textRect.y &&
                characterRect.y + characterRect.height / 2 <= textRect.y + textRect.height)
                continue;
            ADD_FAILURE() << text->object->Path() << ": \"" << text->text << "\"";
            break;
        }
    }
}

struct Screen {
    int width, height;
    const char* language;
};
void PrintTo(const Screen& screen, std::ostream* stream) { // becomes part of the test's name
    *stream << screen.language << "_" << screen.width << "x" << screen.height;
}

struct AnyWindow : testing::TestWithParam<Screen> {
    RealGame game{
        {.proving = true,
         .run = {.width = GetParam().width, .height = GetParam().height, .offscreen = true, .speed = 0}}};

    AnyWindow() { LanguageController::Instance().ChangeLanguage(GetParam().language); }
    void ExpectWordsFitIn(std::initializer_list<WinName> windows) {
        for (WinName window : windows) {
            SCOPED_TRACE(ToText(window));
            game.Play("open " + ToText(window));
            ExpectWordsFit(*Windows().currentUI()->viewBase()->object);
        }
    }
};

TEST_P(AnyWindow, ThatPlayersCantOpenShowsItsTextsAndClosesByTheBackKey) {
    using enum WinName;
    for (WinName window :
         {MessagePopUI, MessageTwoPopUI, UniversalPopWin, GeneralTipWindowUI, GeneralPaymentWindowUI,
          GeneralPopWindow, ExitGamePopWindow, SubscriptionTipsUI, HunterMoneyDeficit, MoneyNotEnoughWindowUI,
          Hud_MoneyDeficit, PlayAdsRewardWindowUI, PlayAdsWuRenJi, MainResultAdsPop, WatchADS,
          ShowChestDetailPopWin}) {
        ExpectWordsFitIn({window});
        game.Play("key back");
        ASSERT_TRUE(game.Until(
            [] { return RealGame::IsAtRest() && Windows().currentUI()->winName() == HunterMainUI; }, 3))
            << ToText(window);
    }
    ExpectWordsFitIn({MailUI, HunterEnterUI});
    game.Play("key back\nwait 1");
    EXPECT_EQ(Windows().currentUI()->winName(), ExitGamePopWindow);
    ExpectWordsFitIn({MainTipsPopUI});
    game.Play("key back\nwait 1"); // can't be closed, because the player must update
    EXPECT_EQ(Windows().currentUI()->winName(), MainTipsPopUI);
}

TEST_P(AnyWindow, ThatPlayersOpenShowsItsTexts) {
    using enum WinName;
    ExpectWordsFitIn({HunterMainUI, HunterPlayerInfoUI, HunterSetting, HunterTaskUI, HunterRankUI});
    ExpectWordsFitIn({HunterRankBattleEndUI, HunterRankSeasonEndPopup, HunterBindTipsUI, HunterGuideStart});
    ExpectWordsFitIn({HunterChestUI_Info, HunterChestUI_OpenChest, HunterChestUI_ShowChest});
    ExpectWordsFitIn({BuyingHunterWeaponsUI, BuyingHunterBulletsUI, HunterWeaponLevelUp, HunterWeaponCompare,
                      HunterWeaponGunLevelUp, HunterBulletInfoView});
    ExpectWordsFitIn(
        {GiftBagUI, HunterShop, HunterShop_OkPOP, HunterShopGetGiftPOP, HunterShopGiftPush, GoToShopGiftPop});
    ExpectWordsFitIn({HunterGuideInBattle, HunterRedeemCodePopUI, ChangeNamePopUI, ChangeHeadImagePopUI,
                      CustomViewPopUI, MessageCustomPopUI});
}
INSTANTIATE_TEST_SUITE_P(, AnyWindow,
                         testing::Values(Screen{1280, 720, "English"}, Screen{800, 600, "Chinese"}));

// ---- Windows that ask the player ----

struct SpareNotices : testing::Test {
    RealGame game{{.proving = true}};

    static Ref<SceneObject> FindInWindow(const std::string& name) {
        return FindBelow(*Windows().currentUI()->viewBase()->object, name);
    }
    void OpenWindow(WinName window, const WinArgs& args) {
        game.Play("open HunterMainUI");
        Windows().PopupWin(window, OpenFlag::Popup, args);
        game.program.runtime.Run(1);
    }
    void ClickButton(const std::string& button) {
        FindInWindow(button)->Get<UIBtnBase>()->Click();
        game.program.runtime.Run(1);
    }
};

TEST_F(SpareNotices, ADeletionCanBeConfirmedAfterTenSeconds) {
    int confirmCount = 0;
    OpenWindow(
        WinName::MessagePopUI,
        QuestionArgs{.title = "Delete it?", .text = "It is gone then.", .confirm = [&] { ++confirmCount; }});
    game.program.runtime.Run(8.5);
    EXPECT_FALSE(FindInWindow("confirm")->Get<UIBtnBase>()->interactable);
    game.program.runtime.Run(1.5);
    EXPECT_TRUE(FindInWindow("confirm")->Get<UIBtnBase>()->interactable);
    ClickButton("confirm");
    EXPECT_EQ(confirmCount, 1);
    EXPECT_EQ(Windows().currentUI()->winName(), WinName::HunterMainUI);
}

TEST_F(SpareNotices, APaymentShowsItsAmountIfThereIsOne) {
    int paymentCount = 0;
    OpenWindow(
        WinName::GeneralPaymentWindowUI,
        PriceQuestionArgs{.text = "Pay", .amount = 12345678, .money = 1, .ok = [&] { ++paymentCount; }});
    EXPECT_EQ(FindInWindow("Number")->Get<Text>()->text, "12,345,678");
    ExpectWordsFit(*Windows().currentUI()->viewBase()->object);
    ClickButton("cancel");
    OpenWindow(WinName::GeneralPaymentWindowUI,
               PriceQuestionArgs{.text = "Pay", .okWord = "Now", .ok = [&] { ++paymentCount; }});
    EXPECT_FALSE(FindInWindow("Amount")->ActiveSelf());
    EXPECT_EQ(FindInWindow("confirmText")->Get<Text>()->text, "Now");
    ClickButton("confirm");
    EXPECT_EQ(paymentCount, 1);
}

// ---- Handlers that no button calls ----

TEST_F(SpareNotices, HandlersWithoutAButtonCanBeCalledByName) {
    using enum WinName;
    for (auto [window, handlerName, expectedWindow] :
         {std::tuple(HunterMainUI, "JumpShop", HunterGiftBagUI),
          {HunterMainUI, "CheckNewSeason", HunterRankBattleEndUI},
          {HunterChestUI_Info, "OpenChestOpenUI", HunterChestUI_OpenChest},
          {GiftBagUI, "ActivityTab", GiftBagUI},
          {HunterMainUI, "OnClickOpeningChest", HunterChestUI_OpenChest}}) {
        game.Play("open " + ToText(window));
        Ranks().IsNewSeason = true; // otherwise, "CheckNewSeason" has no list to show
        game.Play("call " + std::string(handlerName));
        Ranks().IsNewSeason = false;
        EXPECT_EQ(Windows().currentUI()->winName(), expectedWindow) << handlerName;
    }
    game.Play("wait 2\ntap tapOpen"); // even an empty chest can be opened
    ASSERT_TRUE(game.Until([] { return Windows().currentUI()->winName() == HunterChestUI_ShowChest; }));
    EXPECT_THROW(game.Play("call JumpShip"), ScriptError);
}

// ---- Videos ----

// Plays each video to its end, and reports the reward twice.
struct Videos : PhoneSdkDevice {
    std::string Call(const std::string&, const std::string& method,
                     const std::vector<std::string>&) override {
        using enum E_AdCallBackState;
        if (method.starts_with("show"))
            for (E_AdCallBackState state : {Display, Rewarded, Rewarded, Close})
                PhoneSdk::Send("UACommunication", "RewardVideoAdCallBackState",
                               std::to_string(static_cast<int>(state)));
        return method == "isReady" ? "true" : "";
    }
};

TEST_F(SpareNotices, AVideoPaysItsRewardOnce) {
    PhoneSdk::Use(std::make_shared<Videos>());
    PlayerOtherModes& modes = PlayerOtherModes::Instance();
    auto purse = [&]() -> std::array<int64_t, 4> {
        return {modes.gold.OwnCount(), modes.pvpGold.OwnCount(), HunterPlayer::hunterPlayer->HunterDiamond,
                modes.energyValue.energyValue};
    };
    const int64_t goldReward = Lookups::GetGoldNum(1000);
    const struct {
        WinName window;
        WinArgs args;
        std::array<int64_t, 4> reward;
    } videos[] = {
        {WinName::PlayAdsRewardWindowUI, VideoReward{PurchaseType::Gold}, {goldReward, 0, 0, 0}},
        {WinName::PlayAdsRewardWindowUI, VideoReward{PurchaseType::PVPGold, true}, {0, 300, 0, 0}},
        {WinName::PlayAdsRewardWindowUI, VideoReward{PurchaseType::Diamond}, {0, 0, 10, 0}},
        {WinName::PlayAdsRewardWindowUI, VideoReward{PurchaseType::Diamond, true, 10, 3}, {0, 0, 10, 0}},
        {WinName::WatchADS, {}, {2 * goldReward, 0, 40, 10}}};
    std::vector<int> mileposts;
    EventCenter::GetEvent(ConstKey::Event_PVP_MilepostRef)->Register([&](int milepost) {
        mileposts.push_back(milepost);
    });
    for (const auto& [window, args, reward] : videos) {
        std::array<int64_t, 4> expectedPurse = purse();
        for (size_t i = 0; i < expectedPurse.size(); ++i) expectedPurse[i] += reward[i];
        OpenWindow(window, args);
        ClickButton("confirm");
        EXPECT_EQ(purse(), expectedPurse) << ToText(window);
        EXPECT_EQ(Windows().currentUI()->winName(), WinName::HunterMainUI);
    }
    EXPECT_EQ(mileposts, std::vector{3});
}

// ---- Panels and widgets without a window ----

// Returns how visible a panel and its content are, from 0 to 1.
float Visibility(const SceneObject& panel) {
    float visibility = panel.transform->LocalScale().x;
    for (const auto& group : panel.AllBelow<CanvasGroup>()) visibility *= group->alpha;
    for (const auto& mask : panel.AllBelow<RectMask>()) visibility *= RectOf(mask->object)->Width() / 480;
    return visibility * FindBelow(panel, "Face")->Get<Image>()->color.a;
}

TEST_F(SpareNotices, PanelsFadeInAndOutCompletely) {
    game.Play("open PanelAnimations\nwait 0.05");
    const auto panels = Find("Panels")->AllBelow<UIAnimationBase>();
    ASSERT_EQ(panels.size(), 12u);
    game.program.runtime.Run(1.5);
    for (const auto& panel : panels) EXPECT_NEAR(Visibility(*panel->object), 1, 0.001) << panel->object->name;
    for (const auto& panel : panels) panel->PlayCloseAnimation();
    game.program.runtime.Run(1);
    for (const auto& panel : panels) // `MaskPanel` stays visible: its animation only fades a hidden mask
        EXPECT_NEAR(Visibility(*panel->object), panel->object->name == "MaskPanel" ? 1 : 0, 0.001)
            << panel->object->name;

    panels[0]->ActiveOpen = false;
    EXPECT_FALSE(panels[0]->PlayOpenAnimation());
    EXPECT_EQ(Visibility(*panels[0]->object), 0);
}

struct PanelsWindow : UIViewBase {
    void OnPhysicalBack() override {}
    REFLECT(PanelsWindow, UIViewBase)
};

TEST_F(SpareNotices, StepsContinueOnceAWindowHasOpened) {
    game.Play("open PanelAnimations\nwait 2");
    UIViewBase& window = *Create("Window")->Add<PanelsWindow>();
    Find("Panels")->SetParent(window.object, true);
    const auto panels = window.object->AllBelow<UIAnimationBase>();
    std::string calls;
    auto steps = RunTimeSequence::GetRunTime();
    for (const char* name : {"first ", "last "})
        steps->Add(std::make_shared<RunTimeAction>([&calls, name] { calls += name; }));
    EnterAnimator(window, steps);
    EXPECT_EQ(Visibility(*panels[0]->object), 0) << "it opens again";
    game.program.runtime.Run(window.openAnimationTime - 0.1f);
    EXPECT_EQ(calls, "");
    game.program.runtime.Run(0.2);
    EXPECT_EQ(calls, "first ");
    StartOnRoot(EnterAnimatorCoroutine(steps, 0.5f));
    game.program.runtime.Run(0.4);
    EXPECT_EQ(calls, "first ");
    game.program.runtime.Run(0.2);
    EXPECT_EQ(calls, "first last ");
}

TEST_F(SpareNotices, RestoringPurchasesReportsThatAllAreDelivered) {
    for (auto restore : {+[] { StorePurchases::Restore(); }, +[] { StorePurchases::RestoreFailed("6"); },
                         +[] { StorePurchases::RestoreSuccess("pack|1"); }}) {
        game.Play("open HunterMainUI");
        restore();
        game.program.runtime.Run(1);
        EXPECT_EQ(Windows().currentUI()->winName(), WinName::GeneralTipWindowUI);
        EXPECT_EQ(FindInWindow("contentValue")->Get<Text>()->text, Words("New020"));
    }
}

TEST_F(SpareNotices, TappingToContinueDoesNothingElse) {
    game.Play("open MessageTwoPopUI");
    int continueCount = 0;
    Ref<ClickContinueTools> overlay = ClickContinueTools::Instance();
    for (const char* command : {"key back", "tap Anywhere"}) {
        overlay->Open([&] { ++continueCount; });
        game.Play(command + std::string("\nwait 1"));
        EXPECT_FALSE(overlay->object->ActiveSelf());
        EXPECT_EQ(Windows().currentUI()->winName(), WinName::MessageTwoPopUI) << command;
    }
    EXPECT_EQ(continueCount, 2);
    game.Play("key back\nwait 1"); // now the window handles the back key again
    EXPECT_EQ(Windows().currentUI()->winName(), WinName::HunterMainUI);
}

TEST_F(SpareNotices, AnEffectIsReusedUnlessItsWindowWasDestroyed) {
    game.Play("open HunterMainUI");
    auto playEffect = [&](const char* name) {
        Ref<SceneObject> parent = Create(name);
        UIEffectSpawner::Spawn(UIEffectName::Weapon_LVUP_TX, parent, Vector3(0));
        game.program.runtime.Run(1);
        return parent->Child(0);
    };
    const Ref<SceneObject> firstEffect = playEffect("first");
    EXPECT_EQ(playEffect("second"), firstEffect);
    DestroyNow(Find("second"));
    EXPECT_TRUE(playEffect("third"));
    EXPECT_FALSE(firstEffect);
}

TEST_F(SpareNotices, TheBestBonusOfAKillIsShownAsTheTitleForAWhile) {
    game.Play("open HudUIBonus\nwait 1");
    const Ref<SceneObject> title = Find("HudUIBonus")->Child("Title");
    EXPECT_EQ(title->Child("TitleText")->Get<Text>()->text, Words("killway_3_name"));
    EXPECT_TRUE(title->ActiveSelf());
    game.program.runtime.Run(1.5);
    EXPECT_FALSE(title->ActiveSelf());
}

TEST_F(SpareNotices, AStripOfChaptersScrollsToEachChapter) {
    game.Play("open HunterMainUI");
    const float canvasWidth = UICommpont::Instance()->m_UICanvas->Size().x;
    auto strip = Create("Strip"), items = Create("Items", strip), firstItem = Create("First", items);
    for (const auto& node : {strip, items, firstItem})
        node->Add<RectTransform>()->SetSize({canvasWidth - 300.5f, 100});
    strip->SetActive(false);
    auto group = strip->Add<ScrollMoveGroup>();
    group->MovedContent = strip->Get<RectTransform>();
    group->ItemContainer = items->Get<RectTransform>();
    group->HorizontalLayout = items->Add<HorizontalGroup>();
    strip->SetActive(true);
    game.program.runtime.Step();
    EXPECT_EQ(group->HorizontalLayout->padding.z, 300);
    const float itemWidth = firstItem->Get<RectTransform>()->Width();
    group->SetTo(2);
    EXPECT_EQ(group->MovedContent->AnchoredPosition().x, -2 * itemWidth);
    group->MoveTo(1);
    game.program.runtime.Run(0.3);
    EXPECT_EQ(group->MovedContent->AnchoredPosition().x, -itemWidth);
}

TEST_F(SpareNotices, ARifleIsBoughtOnlyForItsPrice) {
    game.Play("open HunterBuyButtons");
    const Ref<HunterBuyButtons> buttons = Find("Panel")->Get<HunterBuyButtons>();
    HunterWeaponSystem& rifles = Rifles();
    const int rifleId = rifles.currShowWeapon->WeaponId, price = Util::ToInt(buttons->Price->text);
    HunterPlayer& player = *HunterPlayer::hunterPlayer;
    player.UpdateHunterCurrency(price - 1 - static_cast<int>(player.HunterGold.ownCount));
    buttons->BtnBuyCurrency->Click();
    EXPECT_FALSE(rifles.IsHaveWeapon(rifleId));
    player.UpdateHunterCurrency(1);
    for (int taps = 0; taps < 2; ++taps) buttons->BtnBuyCurrency->Click();
    EXPECT_TRUE(rifles.IsHaveWeapon(rifleId));
    EXPECT_EQ(player.HunterGold.ownCount, 0);
    EXPECT_TRUE(buttons->EquipObj->ActiveSelf());
    buttons->EquipButton->Click();
    EXPECT_EQ(rifles.currentWeapon->WeaponId, rifleId);
    EXPECT_TRUE(buttons->EquippedObj->ActiveSelf());

    // Developers can get a rifle without buying it.
    for (const auto& rifleRow : Table<HunterWeaponData>().tableList()) {
        buttons->RefreshBuyButton(rifleRow->ID);
        if (rifles.IsHaveWeapon(rifleRow->ID)) continue;
        buttons->GetWeaponTest();
        EXPECT_TRUE(Table<HunterPlayerWeaponData>().Where(
            [&](const auto& ownedRow) { return ownedRow.WeaponID == rifleRow->ID && ownedRow.Level == 1; }));
        break;
    }

    HunterWeaponPro_Buying& row = *Find("Row1")->Get<HunterWeaponPro_Buying>();
    RectTransform& bar = *row.CurrentSliderImage->object->Get<RectTransform>();
    row.minPercent = 0.1f;
    for (auto [value, maxValue, expectedWidth] :
         {std::tuple(0.0f, 50.0f, 36.0f), {25, 50, 198}, {50, 50, 360}, {0, 0, 36}}) {
        row.SetValue(value, maxValue);
        EXPECT_NEAR(bar.Width(), expectedWidth, 0.01);
    }
    row.RevertShow = true;
    row.SetValue(50, 50);
    EXPECT_NEAR(bar.Width(), 36, 0.01);
}

} // namespace
