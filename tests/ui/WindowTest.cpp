// Tests that windows open, stack and close as expected, and that the game stays usable if one of them fails.

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/services/Settings.h"
#include "engine/ui/RectTransform.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/notices/GeneralTipWindowUI.h"
#include "game/ui/notices/Question.h"
#include "game/ui/widgets/InfiniteListScrollRect.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/PopWinCtrl.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"
#include "tests/assets/Packed.h"

using namespace game;

namespace {

std::vector<std::string> calls;

class TestWindow : public UIViewBase {
  public:
    static inline WinName failing = WinName::None;
    void Note(const std::string& what) { calls.push_back(ToText(winName) + " " + what); }

    void OnChildStart() override { Note("child start"); }
    void OnOpenStart() override { Note("open start"); }
    void OnShowStart() override { Note("show start"); }
    void OnRefocus() override { Note("refocus"); }
    void WillSwitchTo(WinName win) override { Note("will switch to " + ToText(win)); }
    void WillSwitchToFrom(WinName win) override { Note("will switch to it from " + ToText(win)); }
    void AfterSwitchTo(WinName win) override { Note("after switch to " + ToText(win)); }
    void AfterSwitchToFrom(WinName win) override { Note("after switch to it from " + ToText(win)); }
    void OnOpenComplete() override { Note("open complete"); }
    void OnCloseStart() override { Note("close start"); }
    void OnCloseComplete() override { Note("close complete"); }
    void OnPhysicalBack() override { CloseSelf(); }
    void Refresh(const WinArgs& args) override {
        Note("refresh" + (args.empty() ? "" : " " + args.Text(0)));
        if (failing == winName) throw std::runtime_error("no data for this window");
    }
    REFLECT(TestWindow, UIViewBase)
};
REGISTER_COMPONENT(TestWindow)

// A window that does nothing itself when it opens or closes, but tells its parts.
class PlainWindow : public UIViewBase {
  public:
    void OnPhysicalBack() override { CloseSelf(); }
    REFLECT(PlainWindow, UIViewBase)
};
REGISTER_COMPONENT(PlainWindow)

class TestPart : public UIViewPartBase {
  public:
    void OnChildStart() override { calls.push_back("child start"); }
    void OnOpenStart() override { calls.push_back("open start"); }
    void OnShowStart() override { calls.push_back("show start"); }
    void OnOpenComplete() override { calls.push_back("open complete"); }
    void OnCloseStart() override { calls.push_back("close start"); }
    void OnCloseComplete() override { calls.push_back("close complete"); }
    void Refresh(const WinArgs& args) override { calls.push_back("refresh " + args.Text(0)); }
    REFLECT(TestPart, UIViewPartBase)
};
REGISTER_COMPONENT(TestPart)

// A window with a part in a hidden node, and with a banner that slides in and out.
constexpr const char* kWithParts = R"({"rect": {}, "components": [{"type": "PlainWindow"}], "children": [
    {"name": "Shelf", "active": false, "components": [{"type": "TestPart"}]},
    {"name": "Banner", "rect": {}, "components": [{"type": "TweenComponent", "property": "x", "from": [0],
        "to": [100], "seconds": 0.2, "closeAutoPlay": true, "closeReverse": true}]}]})";
constexpr const char* kWindow = R"({"rect": {}, "components": [{"type": "TestWindow"}]})";
constexpr const char* kNoView = R"({"rect": {}})";

// Builds the layout of a notice: two buttons, labels and a picture.
std::string Notice(const std::string& view, const std::string& ok, const std::string& cancel,
                   const std::vector<std::string>& labels) {
    auto node = [](const std::string& name, const std::string& type, const std::string& does = "") {
        const std::string onClick = does.empty() ? "" : R"(, "onClick": ")" + does + '"';
        return R"({"name": ")" + name + R"(", "components": [{"type": ")" + type + '"' + onClick + "}]}";
    };
    std::string nodes = node(ok, "UIBtnBase", "Confirm") + "," +
                        node(cancel, "UIBtnBase", cancel == "cancel" ? "Cancel" : "OnPhysicalBack") + "," +
                        node("vipImage", "Image");
    for (const std::string& label : labels) nodes += "," + node(label, "Text");
    return R"({"rect": {}, "components": [{"type": ")" + view + R"("}], "children": [)" + nodes + "]}";
}

