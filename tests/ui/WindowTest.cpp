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
    static inline WinName failingWindow = WinName::None;
    void RecordCall(const std::string& call) { calls.push_back(ToText(winName) + " " + call); }

    void OnChildStart() override { RecordCall("child start"); }
    void OnOpenStart() override { RecordCall("open start"); }
    void OnShowStart() override { RecordCall("show start"); }
    void OnRefocus() override { RecordCall("refocus"); }
    void WillSwitchTo(WinName win) override { RecordCall("will switch to " + ToText(win)); }
    void WillSwitchToFrom(WinName win) override { RecordCall("will switch to it from " + ToText(win)); }
    void AfterSwitchTo(WinName win) override { RecordCall("after switch to " + ToText(win)); }
    void AfterSwitchToFrom(WinName win) override { RecordCall("after switch to it from " + ToText(win)); }
    void OnOpenComplete() override { RecordCall("open complete"); }
    void OnCloseStart() override { RecordCall("close start"); }
    void OnCloseComplete() override { RecordCall("close complete"); }
    void OnPhysicalBack() override { CloseSelf(); }
    void Refresh(const WinArgs& args) override {
        RecordCall("refresh" + (args.empty() ? "" : " " + args.Text(0)));
        if (failingWindow == winName) throw std::runtime_error("no data for this window");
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
constexpr const char* kWindowWithParts =
    R"({"rect": {}, "components": [{"type": "PlainWindow"}], "children": [
    {"name": "Shelf", "active": false, "components": [{"type": "TestPart"}]},
    {"name": "Banner", "rect": {}, "components": [{"type": "TweenComponent", "property": "x", "from": [0],
        "to": [100], "seconds": 0.2, "closeAutoPlay": true, "closeReverse": true}]}]})";
constexpr const char* kWindow = R"({"rect": {}, "components": [{"type": "TestWindow"}]})";
constexpr const char* kWindowWithoutView = R"({"rect": {}})";

// Builds the layout of a notice: two buttons, labels and a picture.
std::string NoticeLayout(const std::string& view, const std::string& okButton,
                         const std::string& cancelButton, const std::vector<std::string>& labels) {
    auto nodeJson = [](const std::string& name, const std::string& type, const std::string& handler = "") {
        const std::string onClick = handler.empty() ? "" : R"(, "onClick": ")" + handler + '"';
        return R"({"name": ")" + name + R"(", "components": [{"type": ")" + type + '"' + onClick + "}]}";
    };
    std::string nodesJson =
        nodeJson(okButton, "UIBtnBase", "Confirm") + "," +
        nodeJson(cancelButton, "UIBtnBase", cancelButton == "cancel" ? "Cancel" : "OnPhysicalBack") + "," +
        nodeJson("vipImage", "Image");
    for (const std::string& label : labels) nodesJson += "," + nodeJson(label, "Text");
    return R"({"rect": {}, "components": [{"type": ")" + view + R"("}], "children": [)" + nodesJson + "]}";
}

const WinName kNewWindow = NewWindow("TradePopUI", 9000);

std::string WindowConfig() {
    std::string entries;
    for (const auto& [name, value] : DescribeEnum(WinName{}).Members()) {
        bool isPopup = name.find("Pop") != std::string::npos || name == "HuntUI_GameTipsPanel";
        entries += entries.empty() ? "" : ",";
        entries += "{\"winName\": \"" + name + "\", \"panelType\": \"" + (isPopup ? "Popup" : "BG") + "\"}";
    }
    return "{\"type\": \"UIConfigData\", \"configData\": [" + entries + "]}";
}

