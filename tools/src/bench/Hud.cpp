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

constexpr int kMostDraws = 40;

class HuntWindows : public NewGame {
  public:
    HuntWindows() : NewGame(54, 27) { // pixels
        CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = true;
        Hunt().InitHuntingGround(Row<HuntingGround>(1));
        Hunt().SetHunterRobot();
    }

    UIHud_Hunt& Hud() {
        windows.Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
        windows.OpenWin(WinName::HudUI);
        runtime.Run(1);
        return *windows.GetView<UIHud_Hunt>(WinName::HudUI);
    }
    UIHud_Hunt& Turn() {
        UIHud_Hunt& hud = Hud();
        hud.OnGamePlace(E_RunPlace::Normal, [] {});
        runtime.Run(6);
        return hud;
    }
    UIHud_Hunt& Match() {
        UIHud_Hunt& hud = Hud();
        SettleMatch({Round(), Round(), Round()});
        hud.ShowBattleEndPanel({Round(), Round(), Round()}, [] {});
        return hud;
    }
    static HuntRoundInfo Round() { // three animals, each hit by both hunters
        const HuntShootScore shot{.Score = 20, .ScorePrecision = 10, .Ring = 9};
        const std::vector<AiHitShootInfo> animals = {
            {123, "a", 20, 10, {shot}, nullptr, E_ShootEvaluate::OnRedKill},
            {126, "b", 20, 10, {shot}, nullptr, E_ShootEvaluate::Kill},
            {128, "c", 20, 10, {shot}, nullptr, E_ShootEvaluate::Hurt}};
        HuntRoundInfo round;
        round.Player_AiHitShootInfos = round.AI_AiHitShootInfos = animals;
        return round;
    }

    BuffElement hunter;

    // Returns the median time of the next frames, in milliseconds.
    double Measure(double seconds) {
        std::vector<double> frames;
        for (int i = 0; i < seconds * 60; ++i) {
            const auto start = std::chrono::steady_clock::now();
            Frame();
            const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
            frames.push_back(took.count());
            const size_t draws = windows.commpont()->m_UICanvas->Painter().LastFrame().draws;
            if (draws > kMostDraws)
                throw std::runtime_error(std::to_string(draws) + " draw calls in a frame");
        }
        std::ranges::nth_element(frames, frames.begin() + static_cast<long>(frames.size() / 2));
        return frames[frames.size() / 2];
    }
};

// `show` puts the game into the state. `seconds` is how long to measure it.
Figure State(const std::string& name, double seconds, void (*show)(HuntWindows&)) {
    return {"a frame of the hunt's windows: " + name, 1, [=] {
                HuntWindows game;
                show(game);
                return game.Measure(seconds);
            }};
}

const Figure search = State("the search for a rival", 8, [](HuntWindows& game) {
    game.windows.OpenWin(WinName::HudUI_Hunt_GameStartPanel, OpenFlag::Ignore,
                         RivalSearch{Hunt().HuntingGround});
});
const Figure prey =
    State("prey list", 2, [](HuntWindows& game) { game.windows.PopupWin(WinName::HuntUI_GameTipsPanel); });
const Figure dice = State("dice", 4, [](HuntWindows& game) {
    game.windows.PopupWin(WinName::HuntUI_GameTipsPanel);
    game.runtime.Run(2.5);
});
const Figure turn = State("a turn", 4, [](HuntWindows& game) { game.Turn(); });
const Figure aiming = State("aiming", 4, [](HuntWindows& game) {
    game.Turn();
    game.hunter.AddBuff(BuffID::GunOpenAim);
    game.hunter.AddBuff(BuffID::GunAim);
});
const Figure round = State("a round's result", 4, [](HuntWindows& game) {
    game.Turn().ShowBattleRoundEndPanel(HuntWindows::Round(), E_Role::Player, [] {});
});
const Figure match = State("the match's result", 4, [](HuntWindows& game) { game.Match(); });
const Figure settlement =
    State("settlement", 4, [](HuntWindows& game) { game.Match().BattleEndPanel->Close(); });

} // namespace