const WinName kNew = NewWindow("TradePopUI", 9000);

std::string Settings() {
    std::string entries;
    for (const auto& [name, value] : DescribeEnum(WinName{}).Members()) {
        bool popup = name.find("Pop") != std::string::npos || name == "HuntUI_GameTipsPanel";
        entries += entries.empty() ? "" : ",";
        entries += "{\"winName\": \"" + name + "\", \"panelType\": \"" + (popup ? "Popup" : "BG") + "\"}";
    }
    return "{\"type\": \"UIConfigData\", \"configData\": [" + entries + "]}";
}

struct WindowTest : testing::Test {
    Packed packed{
        {{"Assets/HotRes/UI/UIConfigData.json", Settings()},
         {"Assets/HotRes/UI/HunterMainUI.json", kWindow},
         {"Assets/HotRes/UI/HunterRankUI.json", kWindow},
         {"Assets/HotRes/UI/HunterTaskUI.json", kWindow},
         {"Assets/HotRes/UI/HunterShop.json", kNoView},
         {"Assets/HotRes/UI/HunterGiftBagUI.json", kWithParts},
         {"Assets/HotRes/UI/HudUI.json", kWindow},
         {"Assets/HotRes/UI/HudUI_Hunt.json", kWindow},
         {"Assets/HotRes/UI/HudUI_Hunt_GameStartPanel.json", kWindow},
         {"Assets/HotRes/UI/HuntUI_GameTipsPanel.json", kWindow},
         {"Assets/HotRes/UI/UniversalPopWin.json",
          Notice("UniversalPopWin", "confirm", "cancel", {"title", "describe", "cancelText", "confirmText"})},
         {"Assets/HotRes/UI/GeneralTipWindowUI.json",
          Notice("GeneralTipWindowUI", "OKButton", "CencelButton", {"title", "contentValue", "vipDesc"})},
         {"Assets/HotRes/UI/TradePopUI.json", kWindow},
         {"Assets/HotRes/UI/ChangeNamePopUI.json", kWindow},
         {"Assets/HotRes/UI/ChangeHeadImagePopUI.json", kWindow}}};
    Runtime& runtime = packed.runtime;
    Ref<UICommpont> root;
    UIController& windows = UIController::Instance();
    AsyncLoadProcess step;
    int hearing;

    ~WindowTest() override { EventCenter::GetEvent(ConstKey::Envnt_UI_Open)->Unregister(hearing); }
    WindowTest() {
        calls.clear();
        TestWindow::failing = WinName::None;
        auto canvas = Create("Canvas", Create("UIRoot"));
        auto node = [&](const char* name) {
            auto made = Create(name, canvas);
            made->Add<RectTransform>();
            return made;
        };
        root = canvas->Add<UICommpont>();
        root->m_WinParent = node("Windows");
        root->m_topParent = node("Popups");
        root->m_Mask = node("Mask")->Add<Image>();
        root->m_Mask->object->SetActive(false);
        root->HunterNetworkOfflineUI = node("Offline");
        root->HunterNetworkOfflineCountDown = node("Countdown");
        root->HunterNetworkOfflineUICountDwonText = node("Number")->Add<Text>();
        root->BackAgain = node("Back");
        root->_mUiLoading = node("Loading")->Add<UILoading>();
        root->_mUiLoading->loadingAnim = node("Sign");
        root->_mUiLoading->object->SetActive(false);
        hearing = EventCenter::GetEvent(ConstKey::Envnt_UI_Open)
                      ->Register([](WinName name, const std::string& moment) {
                          calls.push_back(ToText(name) + " event " + moment);
                      });
        windows.Init(step);
        packed.Frames([&] { return step.IsDone(); });
    }
    std::string Taken() {
        std::string all;
        for (const std::string& call : calls) all += call + "\n";
        calls.clear();
        return all;
    }
    bool Shown(WinName name) {
        return windows.Get(name)->isActive() && windows.Get(name)->viewBase()->object->ActiveInScene();
    }
    bool MaskUp() { return root->m_Mask->object->ActiveSelf(); }
};