struct WindowTest : testing::Test {
    Packed package{{{"Assets/HotRes/UI/UIConfigData.json", WindowConfig()},
                    {"Assets/HotRes/UI/HunterMainUI.json", kWindow},
                    {"Assets/HotRes/UI/HunterRankUI.json", kWindow},
                    {"Assets/HotRes/UI/HunterTaskUI.json", kWindow},
                    {"Assets/HotRes/UI/HunterShop.json", kWindowWithoutView},
                    {"Assets/HotRes/UI/HunterGiftBagUI.json", kWindowWithParts},
                    {"Assets/HotRes/UI/HudUI.json", kWindow},
                    {"Assets/HotRes/UI/HudUI_Hunt.json", kWindow},
                    {"Assets/HotRes/UI/HudUI_Hunt_GameStartPanel.json", kWindow},
                    {"Assets/HotRes/UI/HuntUI_GameTipsPanel.json", kWindow},
                    {"Assets/HotRes/UI/UniversalPopWin.json",
                     NoticeLayout("UniversalPopWin", "confirm", "cancel",
                                  {"title", "describe", "cancelText", "confirmText"})},
                    {"Assets/HotRes/UI/GeneralTipWindowUI.json",
                     NoticeLayout("GeneralTipWindowUI", "OKButton", "CencelButton",
                                  {"title", "contentValue", "vipDesc"})},
                    {"Assets/HotRes/UI/TradePopUI.json", kWindow},
                    {"Assets/HotRes/UI/ChangeNamePopUI.json", kWindow},
                    {"Assets/HotRes/UI/ChangeHeadImagePopUI.json", kWindow}}};
    Runtime& runtime = package.runtime;
    Ref<UICommpont> root;
    UIController& windows = UIController::Instance();
    AsyncLoadProcess loadProgress;
    int listenerId;

    ~WindowTest() override { EventCenter::GetEvent(ConstKey::Envnt_UI_Open)->Unregister(listenerId); }
    WindowTest() {
        calls.clear();
        TestWindow::failingWindow = WinName::None;
        auto canvas = Create("Canvas", Create("UIRoot"));
        auto createNode = [&](const char* name) {
            auto node = Create(name, canvas);
            node->Add<RectTransform>();
            return node;
        };
        root = canvas->Add<UICommpont>();
        root->m_WinParent = createNode("Windows");
        root->m_topParent = createNode("Popups");
        root->m_Mask = createNode("Mask")->Add<Image>();
        root->m_Mask->object->SetActive(false);
        root->HunterNetworkOfflineUI = createNode("Offline");
        root->HunterNetworkOfflineCountDown = createNode("Countdown");
        root->HunterNetworkOfflineUICountDwonText = createNode("Number")->Add<Text>();
        root->BackAgain = createNode("Back");
        root->_mUiLoading = createNode("Loading")->Add<UILoading>();
        root->_mUiLoading->loadingAnim = createNode("Sign");
        root->_mUiLoading->object->SetActive(false);
        listenerId = EventCenter::GetEvent(ConstKey::Envnt_UI_Open)
                         ->Register([](WinName name, const std::string& phase) {
                             calls.push_back(ToText(name) + " event " + phase);
                         });
        windows.Init(loadProgress);
        package.Frames([&] { return loadProgress.IsDone(); });
    }
    std::string TakeCalls() {
        std::string result;
        for (const std::string& call : calls) result += call + "\n";
        calls.clear();
        return result;
    }
    bool IsShown(WinName name) {
        return windows.Get(name)->isActive() && windows.Get(name)->viewBase()->object->ActiveInScene();
    }
    bool IsMaskShown() { return root->m_Mask->object->ActiveSelf(); }
};

TEST_F(WindowTest, OpeningCallsEveryHookInOrderEvenWhileTheGameIsPaused) {
    EXPECT_TRUE(loadProgress.IsDone()); // missing templates count as loaded
    Time::scale = 0;
    auto openWindow = [this](int argument) {
        windows.OpenWin(WinName::HunterMainUI, OpenFlag::Ignore, {argument})
            ->OnStartCallBack([](UIModel&) { calls.push_back("start callback"); })
            .OnCompleteCallBack([](UIModel&) { calls.push_back("complete callback"); });
        EXPECT_FALSE(IsShown(WinName::HunterMainUI));
        EXPECT_TRUE(IsMaskShown());
        runtime.Step();
        EXPECT_TRUE(IsMaskShown());
        runtime.Run(0.3);
        EXPECT_TRUE(IsMaskShown()); // the window's animation takes 0.4 seconds
        runtime.Run(0.7);
        EXPECT_FALSE(IsMaskShown());
    };
    openWindow(7);
    EXPECT_EQ(TakeCalls(),
              "HunterMainUI child start\nHunterMainUI open start\nHunterMainUI refresh 7\nstart callback\n"
              "HunterMainUI show start\nHunterMainUI event Start\nHunterMainUI open complete\n"
              "HunterMainUI event Complete\ncomplete callback\nHunterMainUI after switch to it from None\n");

    windows.CloseWin(WinName::HunterMainUI);
    runtime.Run(1);
    EXPECT_EQ(TakeCalls(), "HunterMainUI close start\nHunterMainUI close complete\n");
    openWindow(8); // the view exists now
    EXPECT_EQ(TakeCalls(),
              "HunterMainUI will switch to it from None\nHunterMainUI open start\nHunterMainUI refresh 8\n"
              "start callback\nHunterMainUI show start\nHunterMainUI event Start\n"
              "HunterMainUI open complete\nHunterMainUI event Complete\ncomplete callback\n"
              "HunterMainUI after switch to it from None\n");
}

