// What windows cost the game: its own work in a frame, on so small a picture that drawing the pixels hardly
// counts.
#include <algorithm>
#include <chrono>
#include <stdexcept>

#include <epoxy/gl.h>

#include "engine/assets/Assets.h"
#include "engine/frame/Runtime.h"
#include "engine/render/Display.h"
#include "engine/services/Screen.h"
#include "engine/services/Settings.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasPainter.h"
#include "engine/ui/RectMask.h"
#include "game/battle/HuntHud.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/progression/chests/HunterChestInfo.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/start/StartUp.h"
#include "game/ui/widgets/InfiniteListScrollRect.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/bench/DataFolder.h"
#include "tools/src/bench/Figure.h"
#include "tools/src/shared/MoreRifles.h"
#include "tools/src/shared/NoOffers.h"

using namespace game;

namespace {

// The game as a new player finds it, in its first window.
class NewGame {
  public:
    explicit NewGame(int width = 270, int height = 135) {
        Settings::Set("log", "off");
        Screen::Resized(width, height);
        Display::Open({.width = width, .height = height, .offscreen = true});
        Assets::OpenBuiltIn("build/package/builtin");
        Assets::Open("build/package");
        StartGame();
        for (int i = 0; i < 1000 && !Ready(); ++i) runtime.Step();
        if (!Ready()) throw std::runtime_error("the game doesn't start");
        NoOffers();
    }
    ~NewGame() { Display::Close(); }

    bool Ready() const { return windows.currentUI() && !windows.IsFreezeUI(); }
    void Frame() {
        runtime.Step();
        glFinish();
    }
    // Made, filled and seen: three frames.
    void Open(WinName window, const WinArgs& args = {}) {
        windows.PopupWin(window, OpenFlag::Popup, args);
        for (int i = 0; i < 3; ++i) Frame();
    }