TEST_F(WindowTest, OpeningCallsEveryHookInOrderEvenWhileTheGameIsPaused) {
    EXPECT_TRUE(step.IsDone()); // missing templates count as loaded
    Time::scale = 0;
    auto open = [this](int argument) {
        windows.OpenWin(WinName::HunterMainUI, OpenFlag::Ignore, {argument})
            ->OnStartCallBack([](UIModel&) { calls.push_back("start callback"); })
            .OnCompleteCallBack([](UIModel&) { calls.push_back("complete callback"); });
        EXPECT_FALSE(Shown(WinName::HunterMainUI));
        EXPECT_TRUE(MaskUp());
        runtime.Step();
        EXPECT_TRUE(MaskUp());
        runtime.Run(0.3);
        EXPECT_TRUE(MaskUp()); // the window's animation takes 0.4 seconds
        runtime.Run(0.7);
        EXPECT_FALSE(MaskUp());
    };
    open(7);
    EXPECT_EQ(Taken(),
              "HunterMainUI child start\nHunterMainUI open start\nHunterMainUI refresh 7\nstart callback\n"
              "HunterMainUI show start\nHunterMainUI event Start\nHunterMainUI open complete\n"
              "HunterMainUI event Complete\ncomplete callback\nHunterMainUI after switch to it from None\n");

    windows.CloseWin(WinName::HunterMainUI);
    runtime.Run(1);
    EXPECT_EQ(Taken(), "HunterMainUI close start\nHunterMainUI close complete\n");
    open(8); // the view exists now
    EXPECT_EQ(Taken(),
              "HunterMainUI will switch to it from None\nHunterMainUI open start\nHunterMainUI refresh 8\n"
              "start callback\nHunterMainUI show start\nHunterMainUI event Start\n"
              "HunterMainUI open complete\nHunterMainUI event Complete\ncomplete callback\n"
              "HunterMainUI after switch to it from None\n");
}

TEST_F(WindowTest, PartsGetTheEventsOfTheirWindow) {
    windows.OpenWin(WinName::HunterGiftBagUI, OpenFlag::Ignore, {7});
    runtime.Run(1);
    std::erase_if(calls, [](const std::string& call) { return call.find("event") != std::string::npos; });
    EXPECT_EQ(Taken(), "child start\nopen start\nrefresh 7\nshow start\nopen complete\n");
    Ref<SceneObject> banner = windows.Get(WinName::HunterGiftBagUI)->viewBase()->object->Child("Banner");
    EXPECT_EQ(banner->transform->LocalPosition().x, 100);
    windows.CloseWin(WinName::HunterGiftBagUI);
    runtime.Run(0.3);
    EXPECT_EQ(banner->transform->LocalPosition().x, 0);
    runtime.Run(0.3);
    EXPECT_EQ(Taken(), "close start\nclose complete\n");
}

