// Whole matches on the real grounds, without drawing. `FakeHud` decides what is hit.
#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>

#include "engine/assets/AddPackage.h"
#include "engine/assets/Package.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/reflect/Json.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/Settlement.h"
#include "game/core/GamePlay.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/HuntingTables.h"
#include "game/duel/match/BattleHuntTaskCtrl.h"
#include "game/duel/robot/BattleHuntRecoder.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/Player.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/time/Timer.h"
#include "game/ui/windows/UIController.h"
#include "game/world/ChapterController.h"
#include "game/world/SceneController.h"
#include "game/world/animals/AIBase.h"
#include "tests/battle/FakeHud.h"
#include "tests/data/DiskWaits.h"
#include "tools/src/shared/RealGame.h"

using namespace game;
namespace fs = std::filesystem;

REGISTER_COMPONENT(FakeHud)

namespace {

// Replaces the window that opens before a match: the prey list with the dice, or the tutorial's instructions.
// Closes at once.
class FakeTips : public UIViewBase {
  public:
    void OnOpenComplete() override {
        Hunt().SetIsPlayerRound(Hunt().IsPlayerRound);
        CloseSelf();
    }
    void OnPhysicalBack() override {}
    REFLECT(FakeTips, UIViewBase)
};
REGISTER_COMPONENT(FakeTips)

// The whole game on a fresh device, with `FakeHud` and `FakeTips` in place of the real windows.
class MatchTest : public testing::Test {
  protected:
    MatchTest() { FakeHud::ResetAll(); }
    UIController& Windows() { return UIController::Instance(); }

    void Start(bool isTutorial) {
        game_.reset();
        game_.emplace(RealGame::Options{.folder = folder_.path + "/data"});
        runtime_ = &game_->program.runtime;
        ASSERT_TRUE(AddPackage(CreateFakesPackage()));
        if (!isTutorial) CultivateSystem::Instance().hunterGuideSystam->GuideEnd();
        FakeHud::calls.clear();
        FakeHud::isTutorial = isTutorial;
        auto& nodes = ChapterController::Instance().FindMission(10102)->levelData()->nodeInfos;
        nodes.at(0).aiInfo.aiItems.resize(2); // other animals may have been added to these levels
        nodes.at(1).aiInfo.aiItems.resize(1);
    }
    void Enter(int mission) { Hunt().EnterBattle(*ChapterController::Instance().FindMission(mission)); }

    template <class F>
    bool Until(F&& isOver, double seconds = 600) {
        for (double endTime = Time::realTime + seconds; !isOver() && Time::realTime < endTime;) {
            PullTheTrigger();
            runtime_->Step();
        }
        return isOver();
    }
    bool IsHome() {
        return Windows().currentUI() && Windows().currentUI()->winName() == WinName::HunterMainUI;
    }

    // The player shoots whenever the rifle is ready.
    void PullTheTrigger() {
        auto* playerCtrl = Battle().player;
        auto hud = Windows().GetView<FakeHud>(WinName::HudUI);
        if (!playerCtrl || !playerCtrl->canBeControl || !hud) return;
        hud->OnDragDown({}, false);
        hud->OnDragUp({}, false);
    }

  private:
    std::string CreateFakesPackage() const { // creates a package with the fake windows
        const std::string folder = folder_.path + "/fakes";
        fs::create_directories(folder);
        Manifest manifest;
        for (const auto& [windowName, viewClass] : {std::pair("HudUI_Hunt", "FakeHud"),
                                                    {"HuntUI_GameTipsPanel", "FakeTips"},
                                                    {"HunterGuideInBattle", "FakeTips"}}) {
            std::ofstream(folder + "/" + windowName)
                << R"({"rect": {}, "components": [{"type": ")" << viewClass << R"("}]})";
            manifest.files.push_back({"Assets/HotRes/UI/" + std::string(windowName) + ".json",
                                      "template",
                                      windowName,
                                      "",
                                      "",
                                      1,
                                      {}});
        }
        std::ofstream(folder + "/manifest.json") << ToJsonText(manifest);
        return folder;
    }

    const TemporaryFolder folder_;
    std::optional<RealGame> game_;

