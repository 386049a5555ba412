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

constexpr double kMaxWaitSeconds = 1200; // seconds of the game's clock after which a wait fails
constexpr double kFrameSeconds = 1.0 / 60, kIdleFrameSeconds = 1.0 / 20;

Program::Options OffscreenOptions(uint64_t seed, std::string pictureFolder) {
    return {.offscreen = true, .speed = 0, .seed = seed, .pictures = std::move(pictureFolder)};
}

bool IsScopeUp() {
    const Ref<Role> hunter = Player::player ? Player::player->role : nullptr;
    return hunter && (hunter->ContainBuff(BuffID::GunAim) || hunter->ContainBuff(BuffID::HuntGunFire));
}

int LatestScore(int mission) {
    auto levelScores =
        Table<HunterPlayerLevelScoreData>().Where([=](const auto& row) { return row.MissionID == mission; });
    return levelScores ? Util::ToInt(Util::Split(levelScores->Scores, '_').back()) : 0;
}

} // namespace

void RivalTurnTimes::Add(int node, double seconds, bool isIdle) {
    secondsByNode[node] += seconds;
    idleSeconds += isIdle ? seconds : 0;
    currentIdleSeconds_ = isIdle ? currentIdleSeconds_ + seconds : 0;
    longestIdleSeconds = std::max(longestIdleSeconds, currentIdleSeconds_);
}

HuntRunner::HuntRunner(uint64_t seed, std::string pictureFolder)
    : game_({.desk = true, .run = OffscreenOptions(seed, std::move(pictureFolder))}) {
    ToMainScreen();
}

void HuntRunner::WaitUntil(const std::function<bool()>& isOver, const char* activity) {
    const double endTime = Time::realTime + kMaxWaitSeconds;
    while (!isOver()) {
        const bool isScopeUp = IsScopeUp();
        // Only aiming needs every frame.
        game_.program.runtime.Step(isScopeUp ? kFrameSeconds : kIdleFrameSeconds);
        auto* clock = Battle().clock;
        if (clock && clock->timeClock->isActive && !game::Hunt().IsPlayerRound)
            rivalTurnTimes_.Add(game::Hunt().CurNodeIndex, Time::realDt, !isScopeUp);
        if (Time::realTime > endTime)
            throw std::runtime_error(std::string(activity) + " takes longer than 20 minutes");
    }
}

void HuntRunner::Wait(double seconds) {
    const double endTime = Time::realTime + seconds;
    WaitUntil([&] { return Time::realTime >= endTime; }, "a pause");
}

void HuntRunner::TapNode(const char* nodePath) {
    Script script = Script::Parse(std::string("tap ") + nodePath, "hunts");
    RoutineHandle tapRoutine = Routines::Current().StartFree(script.Play(game_.program));
    WaitUntil([&] { return !tapRoutine.Running(); }, nodePath);
}

void HuntRunner::Film(float intervalSeconds) {
    Routines::Current().StartFree(TakeScopePictures(game_.program, intervalSeconds));
}

Routine HuntRunner::TakeScopePictures(Program& program, float intervalSeconds) {
    for (int pictureNumber = 0;; co_await RealSeconds(intervalSeconds)) {
        if (!IsScopeUp()) continue;
        const char* hunterName = game::Hunt().IsPlayerRound ? "player" : "rival";
        co_await program.TakePicture(fmt::format("{:04}-{}", pictureNumber++, hunterName));
    }
}