// From the main screen through the search for a rival into the hunt, and a question there.
TEST_F(WindowTest, OpensTheWindowsBeforeAHunt) {
    Time::scale = 0;
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    Taken();
    windows.OpenWin(WinName::HudUI_Hunt_GameStartPanel);
    runtime.Run(2);
    EXPECT_EQ(Taken(), "HunterMainUI will switch to HudUI_Hunt_GameStartPanel\nHunterMainUI close start\n"
                       "HunterMainUI close complete\nHunterMainUI after switch to HudUI_Hunt_GameStartPanel\n"
                       "HudUI_Hunt_GameStartPanel child start\nHudUI_Hunt_GameStartPanel open start\n"
                       "HudUI_Hunt_GameStartPanel refresh\nHudUI_Hunt_GameStartPanel show start\n"
                       "HudUI_Hunt_GameStartPanel event Start\nHudUI_Hunt_GameStartPanel open complete\n"
                       "HudUI_Hunt_GameStartPanel event Complete\n"
                       "HudUI_Hunt_GameStartPanel after switch to it from HunterMainUI\n");

    windows.CloseWin(WinName::HudUI_Hunt_GameStartPanel);
    windows.PopupWin(WinName::HuntUI_GameTipsPanel);
    runtime.Run(1);
    EXPECT_FALSE(Shown(WinName::HunterMainUI)); // closed, not just covered
    Taken();
    windows.Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
    windows.CloseWin(WinName::HuntUI_GameTipsPanel);
    windows.OpenWin(WinName::HudUI);
    runtime.Run(1);
    EXPECT_EQ(Taken(),
              "HuntUI_GameTipsPanel close start\nHudUI child start\nHudUI open start\nHudUI refresh\n"
              "HudUI show start\nHudUI event Start\nHuntUI_GameTipsPanel close complete\n"
              "HudUI open complete\nHudUI event Complete\nHudUI after switch to it from None\n");
    EXPECT_EQ(windows.Get(WinName::HudUI)->viewBase()->object->name, "HudUI_Hunt");

    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    Taken();
    windows.CloseWin(WinName::ChangeNamePopUI);
    EXPECT_EQ(Taken(),
              "HudUI refocus\nHudUI event Start\nHudUI event Complete\nChangeNamePopUI close start\n");
    runtime.Run(1);
    EXPECT_EQ(windows.currentUI()->winName(), WinName::HudUI);
    EXPECT_FALSE(MaskUp());
}

TEST_F(WindowTest, OnlyTheLastOfSeveralRequestsIsOpened) {
    int called = 0;
    auto count = [&](UIModel&) { ++called; };
    windows.OpenWin(WinName::HunterRankUI)->OnStartCallBack(count);
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Step();
    for (WinName name : {WinName::HunterRankUI, WinName::HudUI, WinName::HunterTaskUI})
        windows.OpenWin(name)->OnStartCallBack(name == WinName::HunterTaskUI ? UIPlayCallBack::Call()
                                                                             : count);
    runtime.Run(3);
    EXPECT_EQ(called, 0);
    EXPECT_FALSE(Shown(WinName::HunterMainUI));
    EXPECT_FALSE(Shown(WinName::HunterRankUI));
    EXPECT_TRUE(Shown(WinName::HunterTaskUI));
    EXPECT_EQ(windows.WinCount(), 5); // all requested windows are on the stack
    EXPECT_FALSE(MaskUp());
    windows.Back();
    windows.Back(); // a second tap in the same frame
    runtime.Run(2);
    EXPECT_TRUE(Shown(WinName::HudUI));
}

TEST_F(WindowTest, APopupKeepsTheWindowBelowAndReturnsTheFocus) {
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    EXPECT_TRUE(Shown(WinName::HunterMainUI));
    Taken();
    windows.CloseWin(WinName::ChangeNamePopUI);
    EXPECT_EQ(windows.currentUI()->winName(), WinName::HunterMainUI);
    runtime.Run(1);
    EXPECT_FALSE(Shown(WinName::ChangeNamePopUI));

    // Requested again while it is closing, it comes back and stays.
    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    windows.CloseWin(WinName::ChangeNamePopUI);
    runtime.Run(0.1);
    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(2);
    EXPECT_TRUE(Shown(WinName::ChangeNamePopUI));
    EXPECT_FALSE(MaskUp());

    // A window below a popup can be opened again. It comes without its animation, and is on the stack twice.
    Taken();
    windows.OpenWin(WinName::HunterMainUI, OpenFlag::Ignore, {1});
    runtime.Run(1);
    EXPECT_EQ(Taken(), "HunterMainUI will switch to it from None\nHunterMainUI refresh 1\n"
                       "HunterMainUI after switch to it from None\n");
    windows.CloseWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    windows.CloseWin(WinName::HunterMainUI);
    runtime.Run(1);
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    EXPECT_TRUE(Shown(WinName::HunterMainUI));
}