TEST_F(WindowTest, PartsGetTheEventsOfTheirWindow) {
    windows.OpenWin(WinName::HunterGiftBagUI, OpenFlag::Ignore, {7});
    runtime.Run(1);
    std::erase_if(calls, [](const std::string& call) { return call.find("event") != std::string::npos; });
    EXPECT_EQ(TakeCalls(), "child start\nopen start\nrefresh 7\nshow start\nopen complete\n");
    Ref<SceneObject> banner = windows.Get(WinName::HunterGiftBagUI)->viewBase()->object->Child("Banner");
    EXPECT_EQ(banner->transform->LocalPosition().x, 100);
    windows.CloseWin(WinName::HunterGiftBagUI);
    runtime.Run(0.3);
    EXPECT_EQ(banner->transform->LocalPosition().x, 0);
    runtime.Run(0.3);
    EXPECT_EQ(TakeCalls(), "close start\nclose complete\n");
}

// From the main screen through the search for a rival into the hunt, and a question there.
TEST_F(WindowTest, OpensTheWindowsBeforeAHunt) {
    Time::scale = 0;
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    TakeCalls();
    windows.OpenWin(WinName::HudUI_Hunt_GameStartPanel);
    runtime.Run(2);
    EXPECT_EQ(TakeCalls(),
              "HunterMainUI will switch to HudUI_Hunt_GameStartPanel\nHunterMainUI close start\n"
              "HunterMainUI close complete\nHunterMainUI after switch to HudUI_Hunt_GameStartPanel\n"
              "HudUI_Hunt_GameStartPanel child start\nHudUI_Hunt_GameStartPanel open start\n"
              "HudUI_Hunt_GameStartPanel refresh\nHudUI_Hunt_GameStartPanel show start\n"
              "HudUI_Hunt_GameStartPanel event Start\nHudUI_Hunt_GameStartPanel open complete\n"
              "HudUI_Hunt_GameStartPanel event Complete\n"
              "HudUI_Hunt_GameStartPanel after switch to it from HunterMainUI\n");

    windows.CloseWin(WinName::HudUI_Hunt_GameStartPanel);
    windows.PopupWin(WinName::HuntUI_GameTipsPanel);
    runtime.Run(1);
    EXPECT_FALSE(IsShown(WinName::HunterMainUI)); // closed, not just covered
    TakeCalls();
    windows.Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
    windows.CloseWin(WinName::HuntUI_GameTipsPanel);
    windows.OpenWin(WinName::HudUI);
    runtime.Run(1);
    EXPECT_EQ(TakeCalls(),
              "HuntUI_GameTipsPanel close start\nHudUI child start\nHudUI open start\nHudUI refresh\n"
              "HudUI show start\nHudUI event Start\nHuntUI_GameTipsPanel close complete\n"
              "HudUI open complete\nHudUI event Complete\nHudUI after switch to it from None\n");
    EXPECT_EQ(windows.Get(WinName::HudUI)->viewBase()->object->name, "HudUI_Hunt");

    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    TakeCalls();
    windows.CloseWin(WinName::ChangeNamePopUI);
    EXPECT_EQ(TakeCalls(),
              "HudUI refocus\nHudUI event Start\nHudUI event Complete\nChangeNamePopUI close start\n");
    runtime.Run(1);
    EXPECT_EQ(windows.currentUI()->winName(), WinName::HudUI);
    EXPECT_FALSE(IsMaskShown());
}