void HuntRunner::GrantRifle(int id, int level) {
    HunterWeaponSystem& arsenal = Rifles();
    const HunterWeaponInfo* rifle = arsenal.GetWeapon(id);
    if (!rifle) throw std::runtime_error("there is no rifle " + std::to_string(id));
    arsenal.UpdateHunterWeaponDebris(id, 10'000);
    if (!arsenal.IsHaveWeapon(id)) arsenal.HunterUnlockWeapon(id);
    while (rifle->Level < level) {
        const int previousLevel = rifle->Level;
        arsenal.HunterWeaponLevelUp(id, 0, 0);
        if (rifle->Level == previousLevel) break; // the highest level
    }
}

std::vector<RivalPlay> HuntRunner::RivalPlays(int mission) {
    std::vector<RivalPlay> plays;
    for (const ScoreFileInfo& playInfo : LoadScoreMapping(mission, game::Hunt().AiPaths)) {
        std::map<int, BattleRecoderInfo> turnsByNode;
        RoutineHandle loadRoutine =
            Routines::Current().StartFree(LoadTurns(mission, playInfo.FM, turnsByNode));
        WaitUntil([&] { return !loadRoutine.Running(); }, "loading a play of the rival");
        RivalPlay play{.listedScore = playInfo.S};
        for (const auto& [node, turn] : turnsByNode) play.score += turn.Score;
        plays.push_back(play);
    }
    return plays;
}

HuntResult HuntRunner::Hunt(const HuntPlan& plan) {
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
    const int killsBefore = player.KillPreyCount, heartsBefore = player.HeartKillCount,
              brainsBefore = player.HeadKillCount;

    auto testLevel = std::make_shared<TestLevelData>();
    testLevel->IsTest = plan.mission != 0;
    testLevel->LevelID = plan.mission;
    BattleHuntController& hunt = game::Hunt();
    hunt.InitHuntingGround(ground);
    // After a hunt, a window about a better place or a new tier may open. It would cover the way into the
    // next hunt.
    Wait(1);
    UIController::Instance().CloseAllShownWin(false);
    UIController::Instance().OpenWin(WinName::HudUI_Hunt_GameStartPanel, OpenFlag::Ignore,
                                     RivalSearch{ground, testLevel});
    rivalTurnTimes_ = {};
    const double startTime = Time::realTime;
    const BattleController& battle = BattleController::Instance();
    WaitUntil([&] { return battle.GameStation == GameStation::Battle; }, "the start of the hunt");
    std::vector<int> turnScores(hunt.AiPaths.size()), rivalTurnScores(turnScores);
    if (auto* recorder = battle.GetCtrl<BattleHuntRecoder>())
        recorder->SaveData = [&](const BattleRecoderInfo& turn) {
            turnScores.at(static_cast<size_t>(turn.NodeID)) = turn.Score;
            if (plan.onPlayerTurn) plan.onPlayerTurn(turn);
        };

    Hunter hunter(plan.hunter, plan.skill);
    hunter.LimitWait(plan.maxSecondsToLift);
    hunter.LimitAim(plan.maxSecondsToAim);
    hunter.SetSlide(plan.slide * (RootCanvas::Height * 16 / 9 / 1280));
    RoutineHandle huntRoutine = Routines::Current().StartFree(hunter.TakeTurns());
    WaitUntil([&] { return !huntRoutine.Running(); }, "the hunt");
    int rivalScore = 0;
    for (const auto& [node, turn] : hunt.AiDatas)
        rivalScore += rivalTurnScores.at(static_cast<size_t>(node)) = turn.Score;
    const bool playerHadLastTurn = hunt.IsPlayerRound;
    const int mission = hunt.m_mission->missionID;
    TapNode("BattleEndPanel/CloseBtn");
    TapNode("GmaeFinalPanel/CloseClick");
    WaitUntil([&] { return battle.GameStation == GameStation::UI; }, "the return to the main screen");
    return {.result = hunt.PlayerBattleResult,
            .rivalWasToWin = hunt.IsRobotToWin,
            .seconds = Time::realTime - startTime,
            .score = LatestScore(mission),
            .rivalScore = rivalScore,
            .rivalTarget = hunt.RobotTarget,
            .mission = mission,
            .turnScores = turnScores,
            .rivalTurnScores = rivalTurnScores,
            .playerHadLastTurn = playerHadLastTurn,
            .rivalTurnTimes = rivalTurnTimes_,
            .kills = player.KillPreyCount - killsBefore,
            .hearts = player.HeartKillCount - heartsBefore,
            .brains = player.HeadKillCount - brainsBefore};
}