TEST_F(WindowTest, AWindowMayBeNamedOutsideTheList) {
    windows.PopupWin(kNew);
    runtime.Run(1);
    EXPECT_TRUE(Shown(kNew));
    EXPECT_EQ(ToText(kNew), "TradePopUI");
    EXPECT_THROW(NewWindow("TradesPopUI", 9000), std::logic_error) << "the number is taken";
}

TEST_F(WindowTest, AWindowThatIsClosedBeforeItOpensDoesntAppear) {
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    windows.OpenWin(WinName::HunterRankUI);
    windows.CloseWin(WinName::HunterRankUI);
    runtime.Run(2);
    EXPECT_TRUE(Shown(WinName::HunterMainUI));
    EXPECT_EQ(windows.currentUI()->winName(), WinName::HunterMainUI);

    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    windows.CloseWin(WinName::ChangeNamePopUI);
    windows.PopupWin(WinName::ChangeNamePopUI); // the popup is still closing
    windows.CloseWin(WinName::ChangeNamePopUI);
    runtime.Run(2);
    EXPECT_FALSE(Shown(WinName::ChangeNamePopUI));
    EXPECT_EQ(windows.currentUI()->winName(), WinName::HunterMainUI);
    EXPECT_FALSE(MaskUp());
}

TEST_F(WindowTest, TheMaskStaysUntilAllCallersHaveReleasedIt) {
    windows.CloseWin(WinName::None);
    EXPECT_FALSE(MaskUp());
    windows.FreezeUI("loading");
    windows.FreezeUI(std::string("loading")); // the same key
    windows.FreezeUI(WinName::HudUI);
    windows.UnFreezeUI("loading");
    EXPECT_TRUE(MaskUp());
    windows.UnFreezeUI(WinName::HudUI);
    EXPECT_FALSE(MaskUp());

    Ref<SceneObject> first = Create("first"), second = Create("second");
    for (auto& owner : {first, second}) windows.FreezeUI(owner);
    DestroyNow(first);
    runtime.Run(0.1);
    EXPECT_TRUE(MaskUp());
    DestroyNow(second);
    runtime.Run(0.1);
    EXPECT_FALSE(MaskUp());
    EXPECT_FALSE(windows.IsFreezeUI());
}

TEST_F(WindowTest, ANoticeOnlyCallsTheChosenAnswer) {
    std::string heard;
    Action yes = [&] { heard += "yes"; }, no = [&] { heard += "no"; };
    auto answer = [&](WinName window, const char* button, const WinArgs& args) {
        windows.PopupWin(window, OpenFlag::Ignore, args);
        runtime.Run(1);
        Ref<UIViewBase> view = windows.Get(window)->viewBase();
        if (!button)
            view->OnPhysicalBack();
        else if (auto node = view->object->Child(button); node->ActiveSelf())
            node->Get<UIBtnBase>()->Click();
        else
            return std::string("not offered");
        runtime.Run(1);
        EXPECT_FALSE(Shown(window));
        return std::exchange(heard, "");
    };
    const QuestionArgs question{.title = "Leave?", .text = "The hunt is lost.", .cancel = no, .confirm = yes};
    const game::Notice notice{.text = "Restored.", .ok = yes, .cancel = no};
    EXPECT_EQ(answer(WinName::UniversalPopWin, "confirm", question), "yes");
    EXPECT_EQ(answer(WinName::UniversalPopWin, "cancel", question), "no");
    EXPECT_EQ(answer(WinName::UniversalPopWin, "confirm", QuestionArgs{"Lost", "The hunt is over."}),
              "not offered");
    EXPECT_EQ(answer(WinName::GeneralTipWindowUI, "OKButton", notice), "yes");
    EXPECT_EQ(answer(WinName::GeneralTipWindowUI, nullptr, notice), "no");
    EXPECT_EQ(answer(WinName::GeneralTipWindowUI, "OKButton", game::Notice{"Welcome", "modeType1", true}),
              "");

    LogCapture log;
    EXPECT_EQ(answer(WinName::GeneralTipWindowUI, "OKButton", {"Restored."}), "");
    EXPECT_TRUE(log.Has("Notice as argument 0, which is text")) << log.Text();
}