TEST_F(WindowTest, OnlyTheLastOfSeveralRequestsIsOpened) {
    int callCount = 0;
    auto countCall = [&](UIModel&) { ++callCount; };
    windows.OpenWin(WinName::HunterRankUI)->OnStartCallBack(countCall);
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Step();
    for (WinName name : {WinName::HunterRankUI, WinName::HudUI, WinName::HunterTaskUI})
        windows.OpenWin(name)->OnStartCallBack(name == WinName::HunterTaskUI ? UIPlayCallBack::Call()
                                                                             : countCall);
    runtime.Run(3);
    EXPECT_EQ(callCount, 0);
    EXPECT_FALSE(IsShown(WinName::HunterMainUI));
    EXPECT_FALSE(IsShown(WinName::HunterRankUI));
    EXPECT_TRUE(IsShown(WinName::HunterTaskUI));
    EXPECT_EQ(windows.WinCount(), 5); // all requested windows are on the stack
    EXPECT_FALSE(IsMaskShown());
    windows.Back();
    windows.Back(); // a second tap in the same frame
    runtime.Run(2);
    EXPECT_TRUE(IsShown(WinName::HudUI));
}

TEST_F(WindowTest, APopupKeepsTheWindowBelowAndReturnsTheFocus) {
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    EXPECT_TRUE(IsShown(WinName::HunterMainUI));
    TakeCalls();
    windows.CloseWin(WinName::ChangeNamePopUI);
    EXPECT_EQ(windows.currentUI()->winName(), WinName::HunterMainUI);
    runtime.Run(1);
    EXPECT_FALSE(IsShown(WinName::ChangeNamePopUI));

    // Requested again while it is closing, it comes back and stays.
    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    windows.CloseWin(WinName::ChangeNamePopUI);
    runtime.Run(0.1);
    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(2);
    EXPECT_TRUE(IsShown(WinName::ChangeNamePopUI));
    EXPECT_FALSE(IsMaskShown());

    // A window below a popup can be opened again. It comes without its animation, and is on the stack twice.
    TakeCalls();
    windows.OpenWin(WinName::HunterMainUI, OpenFlag::Ignore, {1});
    runtime.Run(1);
    EXPECT_EQ(TakeCalls(), "HunterMainUI will switch to it from None\nHunterMainUI refresh 1\n"
                           "HunterMainUI after switch to it from None\n");
    windows.CloseWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    windows.CloseWin(WinName::HunterMainUI);
    runtime.Run(1);
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    EXPECT_TRUE(IsShown(WinName::HunterMainUI));
}

TEST_F(WindowTest, AWindowMayBeNamedOutsideTheList) {
    windows.PopupWin(kNewWindow);
    runtime.Run(1);
    EXPECT_TRUE(IsShown(kNewWindow));
    EXPECT_EQ(ToText(kNewWindow), "TradePopUI");
    EXPECT_THROW(NewWindow("TradesPopUI", 9000), std::logic_error) << "the number is taken";
}

TEST_F(WindowTest, AWindowThatIsClosedBeforeItOpensDoesntAppear) {
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    windows.OpenWin(WinName::HunterRankUI);
    windows.CloseWin(WinName::HunterRankUI);
    runtime.Run(2);
    EXPECT_TRUE(IsShown(WinName::HunterMainUI));
    EXPECT_EQ(windows.currentUI()->winName(), WinName::HunterMainUI);

    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    windows.CloseWin(WinName::ChangeNamePopUI);
    windows.PopupWin(WinName::ChangeNamePopUI); // the popup is still closing
    windows.CloseWin(WinName::ChangeNamePopUI);
    runtime.Run(2);
    EXPECT_FALSE(IsShown(WinName::ChangeNamePopUI));
    EXPECT_EQ(windows.currentUI()->winName(), WinName::HunterMainUI);
    EXPECT_FALSE(IsMaskShown());
}

TEST_F(WindowTest, TheMaskStaysUntilAllCallersHaveReleasedIt) {
    windows.CloseWin(WinName::None);
    EXPECT_FALSE(IsMaskShown());
    windows.FreezeUI("loading");
    windows.FreezeUI(std::string("loading")); // the same key
    windows.FreezeUI(WinName::HudUI);
    windows.UnFreezeUI("loading");
    EXPECT_TRUE(IsMaskShown());
    windows.UnFreezeUI(WinName::HudUI);
    EXPECT_FALSE(IsMaskShown());

    Ref<SceneObject> first = Create("first"), second = Create("second");
    for (auto& owner : {first, second}) windows.FreezeUI(owner);
    DestroyNow(first);
    runtime.Run(0.1);
    EXPECT_TRUE(IsMaskShown());
    DestroyNow(second);
    runtime.Run(0.1);
    EXPECT_FALSE(IsMaskShown());
    EXPECT_FALSE(windows.IsFreezeUI());
}

