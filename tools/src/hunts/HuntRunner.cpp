#include "tools/src/hunts/HuntRunner.h"

#include <algorithm>
#include <stdexcept>

#include <fmt/format.h>

#include "engine/frame/Time.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/battle/TestLevelData.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/HuntingTables.h"
#include "game/duel/hunter/Hunter.h"
#include "game/duel/robot/BattleHuntRecoder.h"
#include "game/duel/robot/PlayFiles.h"
#include "game/gun/Role.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/time/Timer.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/ui/windows/UIController.h"
#include "game/world/levels/Mission.h"
#include "tools/src/shared/MainScreen.h"

using namespace game;

namespace {

constexpr double kLongest = 1200; // seconds of the game's clock after which a wait fails
constexpr double kFrame = 1.0 / 60, kIdleFrame = 1.0 / 20;

Program::Options Unseen(uint64_t seed, std::string pictures) {
    return {.offscreen = true, .speed = 0, .seed = seed, .pictures = std::move(pictures)};
}

bool IsScopeUp() {
    const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
    return hunter && (hunter->ContainBuff(BuffID::GunAim) || hunter->ContainBuff(BuffID::HuntGunFire));
}

int LastScore(int mission) {
    auto record =
        Table<HunterPlayerLevelScoreData>().Where([=](const auto& row) { return row.MissionID == mission; });
    return record ? Util::ToInt(Util::Split(record->Scores, '_').back()) : 0;
}

} // namespace

void RivalTurnTimes::Add(int node, double passed, bool isIdle) {
    turns[node] += passed;
    idle += isIdle ? passed : 0;
    idles_ = isIdle ? idles_ + passed : 0;
    longest = std::max(longest, idles_);
}

HuntRunner::HuntRunner(uint64_t seed, std::string pictures)
    : game_({.desk = true, .run = Unseen(seed, std::move(pictures))}) {
    ToMainScreen();
}

void HuntRunner::Until(const std::function<bool()>& over, const char* what) {
    const double end = Time::realTime + kLongest;
    while (!over()) {
        const bool isScopeUp = IsScopeUp();
        game_.program.runtime.Step(isScopeUp ? kFrame : kIdleFrame); // only aiming needs every frame
        auto* clock = Battle().clock;
        if (clock && clock->timeClock->isActive && !game::Hunt().IsPlayerRound)
            rivalTurnTimes_.Add(game::Hunt().CurNodeIndex, Time::realDt, !isScopeUp);
        if (Time::realTime > end)
            throw std::runtime_error(std::string(what) + " takes longer than 20 minutes");
    }
}

void HuntRunner::Wait(double seconds) {
    const double end = Time::realTime + seconds;
    Until([&] { return Time::realTime >= end; }, "a pause");
}

void HuntRunner::Tap(const char* node) {
    Script script = Script::Parse(std::string("tap ") + node, "hunts");
    RoutineHandle tapping = Routines::Current().StartFree(script.Play(game_.program));
    Until([&] { return !tapping.Running(); }, node);
}

void HuntRunner::Film(float every) {
    Routines::Current().StartFree(TakePictures(game_.program, every));
}

Routine HuntRunner::TakePictures(Program& program, float every) {
    for (int number = 0;; co_await RealSeconds(every)) {
        if (!IsScopeUp()) continue;
        const char* who = game::Hunt().IsPlayerRound ? "player" : "rival";
        co_await program.TakePicture(fmt::format("{:04}-{}", number++, who));
    }
}

