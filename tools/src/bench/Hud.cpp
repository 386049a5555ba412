// Measures a frame of the hunt's windows in each of their states, including their animations. The picture is
// so small that drawing its pixels takes hardly any time.
#include <algorithm>
#include <chrono>
#include <vector>

#include "engine/ui/Canvas.h"
#include "engine/ui/painting/CanvasPainter.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/Settlement.h"
#include "game/battle/TestLevelData.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/hud/UIHud_Hunt.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/ui/windows/UICommpont.h"
#include "game/world/role/Buff.h"
#include "tools/src/bench/Figure.h"
#include "tools/src/bench/NewGame.h"

using namespace game;

namespace {

constexpr int kMaxDrawCalls = 40;

class HuntWindows : public NewGame {
  public:
    HuntWindows() : NewGame(54, 27) { // pixels
        CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = true;
        Hunt().InitHuntingGround(Row<HuntingGround>(1));
        Hunt().SetHunterRobot();
    }

    UIHud_Hunt& OpenHud() {
        windows.Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
        windows.OpenWin(WinName::HudUI);
        runtime.Run(1);
        return *windows.GetView<UIHud_Hunt>(WinName::HudUI);
    }
    UIHud_Hunt& StartTurn() {
        UIHud_Hunt& hud = OpenHud();
        hud.OnGamePlace(E_RunPlace::Normal, [] {});
        runtime.Run(6);
        return hud;
    }
    UIHud_Hunt& EndMatch() {
        UIHud_Hunt& hud = OpenHud();
        SettleMatch({SampleRound(), SampleRound(), SampleRound()});
        hud.ShowBattleEndPanel({SampleRound(), SampleRound(), SampleRound()}, [] {});
        return hud;
    }
    static HuntRoundInfo SampleRound() { // three animals, each hit by both hunters
        const HuntShootScore shot{.Score = 20, .ScorePrecision = 10, .Ring = 9};
        const std::vector<AiHitShootInfo> hitAnimals = {
            {123, "a", 20, 10, {shot}, nullptr, E_ShootEvaluate::OnRedKill},
            {126, "b", 20, 10, {shot}, nullptr, E_ShootEvaluate::Kill},
            {128, "c", 20, 10, {shot}, nullptr, E_ShootEvaluate::Hurt}};
        HuntRoundInfo round;
        round.Player_AiHitShootInfos = round.AI_AiHitShootInfos = hitAnimals;
        return round;
    }

    BuffElement hunterBuffs;

    // Returns the median time of the next frames, in milliseconds.
    double MedianFrameTime(double seconds) {
        std::vector<double> frameTimes;
        for (int i = 0; i < seconds * 60; ++i) {
            const auto start = std::chrono::steady_clock::now();
            RunFrame();
            const std::chrono::duration<double, std::milli> duration =
                std::chrono::steady_clock::now() - start;
            frameTimes.push_back(duration.count());
            const size_t drawCalls = windows.commpont()->m_UICanvas->Painter().LastFrame().draws;
            if (drawCalls > kMaxDrawCalls)
                throw std::runtime_error(std::to_string(drawCalls) + " draw calls in a frame");
        }
        std::ranges::nth_element(frameTimes, frameTimes.begin() + static_cast<long>(frameTimes.size() / 2));
        return frameTimes[frameTimes.size() / 2];
    }
};

// `enterState` puts the game into the state. `seconds` is how long to measure it.
Figure FrameTimeFigure(const std::string& name, double seconds, void (*enterState)(HuntWindows&)) {
    return {"a frame of the hunt's windows: " + name, 1, [=] {
                HuntWindows game;
                enterState(game);
                return game.MedianFrameTime(seconds);
            }};
}

const Figure searchFigure = FrameTimeFigure("the search for a rival", 8, [](HuntWindows& game) {
    game.windows.OpenWin(WinName::HudUI_Hunt_GameStartPanel, OpenFlag::Ignore,
                         RivalSearch{Hunt().HuntingGround});
});
const Figure preyListFigure = FrameTimeFigure(
    "prey list", 2, [](HuntWindows& game) { game.windows.PopupWin(WinName::HuntUI_GameTipsPanel); });
const Figure diceFigure = FrameTimeFigure("dice", 4, [](HuntWindows& game) {
    game.windows.PopupWin(WinName::HuntUI_GameTipsPanel);
    game.runtime.Run(2.5);
});
const Figure turnFigure = FrameTimeFigure("a turn", 4, [](HuntWindows& game) { game.StartTurn(); });
const Figure aimingFigure = FrameTimeFigure("aiming", 4, [](HuntWindows& game) {
    game.StartTurn();
    game.hunterBuffs.AddBuff(BuffID::GunOpenAim);
    game.hunterBuffs.AddBuff(BuffID::GunAim);
});
const Figure roundResultFigure = FrameTimeFigure("a round's result", 4, [](HuntWindows& game) {
    game.StartTurn().ShowBattleRoundEndPanel(HuntWindows::SampleRound(), E_Role::Player, [] {});
});
const Figure matchResultFigure =
    FrameTimeFigure("the match's result", 4, [](HuntWindows& game) { game.EndMatch(); });
const Figure settlementFigure =
    FrameTimeFigure("settlement", 4, [](HuntWindows& game) { game.EndMatch().BattleEndPanel->Close(); });

} // namespace