TEST_F(WindowTest, AFailingWindowLeavesAUsableScreen) {
    LogCapture log;
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    windows.OpenWin(WinName::HunterTaskUI);
    runtime.Run(2);
    Taken();
    // The first has no template, the second has one without a view.
    for (WinName broken : {WinName::HunterSetting, WinName::HunterShop}) {
        windows.OpenWin(broken);
        windows.PopupWin(broken);
        runtime.Run(1);
        EXPECT_TRUE(log.Has("Cant Load UI Prefab " + ToText(broken)));
        EXPECT_EQ(windows.currentUI()->winName(), WinName::HunterTaskUI);
        EXPECT_EQ(Taken(), "");
        EXPECT_FALSE(windows.IsFreezeUI());
    }
    // A window closes for another one that can't open. The main screen must come back.
    windows.CloseWin(WinName::HunterTaskUI);
    windows.OpenWin(WinName::HunterShop);
    runtime.Run(1);
    EXPECT_TRUE(Shown(WinName::HunterMainUI));
    EXPECT_EQ(windows.WinCount(), 1);
    // The game closes the main screen before it notices that the next window's view is missing.
    windows.OpenWin(WinName::HudUI);
    windows.Get(WinName::HudUI)->ChangeView("Missing");
    runtime.Run(3);
    EXPECT_TRUE(Shown(WinName::HunterMainUI));
    EXPECT_EQ(windows.WinCount(), 1);
    EXPECT_FALSE(windows.IsFreezeUI());

    TestWindow::failing = WinName::HunterRankUI;
    windows.OpenWin(WinName::HunterRankUI);
    runtime.Run(2);
    EXPECT_TRUE(log.Has("no data for this window"));
    EXPECT_TRUE(Shown(WinName::HunterRankUI));
    EXPECT_FALSE(windows.IsFreezeUI());
    windows.Back();
    runtime.Run(2);
    EXPECT_TRUE(Shown(WinName::HunterMainUI));
}

TEST_F(WindowTest, QueuedPopupsWaitForTheOneInFront) {
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    PopWinCtrl& queue = PopWinCtrl::Instance();
    queue.PushPopWin(WinName::HunterMainUI, WinName::ChangeNamePopUI);
    queue.PushPopWin(WinName::HunterMainUI, WinName::HunterBindTipsUI); // has no template
    queue.PushPopWin(WinName::HunterMainUI, WinName::ChangeHeadImagePopUI);
    queue.PushPopWin(WinName::HunterMainUI, WinName::ChangeHeadImagePopUI); // queued already
    runtime.Run(1);
    EXPECT_TRUE(Shown(WinName::ChangeNamePopUI));
    EXPECT_FALSE(Shown(WinName::ChangeHeadImagePopUI));
    windows.CloseWin(WinName::ChangeNamePopUI);
    runtime.Run(1.5);
    EXPECT_TRUE(Shown(WinName::ChangeHeadImagePopUI));
    EXPECT_TRUE(queue.IsWinClear(WinName::HunterMainUI));

    // A popup that can't be reopened doesn't block the others.
    windows.CloseWin(WinName::ChangeHeadImagePopUI);
    windows.PopupWin(WinName::ChangeHeadImagePopUI);
    windows.Get(WinName::ChangeHeadImagePopUI)->Destroy();
    windows.Get(WinName::ChangeHeadImagePopUI)->ChangeView("Missing");
    queue.PushPopWin(WinName::HunterMainUI, WinName::ChangeNamePopUI);
    runtime.Run(2);
    EXPECT_TRUE(Shown(WinName::ChangeNamePopUI));
}