TEST_F(WindowTest, ANoticeOnlyCallsTheChosenAnswer) {
    std::string chosenAnswer;
    Action onYes = [&] { chosenAnswer += "yes"; }, onNo = [&] { chosenAnswer += "no"; };
    auto answerNotice = [&](WinName window, const char* button, const WinArgs& args) {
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
        EXPECT_FALSE(IsShown(window));
        return std::exchange(chosenAnswer, "");
    };
    const QuestionArgs question{
        .title = "Leave?", .text = "The hunt is lost.", .cancel = onNo, .confirm = onYes};
    const Notice notice{.text = "Restored.", .ok = onYes, .cancel = onNo};
    EXPECT_EQ(answerNotice(WinName::UniversalPopWin, "confirm", question), "yes");
    EXPECT_EQ(answerNotice(WinName::UniversalPopWin, "cancel", question), "no");
    EXPECT_EQ(answerNotice(WinName::UniversalPopWin, "confirm", QuestionArgs{"Lost", "The hunt is over."}),
              "not offered");
    EXPECT_EQ(answerNotice(WinName::GeneralTipWindowUI, "OKButton", notice), "yes");
    EXPECT_EQ(answerNotice(WinName::GeneralTipWindowUI, nullptr, notice), "no");
    EXPECT_EQ(answerNotice(WinName::GeneralTipWindowUI, "OKButton", Notice{"Welcome", "modeType1", true}),
              "");

    LogCapture log;
    EXPECT_EQ(answerNotice(WinName::GeneralTipWindowUI, "OKButton", {"Restored."}), "");
    EXPECT_TRUE(log.Has("Notice as argument 0, which is text")) << log.Text();
}

TEST_F(WindowTest, AFailingWindowLeavesAUsableScreen) {
    LogCapture log;
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    windows.OpenWin(WinName::HunterTaskUI);
    runtime.Run(2);
    TakeCalls();
    // The first has no template, the second has one without a view.
    for (WinName brokenWindow : {WinName::HunterSetting, WinName::HunterShop}) {
        windows.OpenWin(brokenWindow);
        windows.PopupWin(brokenWindow);
        runtime.Run(1);
        EXPECT_TRUE(log.Has("Cant Load UI Prefab " + ToText(brokenWindow)));
        EXPECT_EQ(windows.currentUI()->winName(), WinName::HunterTaskUI);
        EXPECT_EQ(TakeCalls(), "");
        EXPECT_FALSE(windows.IsFreezeUI());
    }
    // A window closes for another one that can't open. The main screen must come back.
    windows.CloseWin(WinName::HunterTaskUI);
    windows.OpenWin(WinName::HunterShop);
    runtime.Run(1);
    EXPECT_TRUE(IsShown(WinName::HunterMainUI));
    EXPECT_EQ(windows.WinCount(), 1);
    // The game closes the main screen before it notices that the next window's view is missing.
    windows.OpenWin(WinName::HudUI);
    windows.Get(WinName::HudUI)->ChangeView("Missing");
    runtime.Run(3);
    EXPECT_TRUE(IsShown(WinName::HunterMainUI));
    EXPECT_EQ(windows.WinCount(), 1);
    EXPECT_FALSE(windows.IsFreezeUI());

    TestWindow::failingWindow = WinName::HunterRankUI;
    windows.OpenWin(WinName::HunterRankUI);
    runtime.Run(2);
    EXPECT_TRUE(log.Has("no data for this window"));
    EXPECT_TRUE(IsShown(WinName::HunterRankUI));
    EXPECT_FALSE(windows.IsFreezeUI());
    windows.Back();
    runtime.Run(2);
    EXPECT_TRUE(IsShown(WinName::HunterMainUI));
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
    EXPECT_TRUE(IsShown(WinName::ChangeNamePopUI));
    EXPECT_FALSE(IsShown(WinName::ChangeHeadImagePopUI));
    windows.CloseWin(WinName::ChangeNamePopUI);
    runtime.Run(1.5);
    EXPECT_TRUE(IsShown(WinName::ChangeHeadImagePopUI));
    EXPECT_TRUE(queue.IsWinClear(WinName::HunterMainUI));

    // A popup that can't be reopened doesn't block the others.
    windows.CloseWin(WinName::ChangeHeadImagePopUI);
    windows.PopupWin(WinName::ChangeHeadImagePopUI);
    windows.Get(WinName::ChangeHeadImagePopUI)->Destroy();
    windows.Get(WinName::ChangeHeadImagePopUI)->ChangeView("Missing");
    queue.PushPopWin(WinName::HunterMainUI, WinName::ChangeNamePopUI);
    runtime.Run(2);
    EXPECT_TRUE(IsShown(WinName::ChangeNamePopUI));
}

