// Measures the frames of windows. Unless a benchmark sets a size, the picture is so small that drawing its
// pixels takes hardly any time.
#include "engine/ui/Canvas.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/painting/CanvasPainter.h"
#include "game/core/WinName.h"
#include "game/player/CultivateSystem.h"
#include "game/screens/main/LivingGround.h"
#include "game/ui/widgets/InfiniteListScrollRect.h"
#include "game/ui/windows/UICommpont.h"
#include "tools/src/bench/Figure.h"
#include "tools/src/bench/Hunters.h"
#include "tools/src/bench/NewGame.h"
#include "tools/src/shared/MoreRifles.h"

using namespace game;

namespace {

// Scrolls down through 60 rifles, again and again.
void ScrollRifles(benchmark::State& state, NewGame& game) {
    tools::AddRiflesUpTo(60);
    game.windows.OpenWin(WinName::BuyingHunterWeaponsUI);
    game.runtime.Run(2);
    Ref<ScrollArea> list =
        game.windows.GetView<UIViewBase>(WinName::BuyingHunterWeaponsUI)->object->FirstBelow<ScrollArea>();
    float scrollPosition = 0;
    for (auto _ : state) {
        scrollPosition = scrollPosition < 1 ? scrollPosition + 0.003f : 0;
        list->SetVertical(1 - scrollPosition);
        game.RunFrame();
    }
}

// Shows the main screen, and returns the ground behind it.
Ref<LivingGround> OpenMainScreen(NewGame& game) {
    game.windows.OpenWin(WinName::HunterMainUI);
    game.runtime.Run(2);
    return game.windows.GetView<UIViewBase>(WinName::HunterMainUI)->object->FirstBelow<LivingGround>();
}

void ScrollLeaderboard(benchmark::State& state, int hunterCount) {
    NewGame game;
    Ranks().HunterRankDataInfos = SampleLeaderboard(hunterCount);
    game.windows.PopupWin(WinName::HunterRankUI);
    game.runtime.Run(1);
    auto window = game.windows.GetView<UIViewBase>(WinName::HunterRankUI);
    auto list = window->object->FirstBelow<InfiniteListScrollRect>();
    float scrollPosition = 0;
    for (auto _ : state) {
        scrollPosition = scrollPosition < 1200 ? scrollPosition + 20 : 0;
        list->content->SetAnchoredPosition({0, scrollPosition});
        game.RunFrame();
    }
}

} // namespace

FIGURE("a frame of the main screen's UI", 1) {
    NewGame game;
    OpenMainScreen(game)->SetEnabled(false); // stops drawing the valley; its last picture stays
    for (auto _ : state) game.RunFrame();
    if (game.windows.commpont()->m_UICanvas->Painter().LastFrame().draws > 30)
        state.SkipWithError("it takes more than 30 draw calls");
}

FIGURE("a frame of the valley behind the main screen, 1280×720", 8) {
    NewGame game(1280, 720);
    OpenMainScreen(game);
    game.windows.commpont()->m_UICanvas->SetEnabled(false);
    for (auto _ : state) game.RunFrame();
}

FIGURE("scrolling a leaderboard of 20 hunters", 1) {
    ScrollLeaderboard(state, 20);
}
FIGURE("scrolling a leaderboard of 10,000 hunters", 1) {
    ScrollLeaderboard(state, 10000);
}

FIGURE("scrolling 60 rifles, in a tiny picture", 4) {
    NewGame game;
    ScrollRifles(state, game);
}
FIGURE("scrolling 60 rifles at 1280×720", 16) {
    NewGame game(1280, 720);
    ScrollRifles(state, game);
}
FIGURE("opening the list of 60 rifles", 16) {
    NewGame game;
    tools::AddRiflesUpTo(60);
    for (auto _ : state) {
        game.Open(WinName::BuyingHunterWeaponsUI);
        state.PauseTiming();
        game.runtime.Run(1);
        game.windows.CloseWinImmediately(WinName::BuyingHunterWeaponsUI);
        game.windows.Get(WinName::BuyingHunterWeaponsUI)->Destroy();
        game.runtime.Run(0.1);
        game.RunFrame();
        state.ResumeTiming();
    }
}