TEST_F(WindowTest, TheLoadingScreenClosesWithItsLastCaller) {
    int called = 0;
    auto count = [&] { ++called; };
    auto shown = [this] { return root->_mUiLoading->object->ActiveSelf(); };
    windows.CloseLoading(1, count); // isn't open, so the callback comes at once
    EXPECT_EQ(called, 1);
    windows.OpenLoading(true);
    windows.OpenLoadingWithoutAnim(false);
    windows.CloseLoading(0, count);
    runtime.Run(1);
    EXPECT_TRUE(shown());
    EXPECT_EQ(called, 1);
    windows.CloseLoading(1, count);
    runtime.Run(0.9);
    EXPECT_EQ(called, 1);
    runtime.Run(0.2);
    EXPECT_EQ(called, 2);
    EXPECT_TRUE(shown()); // still fading
    runtime.Run(0.3);
    EXPECT_FALSE(shown());
}

TEST_F(WindowTest, ALostNetworkIsReportedWithinFiveSecondsWithACountdown) {
    auto banner = root->HunterNetworkOfflineUI, over = root->HunterNetworkOfflineCountDown;
    banner->SetActive(false);
    over->SetActive(false);
    Settings::Set("network", "none");
    runtime.Run(5.1);
    EXPECT_TRUE(banner->ActiveSelf());
    runtime.Run(18.6);
    EXPECT_EQ(root->HunterNetworkOfflineUICountDwonText->text, "42");
    runtime.Run(43);
    EXPECT_TRUE(over->ActiveSelf());
    runtime.Run(10);
    Settings::Set("network", "local");
    runtime.Step();
    EXPECT_FALSE(banner->ActiveSelf());
}

TEST_F(WindowTest, AReturningPlayerSeesTheWelcomeWithoutANetworkError) {
    auto sign = root->HunterNetworkOfflineUI, lost = root->HunterNetworkOfflineCountDown;
    sign->SetActive(false);
    double now = 1e9;
    Time::SetUnixClock([&] { return now; });
    auto leaveFor = [&](double seconds) {
        root->OnApplicationFocus(false);
        now += seconds;
        root->OnApplicationFocus(true);
    };
    leaveFor(10);
    EXPECT_FALSE(sign->ActiveSelf());
    leaveFor(11);
    EXPECT_TRUE(sign->ActiveSelf());
    EXPECT_TRUE(root->BackAgain->ActiveSelf());
    EXPECT_FALSE(lost->ActiveSelf());
    runtime.Run(4.5);
    EXPECT_FALSE(sign->ActiveSelf());
    Time::SetUnixClock({});
}

class Row : public InfiniteListElement {
  public:
    REFLECT(Row, InfiniteListElement)
};

TEST_F(WindowTest, ALongListKeepsOnlyTheRowsInView) {
    auto list = Create("List", root->object);
    list->Add<RectTransform>()->SetSize({300, 100});
    auto content = Create("Content", list);
    auto place = content->Add<RectTransform>();
    place->SetAnchors({0, 1}, {1, 1});
    place->SetPivot({0, 1});
    auto row = World::Current().CreateOriginal("Row");
    row->Add<RectTransform>();
    row->Add<Row>();
    auto scroll = list->Add<InfiniteListScrollRect>();
    scroll->content = place;
    scroll->ElementTemplate = row;
    std::vector<ListItem> items(10000);
    for (ListItem& item : items) item = std::make_shared<InfiniteListData>();
    scroll->AddDatas(items);

    auto shown = [&] {
        std::vector<float> places;
        for (auto each : content->AllBelow<Row>())
            places.push_back(-each->UITransform().AnchoredPosition().y);
        std::sort(places.begin(), places.end());
        return places;
    };
    EXPECT_EQ(place->Height(), 250000);
    EXPECT_EQ(shown(), (std::vector<float>{5, 30, 55, 80}));
    place->SetAnchoredPosition({0, 50});
    scroll->RefreshScrollView();
    EXPECT_EQ(shown(), (std::vector<float>{55, 80, 105, 130}));
    EXPECT_LE(content->ChildCount(), 6);
}

} // namespace
