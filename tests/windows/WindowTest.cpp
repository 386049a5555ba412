// Windows as players meet them: opened, stacked, closed, and usable also when one of them fails.

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/ui/RectTransform.h"
#include "game/core/GamePlay.h"
#include "game/core/StartLoading.h"
#include "game/ui/InfiniteListScrollRect.h"
#include "game/ui/PopWinCtrl.h"
#include "game/ui/UICommpont.h"
#include "game/ui/UIController.h"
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

constexpr const char* kWindow = R"({"rect": {}, "components": [{"type": "TestWindow"}]})";

std::string Settings() {
    std::string entries;
    for (const auto& [name, value] : DescribeEnum(WinName{}).Members()) {
        bool popup = name.find("Pop") != std::string::npos || name.find("Panel") != std::string::npos;
        entries += entries.empty() ? "" : ",";
        entries += "{\"winName\": \"" + name + "\", \"panelType\": \"" + (popup ? "Popup" : "BG") + "\"}";
    }
    return "{\"type\": \"UIConfigData\", \"configData\": [" + entries + "]}";
}

struct WindowTest : testing::Test {
    Packed packed{{{"Assets/HotRes/UI/UIConfigData.json", Settings()},
                   {"Assets/HotRes/UI/HunterMainUI.json", kWindow},
                   {"Assets/HotRes/UI/HunterRankUI.json", kWindow},
                   {"Assets/HotRes/UI/HunterTaskUI.json", kWindow},
                   {"Assets/HotRes/UI/HudUI.json", kWindow},
                   {"Assets/HotRes/UI/ChangeNamePopUI.json", kWindow},
                   {"Assets/HotRes/UI/ChangeHeadImagePopUI.json", kWindow}}};
    Runtime& runtime = packed.runtime;
    Ref<UICommpont> root;
    UIController& windows = UIController::Instance();
    AsyncLoadProcess step;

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
        windows.Init(step);
        packed.Frames([&] { return step.IsDone(); });
    }
    std::string Taken() {
        std::string all;
        for (const std::string& call : calls) all += call + "\n";
        calls.clear();
        return all;
    }
    bool Shown(WinName name) { return windows.Get(name)->isActive() && windows.Get(name)->viewBase()->object->ActiveInScene(); }
    bool MaskUp() { return root->m_Mask->object->ActiveSelf(); }
};

TEST_F(WindowTest, TheFirstOpenCallsEveryHookInOrderAlsoWhileTheGameStandsStill) {
    EXPECT_TRUE(step.IsDone()); // the missing windows to preload count as arrived
    Time::scale = 0;
    int started = 0, completed = 0;
    windows.OpenWin(WinName::HunterMainUI, OpenFlag::Ignore, {7})->OnStartCallBack([&](UIModel&) { ++started; })
        .OnCompleteCallBack([&](UIModel&) { ++completed; });
    EXPECT_FALSE(Shown(WinName::HunterMainUI));
    runtime.Step();
    EXPECT_TRUE(MaskUp());
    runtime.Run(1);
    EXPECT_EQ(Taken(), "HunterMainUI child start\nHunterMainUI open start\nHunterMainUI refresh 7\nHunterMainUI show start\n"
                       "HunterMainUI open complete\nHunterMainUI after switch to it from None\n");
    EXPECT_EQ(started, 1);
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(MaskUp());
}

TEST_F(WindowTest, OfSeveralRequestsOnlyTheLastIsSwitchedTo) {
    int called = 0;
    auto count = [&](UIModel&) { ++called; };
    windows.OpenWin(WinName::HunterRankUI)->OnStartCallBack(count);
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Step();
    for (WinName name : {WinName::HunterRankUI, WinName::HudUI, WinName::HunterTaskUI})
        windows.OpenWin(name)->OnStartCallBack(name == WinName::HunterTaskUI ? UIPlayCallBack::Call() : count);
    runtime.Run(3);
    EXPECT_EQ(called, 0);
    EXPECT_FALSE(Shown(WinName::HunterMainUI));
    EXPECT_FALSE(Shown(WinName::HunterRankUI));
    EXPECT_TRUE(Shown(WinName::HunterTaskUI));
    EXPECT_EQ(windows.WinCount(), 5); // yet all of them took their places in the history
    EXPECT_FALSE(MaskUp());
    windows.Back();
    runtime.Run(2);
    EXPECT_TRUE(Shown(WinName::HudUI));
}

TEST_F(WindowTest, APopupLeavesWhatIsBelowAndGivesItTheFocusBack) {
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    EXPECT_TRUE(Shown(WinName::HunterMainUI));
    Taken();
    windows.CloseWin(WinName::ChangeNamePopUI);
    EXPECT_EQ(windows.currentUI()->winName(), WinName::HunterMainUI);
    runtime.Run(1);
    EXPECT_EQ(Taken(), "HunterMainUI refocus\nChangeNamePopUI close start\nChangeNamePopUI close complete\n");
    EXPECT_FALSE(Shown(WinName::ChangeNamePopUI));

    // Asked for again while it still closes, it comes back and stays.
    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(1);
    windows.CloseWin(WinName::ChangeNamePopUI);
    runtime.Run(0.1);
    windows.PopupWin(WinName::ChangeNamePopUI);
    runtime.Run(2);
    EXPECT_TRUE(Shown(WinName::ChangeNamePopUI));
    EXPECT_FALSE(MaskUp());
}

TEST_F(WindowTest, AFailingWindowLeavesAUsableScreen) {
    LogCapture log;
    windows.OpenWin(WinName::HunterMainUI);
    runtime.Run(1);
    windows.OpenWin(WinName::HunterSetting); // has no template
    runtime.Run(1);
    EXPECT_TRUE(log.Has("Cant Load UI Prefab HunterSetting"));
    EXPECT_TRUE(Shown(WinName::HunterMainUI));
    EXPECT_EQ(windows.currentUI()->winName(), WinName::HunterMainUI);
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
    queue.PushPopWin(WinName::HunterMainUI, WinName::ChangeHeadImagePopUI);
    queue.PushPopWin(WinName::HunterMainUI, WinName::ChangeHeadImagePopUI); // waits already
    runtime.Run(1);
    EXPECT_TRUE(Shown(WinName::ChangeNamePopUI));
    EXPECT_FALSE(Shown(WinName::ChangeHeadImagePopUI));
    windows.CloseWin(WinName::ChangeNamePopUI);
    runtime.Run(1.5);
    EXPECT_TRUE(Shown(WinName::ChangeHeadImagePopUI));
    EXPECT_TRUE(queue.IsWinClear(WinName::HunterMainUI));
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
        for (auto each : content->AllBelow<Row>()) places.push_back(-each->UITransform().AnchoredPosition().y);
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