    const DataFolder folder;
    Runtime runtime;
    UIController& windows = UIController::Instance();
};

// Through all of the rifles and back to the first ones.
void ScrollRifles(benchmark::State& state, NewGame& game) {
    tools::HaveRifles(60);
    game.windows.OpenWin(WinName::BuyingHunterWeaponsUI);
    game.runtime.Run(2);
    Ref<ScrollArea> list =
        game.windows.GetView<UIViewBase>(WinName::BuyingHunterWeaponsUI)->object->FirstBelow<ScrollArea>();
    float way = 0;
    for (auto _ : state) {
        way = way < 1 ? way + 0.003f : 0;
        list->SetVertical(1 - way);
        game.Frame();
    }
}

Leaderboard Hunters(int count) {
    Leaderboard list;
    for (int place = 1; place <= count; ++place)
        list.push_back({place, 3 * (count - place), std::to_string(place), "Hunter " + std::to_string(place),
                        "touxiang_00" + std::to_string(1 + place % 7)});
    return list;
}

void ScrollLeaderboard(benchmark::State& state, int hunters) {
    NewGame game;
    CultivateSystem::Instance().hunterRankSystem->HunterRankDataInfos = Hunters(hunters);
    game.windows.PopupWin(WinName::HunterRankUI);
    game.runtime.Run(1);
    auto window = game.windows.GetView<UIViewBase>(WinName::HunterRankUI);
    auto list = window->object->FirstBelow<InfiniteListScrollRect>();
    float way = 0;
    for (auto _ : state) {
        way = way < 1200 ? way + 20 : 0;
        list->content->SetAnchoredPosition({0, way});
        game.Frame();
    }
}

void OpenFirst(benchmark::State& state, WinName window, const WinArgs& args = {}) {
    for (auto _ : state) {
        state.PauseTiming();
        auto game = std::make_unique<NewGame>();
        state.ResumeTiming();
        game->Open(window, args);
        state.PauseTiming();
        game.reset();
        state.ResumeTiming();
    }
}

// Of all these windows the slowest: made or taken up again, filled and seen.
double OpenSlowest(bool again) {
    NewGame game;
    CultivateSystem::Instance().hunterRankSystem->HunterRankDataInfos = Hunters(10'000);
    double slowest = 0;
    for (WinName window : {WinName::HunterRankUI, WinName::HunterRankBattleEndUI, WinName::HunterRankSeasonEndPopup,
                           WinName::HunterPlayerInfoUI, WinName::ChangeNamePopUI, WinName::ChangeHeadImagePopUI,
                           WinName::GoogleCloudPopUI}) {
        for (int time = 0; time <= again; ++time) {
            game.Frame();
            const auto begin = std::chrono::steady_clock::now();
            game.Open(window);
            const double took =
                std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
            if (time == again) slowest = std::max(slowest, took);
            game.runtime.Run(1);
            game.windows.CloseWinImmediately(window);
            game.runtime.Run(0.5);
        }
    }
    return slowest;
}

} // namespace

FIGURE("a frame of the main screen's UI", 1) {
    NewGame game;
    game.windows.OpenWin(WinName::HunterMainUI);
    game.runtime.Run(2);
    for (auto _ : state) game.Frame();
    if (game.windows.commpont()->m_UICanvas->Painter().LastFrame().draws > 30)
        state.SkipWithError("it takes more than 30 draws");
}

FIGURE("a frame of the hunt's HUD in a turn", 1) {
    NewGame game;
    CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = true;
    game.windows.Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
    game.windows.OpenWin(WinName::HudUI);
    game.runtime.Run(1);
    game.windows.GetView<HuntHud>(WinName::HudUI)->OnGamePlace(E_RunPlace::Normal, [] {});
    game.runtime.Run(6);
    for (auto _ : state) game.Frame();
    if (game.windows.commpont()->m_UICanvas->Painter().LastFrame().draws > 40)
        state.SkipWithError("it takes more than 40 draws");
}

FIGURE("opening the main screen for the first time", 40) {
    OpenFirst(state, WinName::HunterMainUI);
}

FIGURE("opening it with its template loaded", 8) {
    NewGame game;
    for (auto _ : state) {
        game.Open(WinName::HunterMainUI);
        state.PauseTiming();
        game.runtime.Run(1);
        game.windows.CloseWinImmediately(WinName::HunterMainUI);
        game.windows.Get(WinName::HunterMainUI)->Destroy();
        game.runtime.Run(0.1);
        game.Frame(); // waits for the pictures of all these frames
        state.ResumeTiming();
    }
}

static const Figure kFirstOpening("opening the slowest window of ranks and profile", 60,
                                  [] { return OpenSlowest(false); });
static const Figure kLaterOpening("opening it again, with 10,000 hunters", 16, [] { return OpenSlowest(true); });

FIGURE("scrolling a leaderboard of 20 hunters", 1) {
    ScrollLeaderboard(state, 20);
}
FIGURE("scrolling a leaderboard of 10,000 hunters", 1) {
    ScrollLeaderboard(state, 10000);
}

FIGURE("opening a chest for the first time", 60) {
    const HunterChestInfo gold{
        .AwardType = ChestAwardType::Currency, .CurrencyID = "gold", .CurrencyCount = 60};
    OpenFirst(state, WinName::HunterChestUI_OpenChest, {0, true, 120101, std::vector{gold}, ""});
}
FIGURE("opening a chest's details for the first time", 60) {
    OpenFirst(state, WinName::HunterChestUI_Info, {120105, false, 0, false});
}
FIGURE("opening the tasks for the first time", 60) {
    OpenFirst(state, WinName::HunterTaskUI);
}

FIGURE("scrolling 60 rifles: the game's own work", 4) {
    NewGame game;
    ScrollRifles(state, game);
}
FIGURE("scrolling 60 rifles, drawn at 1280×720", 16) {
    NewGame game(1280, 720);
    ScrollRifles(state, game);
}
FIGURE("opening the list of 60 rifles", 16) {
    NewGame game;
    tools::HaveRifles(60);
    for (auto _ : state) {
        game.Open(WinName::BuyingHunterWeaponsUI);
        state.PauseTiming();
        game.runtime.Run(1);
        game.windows.CloseWinImmediately(WinName::BuyingHunterWeaponsUI);
        game.windows.Get(WinName::BuyingHunterWeaponsUI)->Destroy();
        game.runtime.Run(0.1);
        game.Frame();
        state.ResumeTiming();
    }
}
FIGURE("opening the rifles for the first time", 60) {
    OpenFirst(state, WinName::BuyingHunterWeaponsUI);
}
FIGURE("opening the comparison for the first time", 60) {
    OpenFirst(state, WinName::HunterWeaponCompare);
}
FIGURE("opening the bullets for the first time", 60) {
    OpenFirst(state, WinName::BuyingHunterBulletsUI);
}
FIGURE("opening a bullet for the first time", 60) {
    OpenFirst(state, WinName::HunterBulletInfoView);
}