void HuntRunner::GrantRifle(int id, int level) {
    HunterWeaponSystem& arsenal = Rifles();
    const HunterWeaponInfo* rifle = arsenal.GetWeapon(id);
    if (!rifle) throw std::runtime_error("there is no rifle " + std::to_string(id));
    arsenal.UpdateHunterWeaponDebris(id, 10'000);
    if (!arsenal.IsHaveWeapon(id)) arsenal.HunterUnlockWeapon(id);
    while (rifle->Level < level) {
        const int before = rifle->Level;
        arsenal.HunterWeaponLevelUp(id, 0, 0);
        if (rifle->Level == before) break; // the highest level
    }
}

std::vector<RivalPlay> HuntRunner::RivalPlays(int mission) {
    std::vector<RivalPlay> plays;
    for (const ScoreFileInfo& each : LoadScoreMapping(mission, game::Hunt().AiPaths)) {
        std::map<int, BattleRecoderInfo> turns;
        RoutineHandle reading = Routines::Current().StartFree(LoadTurns(mission, each.FM, turns));
        Until([&] { return !reading.Running(); }, "loading a play of the rival");
        RivalPlay play{.listedScore = each.S};
        for (const auto& [node, turn] : turns) play.score += turn.Score;
        plays.push_back(play);
    }
    return plays;
}

HuntResult HuntRunner::Hunt(const Plan& plan) {
    if (plan.rifle) Rifles().EquipWeapon(plan.rifle);
    auto ground = Row<HuntingGround>(plan.ground);
    if (!ground) throw std::runtime_error("there is no ground " + std::to_string(plan.ground));
    HunterPlayer& player = *HunterPlayer::hunterPlayer;
    if (!plan.paysFee) {
        player.HunterGold.GetObjDirect(ground->EntranceCost);
        // Keeps the player in the first tier. Above the newcomers' tiers, the game would ask the
        // server for a leaderboard after each hunt.
        player.UpdateRankScore(-player.PlayerRankScore);
    }
    const int kills = player.KillPreyCount, hearts = player.HeartKillCount, brains = player.HeadKillCount;

    auto test = std::make_shared<TestLevelData>();
    test->IsTest = plan.mission != 0;
    test->LevelID = plan.mission;
    BattleHuntController& hunt = game::Hunt();
    hunt.InitHuntingGround(ground);
    // After a hunt, a window about a better place or a new tier may open. It would cover the way into the
    // next hunt.
    Wait(1);
    UIController::Instance().CloseAllShownWin(false);
    UIController::Instance().OpenWin(WinName::HudUI_Hunt_GameStartPanel, OpenFlag::Ignore,
                                     RivalSearch{ground, test});
    rivalTurnTimes_ = {};
    const double start = Time::realTime;
    const BattleController& battle = BattleController::Instance();
    Until([&] { return battle.GameStation == GameStation::Battle; }, "the start of the hunt");
    std::vector<int> turns(hunt.AiPaths.size()), rivalTurns(turns);
    if (auto* recorder = battle.GetCtrl<BattleHuntRecoder>())
        recorder->SaveData = [&](const BattleRecoderInfo& turn) {
            turns.at(static_cast<size_t>(turn.NodeID)) = turn.Score;
            if (plan.record) plan.record(turn);
        };

    Hunter hunter(plan.hunter, plan.skill);
    hunter.LimitWait(plan.liftsWithin);
    hunter.LimitAim(plan.aimsWithin);
    hunter.SetSlide(plan.slide * (RootCanvas::Height * 16 / 9 / 1280));
    RoutineHandle hunting = Routines::Current().StartFree(hunter.TakeTurns());
    Until([&] { return !hunting.Running(); }, "the hunt");
    int rivalScore = 0;
    for (const auto& [node, turn] : hunt.AiDatas)
        rivalScore += rivalTurns.at(static_cast<size_t>(node)) = turn.Score;
    const bool playerWasLast = hunt.IsPlayerRound;
    const int mission = hunt.m_mission->missionID;
    Tap("BattleEndPanel/CloseBtn");
    Tap("GmaeFinalPanel/CloseClick");
    Until([&] { return battle.GameStation == GameStation::UI; }, "the return to the main screen");
    return {.result = hunt.PlayerBattleResult,
            .rivalWasToWin = hunt.IsRobotToWin,
            .seconds = Time::realTime - start,
            .score = LastScore(mission),
            .rivalScore = rivalScore,
            .rivalTarget = hunt.RobotTarget,
            .mission = mission,
            .turns = turns,
            .rivalTurns = rivalTurns,
            .playerWasLast = playerWasLast,
            .rivalTurnTimes = rivalTurnTimes_,
            .kills = player.KillPreyCount - kills,
            .hearts = player.HeartKillCount - hearts,
            .brains = player.HeadKillCount - brains};
}