TEST_F(WindowTest, TheLoadingScreenClosesWithItsLastCaller) {
    int callCount = 0;
    auto countCall = [&] { ++callCount; };
    auto isLoadingShown = [this] { return root->_mUiLoading->object->ActiveSelf(); };
    windows.CloseLoading(1, countCall); // isn't open, so the callback comes at once
    EXPECT_EQ(callCount, 1);
    windows.OpenLoading(true);
    windows.OpenLoadingWithoutAnim(false);
    windows.CloseLoading(0, countCall);
    runtime.Run(1);
    EXPECT_TRUE(isLoadingShown());
    EXPECT_EQ(callCount, 1);
    windows.CloseLoading(1, countCall);
    runtime.Run(0.9);
    EXPECT_EQ(callCount, 1);
    runtime.Run(0.2);
    EXPECT_EQ(callCount, 2);
    EXPECT_TRUE(isLoadingShown()); // still fading
    runtime.Run(0.3);
    EXPECT_FALSE(isLoadingShown());
}

TEST_F(WindowTest, ALostNetworkIsReportedWithinFiveSecondsWithACountdown) {
    auto offlineSign = root->HunterNetworkOfflineUI, offlineText = root->HunterNetworkOfflineCountDown;
    offlineSign->SetActive(false);
    offlineText->SetActive(false);
    Settings::Set("network", "none");
    runtime.Run(5.1);
    EXPECT_TRUE(offlineSign->ActiveSelf());
    runtime.Run(18.6);
    EXPECT_EQ(root->HunterNetworkOfflineUICountDwonText->text, "42");
    runtime.Run(43);
    EXPECT_TRUE(offlineText->ActiveSelf());
    runtime.Run(10);
    Settings::Set("network", "local");
    runtime.Step();
    EXPECT_FALSE(offlineSign->ActiveSelf());
}

TEST_F(WindowTest, AReturningPlayerSeesTheWelcomeWithoutANetworkError) {
    auto offlineSign = root->HunterNetworkOfflineUI, offlineText = root->HunterNetworkOfflineCountDown;
    offlineSign->SetActive(false);
    double now = 1e9;
    Time::SetUnixClock([&] { return now; });
    auto leaveFor = [&](double seconds) {
        root->OnApplicationFocus(false);
        now += seconds;
        root->OnApplicationFocus(true);
    };
    leaveFor(10);
    EXPECT_FALSE(offlineSign->ActiveSelf());
    leaveFor(11);
    EXPECT_TRUE(offlineSign->ActiveSelf());
    EXPECT_TRUE(root->BackAgain->ActiveSelf());
    EXPECT_FALSE(offlineText->ActiveSelf());
    runtime.Run(4.5);
    EXPECT_FALSE(offlineSign->ActiveSelf());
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
    auto contentRect = content->Add<RectTransform>();
    contentRect->SetAnchors({0, 1}, {1, 1});
    contentRect->SetPivot({0, 1});
    auto rowTemplate = World::Current().CreateOriginal("Row");
    rowTemplate->Add<RectTransform>();
    rowTemplate->Add<Row>();
    auto scroll = list->Add<InfiniteListScrollRect>();
    scroll->content = contentRect;
    scroll->ElementTemplate = rowTemplate;
    std::vector<ListItem> items(10000);
    for (ListItem& item : items) item = std::make_shared<InfiniteListData>();
    scroll->AddDatas(items);

    auto rowPositions = [&] {
        std::vector<float> positions;
        for (auto row : content->AllBelow<Row>())
            positions.push_back(-row->UITransform().AnchoredPosition().y);
        std::sort(positions.begin(), positions.end());
        return positions;
    };
    EXPECT_EQ(contentRect->Height(), 250000);
    EXPECT_EQ(rowPositions(), (std::vector<float>{5, 30, 55, 80}));
    contentRect->SetAnchoredPosition({0, 50});
    scroll->RefreshScrollView();
    EXPECT_EQ(rowPositions(), (std::vector<float>{55, 80, 105, 130}));
    EXPECT_LE(content->ChildCount(), 6);
}

} // namespace
