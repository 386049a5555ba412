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
Ref<SceneObject> Below(const SceneObject& top, const std::string& name) {
    for (const auto& node : top.AllBelow<RectTransform>(true))
        if (node->object->name == name) return node->object;
    ADD_FAILURE() << "no node " << name;
    return nullptr;
}

// Checks that every text fits into its rectangle.
void ExpectWordsFit(const SceneObject& window) {
    for (const auto& text : window.AllBelow<Text>()) {
        const Rect place = RectOf(text->object)->LocalRect();
        for (int i = 0; i < text->CharacterCount(); ++i) {
            const Rect sign = text->CharacterRect(i);
            const size_t at = static_cast<size_t>(i);
            if (at < text->text.size() && text->text[at] == ' ') continue; // may stick out at a line's end
            if (sign.x >= place.x - 1 && sign.x + sign.width <= place.x + place.width + 1 &&
                sign.y + sign.height / 2 >= place.y && sign.y + sign.height / 2 <= place.y + place.height)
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
void PrintTo(const Screen& screen, std::ostream* out) { // becomes part of the test's name
    *out << screen.language << "_" << screen.width << "x" << screen.height;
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

    static Ref<SceneObject> Part(const std::string& name) {
        return Below(*Windows().currentUI()->viewBase()->object, name);
    }
    void Ask(WinName window, const WinArgs& args) {
        game.Play("open HunterMainUI");
        Windows().PopupWin(window, OpenFlag::Popup, args);
        game.program.runtime.Run(1);
    }
    void Click(const std::string& button) {
        Part(button)->Get<UIBtnBase>()->Click();
        game.program.runtime.Run(1);
    }
};

TEST_F(SpareNotices, ADeletionCanBeConfirmedAfterTenSeconds) {
    int done = 0;
    Ask(WinName::MessagePopUI,
        QuestionArgs{.title = "Delete it?", .text = "It is gone then.", .confirm = [&] { ++done; }});
    game.program.runtime.Run(8.5);
    EXPECT_FALSE(Part("confirm")->Get<UIBtnBase>()->interactable);
    game.program.runtime.Run(1.5);
    EXPECT_TRUE(Part("confirm")->Get<UIBtnBase>()->interactable);
    Click("confirm");
    EXPECT_EQ(done, 1);
    EXPECT_EQ(Windows().currentUI()->winName(), WinName::HunterMainUI);
}

TEST_F(SpareNotices, APaymentShowsItsAmountIfThereIsOne) {
    int paid = 0;
    Ask(WinName::GeneralPaymentWindowUI,
        PriceQuestionArgs{.text = "Pay", .amount = 12345678, .money = 1, .ok = [&] { ++paid; }});
    EXPECT_EQ(Part("Number")->Get<Text>()->text, "12,345,678");
    ExpectWordsFit(*Windows().currentUI()->viewBase()->object);
    Click("cancel");
    Ask(WinName::GeneralPaymentWindowUI,
        PriceQuestionArgs{.text = "Pay", .okWord = "Now", .ok = [&] { ++paid; }});
    EXPECT_FALSE(Part("Amount")->ActiveSelf());
    EXPECT_EQ(Part("confirmText")->Get<Text>()->text, "Now");
    Click("confirm");
    EXPECT_EQ(paid, 1);
}

// ---- Handlers that no button calls ----

TEST_F(SpareNotices, HandlersWithoutAButtonCanBeCalledByName) {
    using enum WinName;
    for (auto [window, handler, leadsTo] : {std::tuple(HunterMainUI, "JumpShop", HunterGiftBagUI),
                                            {HunterMainUI, "CheckNewSeason", HunterRankBattleEndUI},
                                            {HunterChestUI_Info, "OpenChestOpenUI", HunterChestUI_OpenChest},
                                            {GiftBagUI, "ActivityTab", GiftBagUI},
                                            {HunterMainUI, "OnClickOpeningChest", HunterChestUI_OpenChest}}) {
        game.Play("open " + ToText(window));
        Ranks().IsNewSeason = true; // otherwise, "CheckNewSeason" has no list to show
        game.Play("call " + std::string(handler));
        Ranks().IsNewSeason = false;
        EXPECT_EQ(Windows().currentUI()->winName(), leadsTo) << handler;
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
    const int64_t gold = Lookups::GetGoldNum(1000);
    const struct {
        WinName window;
        WinArgs args;
        std::array<int64_t, 4> brings;
    } videos[] = {
        {WinName::PlayAdsRewardWindowUI, VideoReward{PurchaseType::Gold}, {gold, 0, 0, 0}},
        {WinName::PlayAdsRewardWindowUI, VideoReward{PurchaseType::PVPGold, true}, {0, 300, 0, 0}},
        {WinName::PlayAdsRewardWindowUI, VideoReward{PurchaseType::Diamond}, {0, 0, 10, 0}},
        {WinName::PlayAdsRewardWindowUI, VideoReward{PurchaseType::Diamond, true, 10, 3}, {0, 0, 10, 0}},
        {WinName::WatchADS, {}, {2 * gold, 0, 40, 10}}};
    std::vector<int> reached;
    EventCenter::GetEvent(ConstKey::Event_PVP_MilepostRef)->Register([&](int milepost) {
        reached.push_back(milepost);
    });
    for (const auto& [window, args, brings] : videos) {
        std::array<int64_t, 4> expected = purse();
        for (size_t i = 0; i < expected.size(); ++i) expected[i] += brings[i];
        Ask(window, args);
        Click("confirm");
        EXPECT_EQ(purse(), expected) << ToText(window);
        EXPECT_EQ(Windows().currentUI()->winName(), WinName::HunterMainUI);
    }
    EXPECT_EQ(reached, std::vector{3});
}

// ---- Panels and widgets without a window ----

// Returns how visible a panel and its content are, from 0 to 1.
float Seen(const SceneObject& panel) {
    float seen = panel.transform->LocalScale().x;
    for (const auto& group : panel.AllBelow<CanvasGroup>()) seen *= group->alpha;
    for (const auto& mask : panel.AllBelow<RectMask>()) seen *= RectOf(mask->object)->Width() / 480;
    return seen * Below(panel, "Face")->Get<Image>()->color.a;
}

TEST_F(SpareNotices, PanelsFadeInAndOutCompletely) {
    game.Play("open PanelAnimations\nwait 0.05");
    const auto panels = Find("Panels")->AllBelow<UIAnimationBase>();
    ASSERT_EQ(panels.size(), 12u);
    game.program.runtime.Run(1.5);
    for (const auto& panel : panels) EXPECT_NEAR(Seen(*panel->object), 1, 0.001) << panel->object->name;
    for (const auto& panel : panels) panel->PlayCloseAnimation();
    game.program.runtime.Run(1);
    for (const auto& panel : panels) // `MaskPanel` stays visible: its animation only fades a hidden mask
        EXPECT_NEAR(Seen(*panel->object), panel->object->name == "MaskPanel" ? 1 : 0, 0.001)
            << panel->object->name;

    panels[0]->ActiveOpen = false;
    EXPECT_FALSE(panels[0]->PlayOpenAnimation());
    EXPECT_EQ(Seen(*panels[0]->object), 0);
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
    std::string told;
    auto steps = RunTimeSequence::GetRunTime();
    for (const char* name : {"first ", "last "})
        steps->Add(std::make_shared<RunTimeAction>([&told, name] { told += name; }));
    EnterAnimator(window, steps);
    EXPECT_EQ(Seen(*panels[0]->object), 0) << "it opens again";
    game.program.runtime.Run(window.openAnimationTime - 0.1f);
    EXPECT_EQ(told, "");
    game.program.runtime.Run(0.2);
    EXPECT_EQ(told, "first ");
    StartOnRoot(EnterAnimatorCoroutine(steps, 0.5f));
    game.program.runtime.Run(0.4);
    EXPECT_EQ(told, "first ");
    game.program.runtime.Run(0.2);
    EXPECT_EQ(told, "first last ");
}

TEST_F(SpareNotices, RestoringPurchasesReportsThatAllAreDelivered) {
    for (auto restore : {+[] { StorePurchases::Restore(); }, +[] { StorePurchases::RestoreFailed("6"); },
                         +[] { StorePurchases::RestoreSuccess("pack|1"); }}) {
        game.Play("open HunterMainUI");
        restore();
        game.program.runtime.Run(1);
        EXPECT_EQ(Windows().currentUI()->winName(), WinName::GeneralTipWindowUI);
        EXPECT_EQ(Part("contentValue")->Get<Text>()->text, Words("New020"));
    }
}

TEST_F(SpareNotices, TappingToContinueDoesNothingElse) {
    game.Play("open MessageTwoPopUI");
    int count = 0;
    Ref<ClickContinueTools> overlay = ClickContinueTools::Instance();
    for (const char* answer : {"key back", "tap Anywhere"}) {
        overlay->Open([&] { ++count; });
        game.Play(answer + std::string("\nwait 1"));
        EXPECT_FALSE(overlay->object->ActiveSelf());
        EXPECT_EQ(Windows().currentUI()->winName(), WinName::MessageTwoPopUI) << answer;
    }
    EXPECT_EQ(count, 2);
    game.Play("key back\nwait 1"); // now the window handles the back key again
    EXPECT_EQ(Windows().currentUI()->winName(), WinName::HunterMainUI);
}

TEST_F(SpareNotices, AnEffectIsReusedUnlessItsWindowWasDestroyed) {
    game.Play("open HunterMainUI");
    auto play = [&](const char* name) {
        Ref<SceneObject> place = Create(name);
        UIEffectSpawner::Spawn(UIEffectName::Weapon_LVUP_TX, place, Vector3(0));
        game.program.runtime.Run(1);
        return place->Child(0);
    };
    const Ref<SceneObject> first = play("first");
    EXPECT_EQ(play("second"), first);
    DestroyNow(Find("second"));
    EXPECT_TRUE(play("third"));
    EXPECT_FALSE(first);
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
    const float canvas = UICommpont::Instance()->m_UICanvas->Size().x;
    auto strip = Create("Strip"), items = Create("Items", strip), first = Create("First", items);
    for (const auto& node : {strip, items, first})
        node->Add<RectTransform>()->SetSize({canvas - 300.5f, 100});
    strip->SetActive(false);
    auto group = strip->Add<ScrollMoveGroup>();
    group->MovedContent = strip->Get<RectTransform>();
    group->ItemContainer = items->Get<RectTransform>();
    group->HorizontalLayout = items->Add<HorizontalGroup>();
    strip->SetActive(true);
    game.program.runtime.Step();
    EXPECT_EQ(group->HorizontalLayout->padding.z, 300);
    const float width = first->Get<RectTransform>()->Width();
    group->SetTo(2);
    EXPECT_EQ(group->MovedContent->AnchoredPosition().x, -2 * width);
    group->MoveTo(1);
    game.program.runtime.Run(0.3);
    EXPECT_EQ(group->MovedContent->AnchoredPosition().x, -width);
}

TEST_F(SpareNotices, ARifleIsBoughtOnlyForItsPrice) {
    game.Play("open HunterBuyButtons");
    const Ref<HunterBuyButtons> buttons = Find("Panel")->Get<HunterBuyButtons>();
    HunterWeaponSystem& rifles = Rifles();
    const int rifle = rifles.currShowWeapon->WeaponId, price = Util::ToInt(buttons->Price->text);
    HunterPlayer& player = *HunterPlayer::hunterPlayer;
    player.UpdateHunterCurrency(price - 1 - static_cast<int>(player.HunterGold.ownCount));
    buttons->BtnBuyCurrency->Click();
    EXPECT_FALSE(rifles.IsHaveWeapon(rifle));
    player.UpdateHunterCurrency(1);
    for (int taps = 0; taps < 2; ++taps) buttons->BtnBuyCurrency->Click();
    EXPECT_TRUE(rifles.IsHaveWeapon(rifle));
    EXPECT_EQ(player.HunterGold.ownCount, 0);
    EXPECT_TRUE(buttons->EquipObj->ActiveSelf());
    buttons->EquipButton->Click();
    EXPECT_EQ(rifles.currentWeapon->WeaponId, rifle);
    EXPECT_TRUE(buttons->EquippedObj->ActiveSelf());

    // Developers can get a rifle without buying it.
    for (const auto& other : Table<HunterWeaponData>().tableList()) {
        buttons->RefreshBuyButton(other->ID);
        if (rifles.IsHaveWeapon(other->ID)) continue;
        buttons->GetWeaponTest();
        EXPECT_TRUE(Table<HunterPlayerWeaponData>().Where(
            [&](const auto& owned) { return owned.WeaponID == other->ID && owned.Level == 1; }));
        break;
    }

    HunterWeaponPro_Buying& row = *Find("Row1")->Get<HunterWeaponPro_Buying>();
    RectTransform& bar = *row.CurrentSliderImage->object->Get<RectTransform>();
    row.minPercent = 0.1f;
    for (auto [value, most, width] :
         {std::tuple(0.0f, 50.0f, 36.0f), {25, 50, 198}, {50, 50, 360}, {0, 0, 36}}) {
        row.SetValue(value, most);
        EXPECT_NEAR(bar.Width(), width, 0.01);
    }
    row.RevertShow = true;
    row.SetValue(50, 50);
    EXPECT_NEAR(bar.Width(), 36, 0.01);
}

} // namespace