  protected:
    Runtime* runtime_ = nullptr;
};

std::vector<Ref<AIBase>>& Animals() {
    return Hunt().animals->CurrentNodeAIs;
}

HuntShootScore Kill(AIBase& animal, E_BodyPort part) {
    animal.ChangeHp(animal.hp);
    return {.Score = 100,
            .ScorePrecision = 20,
            .BodyPart = part,
            .IsKilled = true,
            .PreyId = animal.ID(),
            .Ai = &animal};
}

// Kills the next animal that is alive.
std::optional<HuntShootScore> KillNext(E_BodyPort part) {
    for (const Ref<AIBase>& animal : Animals())
        if (!animal->isDead()) return Kill(*animal, part);
    return std::nullopt;
}

TEST_F(MatchTest, PlaysAllRoundsAndLeavesNothingBehind) {
    Start(false);
    int roundsWithRifleReset = 0; // rounds that began with the rifle in its initial position
    FakeHud::onTouchEnd = [&roundsWithRifleReset](bool isAi) -> std::optional<HuntShootScore> {
        if (isAi) return std::nullopt;
        Transform& rifle = *Player::player->role->gun->gunView->transform;
        if (roundsWithRifleReset == Hunt().CurNodeIndex)
            roundsWithRifleReset += Angle(rifle.LocalRotation(), FromEuler({90, 0, 0})) < 0.1f;
        rifle.SetLocalEulerAngles({70, 5, 0});
        return KillNext(E_BodyPort::Heart);
    };
    Hunt().IsPlayerRound = true;
    LogCapture log;
    Enter(10102); // two animals in the first round, one in the second
    ASSERT_TRUE(Until([&] { return !FakeHud::calls.empty(); }));
    ASSERT_TRUE(Until([&] { return IsHome(); })) << testing::PrintToString(FakeHud::calls);
    EXPECT_EQ(FakeHud::calls, (std::vector<std::string>{
                                  "Normal 0", "hit: OnRedKill", "hit: Kill", "round end Player",
                                  "RoleSwitch 0", "round end AI", "NodeStart 1", "hit: OnRedKill",
                                  "round end Player", "RoleSwitch 1", "round end AI", "match end after 2"}));
    EXPECT_EQ(roundsWithRifleReset, 2);
    EXPECT_EQ(log.Errors(), 0) << log.Text();

    runtime_->Run(5); // time for anything that wrongly outlived the match
    EXPECT_EQ(Time::scale, 1);
    EXPECT_FALSE(Hunt().clock);
    EXPECT_FALSE(Player::player->role);
    EXPECT_FALSE(SceneController::Instance().CurrentScene);
}

// A player who quits on the first page of the result keeps the prize.
TEST_F(MatchTest, IsSettledWhenItsResultOpens) {
    Start(false);
    FakeHud::onTouchEnd = [](bool isAi) { return isAi ? std::nullopt : KillNext(E_BodyPort::Heart); };
    HunterPlayerData& hunter = *Table<HunterPlayerData>().Where();
    const auto ground = Row<HuntingGround>(1);
    Hunt().InitHuntingGround(ground);
    Hunt().IsPlayerRound = true;
    const int64_t goldBefore = hunter.HunterCurrency;
    const int scoreBefore = hunter.HunterScore;
    ChargeMatch(*ground);
    Enter(10102);
    ASSERT_TRUE(Until([] { return !FakeHud::calls.empty(); }));
    const int waitsBefore = diskWaits;
    ASSERT_TRUE(Until([] { return FakeHud::calls.back() == "match end after 2"; }));
    EXPECT_EQ(diskWaits, waitsBefore) << "waiting for the disk would freeze the picture";
    EXPECT_EQ(hunter.HunterCurrency, goldBefore - ground->EntranceCost + ground->Award);
    EXPECT_EQ(hunter.HunterScore, scoreBefore + ground->GetScore);
    EXPECT_GT(Hunt().GameFinaShowChestId, 0);
}

// Each round ends in a different way, and all callbacks are called late and twice.
TEST_F(MatchTest, ATurnEndsOnlyOnceWhateverHappensTogether) {
    Start(false);
    FakeHud::runCallback = [](std::function<void()> onDone) {
        for (float seconds : {2.0f, 2.5f}) After(seconds, Clock::Real, onDone);
    };
    bool isBulletFlying = false;
    std::vector<BattleRecoderInfo> recordedTurns;
    FakeHud::onTouchEnd = [&](bool) -> std::optional<HuntShootScore> {
        SniperGunHunt& rifle = *Player::player->role->HuntRifle();
        if (rifle.currentBulletCount == 0) return std::nullopt;
        if (Hunt().CurNodeIndex == 0) {
            rifle.currentBulletCount = 0;
            Hunt().GetCtrl<BattleHuntRecoder>()->SaveData = [&](const auto& turn) {
                recordedTurns.push_back(turn);
            };
            return HuntShootScore{};
        }
        auto hud = Windows().GetView<FakeHud>(WinName::HudUI);
        hud->OnRecordDragDown.Raise({});
        hud->OnRecordDragFire.Raise({});
        isBulletFlying = rifle.IsBulletFly = true;
        return std::nullopt;
    };
    Hunt().IsPlayerRound = true;
    Enter(10102);
    ASSERT_TRUE(Until([&] { return isBulletFlying; })) << testing::PrintToString(FakeHud::calls);
    FakeHud::onTouchEnd = nullptr;
    const auto clock = Hunt().clock->timeClock;
    ASSERT_TRUE(Until([&] { return clock->remainTime <= 0; }));
    // A cancelled touch must stay in the recording while its bullet is flying.
    Windows().GetView<FakeHud>(WinName::HudUI)->OnRecordDragCancle.Raise({});
    runtime_->Run(3);
    EXPECT_EQ(FakeHud::calls.back(), "NodeStart 1"); // the clock waits for the bullet
    Player::player->role->HuntRifle()->IsBulletFly = false;
    Hunt().OnBulletResult({}, {}, nullptr);
    ASSERT_TRUE(Until([&] { return IsHome(); }));
    EXPECT_EQ(FakeHud::calls,
              (std::vector<std::string>{"Normal 0", "no bullets", "round end Player", "RoleSwitch 0",
                                        "round end AI", "NodeStart 1", "round end Player", "RoleSwitch 1",
                                        "round end AI", "match end after 2"}));
    ASSERT_EQ(recordedTurns.size(), 1u);
    ASSERT_EQ(recordedTurns[0].ShootInfos.size(), 1u);
    EXPECT_TRUE(recordedTurns[0].ShootInfos[0].IsShoot)
        << "the shot counts, although the time ran out during its flight";
}

// The rival begins. Its recorded turn has one touch, on the first animal.
void BeginRivalsTurn(bool isShot, double releaseSeconds) {
    Mission& mission = *ChapterController::Instance().FindMission(10101);
    const auto& animal = mission.levelData()->nodeInfos[0].aiInfo.aiItems[0];
    BattleRecoderInfo turn{.ScreenWidth = 1280, .ScreenHeight = 720, .CalcInfos = {{}}};
    turn.ShootInfos = {{.AIID = animal.ID,
                        .PathName = animal.PathName[0],
                        .IsShoot = isShot,
                        .FOV = 1.5f,
                        .Operate = {{0, 0, 0}, {releaseSeconds, 0, 0}}}};
    Hunt().AiDatas = {{0, turn}};
    Hunt().IsPlayerRound = false;
    Hunt().EnterBattle(mission);
}

TEST_F(MatchTest, TheRivalsTurnEndsWithItsLastShot) {
    Start(false);
    FakeHud::onTouchEnd = [](bool isAi) { return isAi ? std::optional(HuntShootScore()) : std::nullopt; };
    BeginRivalsTurn(true, 2);
    ASSERT_TRUE(Until([] { return !FakeHud::calls.empty() && FakeHud::calls.back() == "round end AI"; }));
    EXPECT_GT(Hunt().clock->timeClock->remainTime, 30) << "the turn must end before its time is up";
}

TEST_F(MatchTest, ThePlayerShootsWithTheirOwnRifleAfterTheRival) {
    Start(false);
    constexpr int kPlayersRifle = 629901; // the rival has the base rifle
    Rifles().EquipWeapon(kPlayersRifle);
    FakeHud::onTouchEnd = [](bool isAi) { return isAi ? std::optional(HuntShootScore()) : std::nullopt; };
    BeginRivalsTurn(true, 2);
    ASSERT_TRUE(Until([] { return !FakeHud::calls.empty() && FakeHud::calls.back() == "RoleSwitch 0"; }));
    const SniperGunHunt& rifle = *Player::player->role->HuntRifle();
    EXPECT_EQ(rifle.HunterWeaponInfo.WeaponId, kPlayersRifle);
    EXPECT_EQ(rifle.HuntBullet->Speed, rifle.HunterWeaponInfo.HunterWeaponUpgrade->speed);
}

TEST_F(MatchTest, TheRivalDoesntShootBeforeItsScopeIsOpen) {
    Start(false);
    bool hasReleased = false;
    FakeHud::onTouchEnd = [&](bool isAi) {
        hasReleased |= isAi;
        return std::optional<HuntShootScore>();
    };
    BeginRivalsTurn(true, 0.1); // less time than the scope needs to open, as after a long frame
    ASSERT_TRUE(Until([] { return !FakeHud::calls.empty() && !Animals().empty(); }));
    Role& hunter = *Player::player->role;
    hunter.AddBuff(BuffID::GunOpenAim);
    runtime_->Run(3);
    EXPECT_FALSE(hasReleased);
    hunter.RemoveBuff(BuffID::GunOpenAim);
    runtime_->Run(1);
    EXPECT_TRUE(hasReleased);
}

TEST_F(MatchTest, TheRivalZoomsLikeTheRecordedPlayer) {
    Start(false);
    BeginRivalsTurn(false, 60);
    ASSERT_TRUE(Until([&] { return !FakeHud::calls.empty() && !Animals().empty(); }));
    Role& hunter = *Player::player->role;
    const float& shownFov = PlayerCameraCtrl::Instance()->environCamera->camera->fieldOfView;
    hunter.gun->OpenScope(3, 0); // the zoom of the rival's own rifle
    runtime_->Run(1);
    EXPECT_FLOAT_EQ(shownFov, 1.5f);
    hunter.AddBuff(BuffID::HuntGunFire);
    hunter.gun->LookCloser(60); // the zoom on a hit
    runtime_->Run(1);
    EXPECT_FLOAT_EQ(shownFov, 1);
}

TEST_F(MatchTest, TheTutorialStartsOverIfTheGameWasClosed) {
    Start(true);
    FakeHud::onTouchEnd = [](bool) { return KillNext(E_BodyPort::Brain); };
    Windows().GetView<UIViewBase>(WinName::HunterGuideStart)->CloseSelf();
    Enter(10001);
    ASSERT_TRUE(Until([&] { return !FakeHud::calls.empty(); }));

    Start(true); // the game was closed during the first turn
    EXPECT_EQ(Windows().currentUI()->winName(), WinName::HunterGuideStart);
    Enter(10001);
    ASSERT_TRUE(Until([&] { return IsHome(); }));
    EXPECT_EQ(FakeHud::calls, (std::vector<std::string>{"Normal 0", "hit: OnRedKill", "round end Player"}));
}

TEST_F(MatchTest, AnAnimalWithoutARouteIsLeftOutAndTheHuntContinues) {
    Start(false);
    FakeHud::onTouchEnd = [](bool isAi) { return isAi ? std::nullopt : KillNext(E_BodyPort::Lung); };
    Hunt().IsPlayerRound = true;
    auto& nodes = ChapterController::Instance().FindMission(10102)->levelData()->nodeInfos;
    nodes[0].aiInfo.aiItems[0].PathName = {"nowhere"};
    // The only animal of the second round is missing, so the clock ends the player's turn.
    nodes[1].aiInfo.aiItems[0].PathName = {"nowhere"};
    LogCapture log;
    Enter(10102);
    ASSERT_TRUE(Until([&] { return IsHome(); }));
    EXPECT_TRUE(log.Has("10102.json: animal UID")) << log.Text();
    EXPECT_EQ(std::ranges::count(FakeHud::calls, "hit: OnYellowKill"), 1);
    EXPECT_EQ(FakeHud::calls.back(), "match end after 2");
}

TEST_F(MatchTest, TheClockDoesNothingOnceTheGroundIsUnloaded) {
    Start(false);
    Hunt().IsPlayerRound = true;
    Enter(10102);
    ASSERT_TRUE(Until([] { return Hunt().clock && Hunt().clock->timeClock->remainTime > 1; }));
    const auto clock = Hunt().clock->timeClock;
    SceneController::Instance().CurrentScene->UnLoad();
    ASSERT_TRUE(Until([] { return !Hunt().clock; }, 10));
    EXPECT_TRUE(Until([&] { return clock->remainTime <= 0; }, 100));
    EXPECT_EQ(FakeHud::calls, std::vector<std::string>{"Normal 0"});
}

TEST_F(MatchTest, AStepThatHangsIsLogged) {
    Start(false);
    FakeHud::runCallback = [](std::function<void()>) {};
    LogCapture log;
    Enter(10101);
    ASSERT_TRUE(Until([&] { return !FakeHud::calls.empty(); }));
    runtime_->Run(9);
    EXPECT_FALSE(log.Has("still waits"));
    runtime_->Run(2);
    EXPECT_TRUE(log.Has("the hunt still waits for its step HuntOpenHUDUI"));
}

TEST_F(MatchTest, AMissionThatCantStartIsRefusedBeforeThePlayerPays) {
    Start(false);
    Mission& mission = *ChapterController::Instance().FindMission(10101);
    LevelInfo& level = *mission.levelData();
    LogCapture log;
    EXPECT_TRUE(Hunt().CanEnterBattle(mission));
    const SceneName realGround = std::exchange(level.sceneName, SceneName::Miami);
    EXPECT_FALSE(Hunt().CanEnterBattle(mission));
    EXPECT_TRUE(log.Has("mission 10101 can't be hunted: there is no ground Miami"));
    level.sceneName = realGround;
    level.nodeInfos.clear();
    EXPECT_FALSE(Hunt().CanEnterBattle(mission));
    Hunt().EnterBattle(mission);
    runtime_->Run(2);
    EXPECT_TRUE(IsHome() || Windows().currentUI()->winName() == WinName::HunterGuideStart);
}

TEST_F(MatchTest, AGroundThatCantLoadLeadsBackToTheMainScreen) {
    Start(false);
    const TemporaryFolder folder;
    Manifest manifest;
    manifest.files = {{"Assets/HotRes/Models/Hunt02.glb", "model", "broken", "", "", 1, {}}};
    std::ofstream(folder.path + "/broken") << "?";
    std::ofstream(folder.path + "/manifest.json") << ToJsonText(manifest);
    ASSERT_TRUE(AddPackage(folder.path));
    Enter(10201);
    auto gameStation = [] { return BattleController::Instance().GameStation; };
    EXPECT_EQ(gameStation(), GameStation::Loading);
    ASSERT_TRUE(Until([&] { return gameStation() != GameStation::Loading; }, 30));
    EXPECT_EQ(gameStation(), GameStation::UI);
    EXPECT_EQ(FakeHud::calls, std::vector<std::string>());
}

TEST(ShotsOfATurn, AreRatedByTheLastShotAndTheNumberOfShots) {
    using enum E_ShootEvaluate;
    auto shot = [](E_BodyPort part, bool isKill) {
        return HuntShootScore{.BodyPart = part, .IsKilled = isKill};
    };
    const struct {
        std::vector<HuntShootScore> shots;
        E_ShootEvaluate rating;
    } cases[] = {{{}, Miss},
                 {{shot(E_BodyPort::Heart, false)}, Hurt},
                 {{shot(E_BodyPort::Body, false), shot(E_BodyPort::Brain, true)}, Kill},
                 {{shot(E_BodyPort::Brain, true)}, OnRedKill},
                 {{shot(E_BodyPort::Lung, true)}, OnYellowKill},
                 {{shot(E_BodyPort::Body, true)}, Kill}};
    for (const auto& [shots, rating] : cases)
        EXPECT_EQ(BattleHuntTaskCtrl::GetShootEvaluate(shots), rating) << shots.size();
}

} // namespace
