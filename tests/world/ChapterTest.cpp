#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/data/config/ConfigTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterMissionController.h"
#include "game/player/HunterPlayer.h"
#include "game/player/PlayerOtherModes.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/spare/world/WeaponAdvice.h"
#include "game/ui/WindowEvents.h"
#include "game/world/ChapterController.h"
#include "game/world/WorldEvents.h"
#include "game/world/levels/HuntMode.h"
#include "tests/data/Profile.h"

using namespace game;

namespace {

// The game's chapters. The second one has three more main missions, with the IDs 1, 2 and 3.
struct ChapterTest : testing::Test {
    ChapterTest() { Start(); }
    void Start() {
        profile.Start();
        for (int number : {1, 2, 3}) AddMission(102, ModeType::Main, number);
        auto& systems = CultivateSystem::Instance();
        systems.weaponSystem = std::make_unique<WeaponSystem>();
        systems.hunterWeaponSystem = std::make_unique<HunterWeaponSystem>(*systems.weaponSystem);
        Chapters().Init({});
    }
    static MissionData& AddMission(int chapter, ModeType mode, int number) {
        auto row = std::make_shared<MissionData>();
        row->chapterID = chapter;
        row->playMode = static_cast<int>(mode);
        row->missionID = number;
        row->previousMission = number == 1 ? "0" : "1";
        row->weaponType = "SniperHunt_rifle_Blowpipe";
        Table<MissionData>().tableList().push_back(row);
        return *row;
    }
    static ChapterController& Chapters() { return ChapterController::Instance(); }
    static Mission& GetMission(int number) { return *Chapters().FindMission(number); }
    static std::vector<int> Stations() {
        return {static_cast<int>(GetMission(1).station), static_cast<int>(GetMission(2).station),
                static_cast<int>(GetMission(3).station)};
    }

    Profile profile;
};

TEST_F(ChapterTest, SixChaptersCanBePlayedAndHoldTheirMissions) {
    ASSERT_EQ(Chapters().chapters.size(), 7u);
    EXPECT_EQ(Chapters().GetNearestChapter(), Chapters().GetChapterByIndex(6));
    EXPECT_FALSE(Chapters().GetChapter(107)->made);
    EXPECT_EQ(Chapters().GetNextChapter(Chapters().GetChapter(107)), nullptr);
    EXPECT_EQ(Chapters().currentChapter, nullptr);
    EXPECT_EQ(Chapters().FindMission(7), nullptr);
    const Chapter& firstChapter = *Chapters().GetChapterByIndex(1);
    ASSERT_FALSE(firstChapter.missionWeapon.empty());
    EXPECT_EQ(Chapters().GetWeaponChpater(*firstChapter.missionWeapon.front()), &firstChapter);

    AddMission(103, ModeType::PrecisionKill, 4);
    AddMission(103, ModeType::Main, 5);
    ChapterData row = *Row<ChapterData>(103);
    row.rewardMode1 = static_cast<int>(ModeType::BloodyBattle);
    row.rewardMode2 = static_cast<int>(ModeType::Reward);
    Chapter chapter(row, true);
    EXPECT_EQ(chapter.GetMode(ModeType::PrecisionKill), nullptr);
    EXPECT_EQ(chapter.GetMode(ModeType::Main)->missionList.size(), 1u);
    EXPECT_FALSE(chapter.BloodyBattleLock || chapter.rewardBattleLock);
    EXPECT_TRUE(chapter.MultipleHitsBattleLock && chapter.SneakINBattleLock && chapter.PrecisionKillLock);
}

TEST_F(ChapterTest, SelectingRaisesEventsInOrder) {
    std::string events;
    auto recordEvent = [&](const std::string& event) { events += event + " "; };
    Chapters().onSelectChapter.Add(
        [&](Chapter* chapter) { recordEvent("chapter" + std::to_string(chapter->index)); });
    Chapters().onSelectMission.Add([&](Chapter*, PlayMode*, Mission* mission) {
        recordEvent(mission ? "mission" + std::to_string(mission->missionID) : "nomission");
    });
    Chapters().onChapterComplete.Add(
        [&](Chapter* completedChapter) { recordEvent("left" + std::to_string(completedChapter->index)); });
    EventCenter::GetEvent(ConstKey::Event_OnSelectLevel)->Register([&](Ref<Mission>) {
        recordEvent("level");
    });
    EventCenter::GetEvent(ConstKey::Event_EnterLevelSelect)->Register([&] { recordEvent("enter"); });
    EventCenter::GetEvent(ConstKey::Event_SelectChapter)->Register([&](int id) {
        recordEvent(std::to_string(id));
    });
    EventCenter::GetEvent(ConstKey::Event_OnChapterComplete)->Register([&](int index) {
        recordEvent("complete" + std::to_string(index));
    });
    auto eventsDuring = [&](auto&& action) {
        events.clear();
        action();
        return events;
    };
    EXPECT_EQ(eventsDuring([] { Chapters().SelectNextChapter(); }), "");
    EXPECT_EQ(eventsDuring([] { Chapters().SelectChapter(101, true); }), "mission100101 chapter1 ");
    EXPECT_EQ(eventsDuring([] { Chapters().SelectPreviousChapter(); }), "");
    EXPECT_EQ(eventsDuring([] { Chapters().SelectNextChapter(); }), "chapter2 mission1 level enter 102 ");
    EXPECT_EQ(eventsDuring([] { Chapters().SelectNextMission(false); }), "mission2 level ");
    EXPECT_EQ(eventsDuring([] { Chapters().SelectMission(&GetMission(3)); }), "mission3 level ");
    EXPECT_EQ(eventsDuring([] { Chapters().SelectNextMission(false); }), "");
    EXPECT_EQ(eventsDuring([] { Chapters().OnChapterComplete(); }), "complete2 left2 ");
    EXPECT_EQ(eventsDuring([] { Chapters().SelectPreviousChapter(); }), "mission3 chapter2 level enter 102 ");
    EXPECT_EQ(eventsDuring([] {
                  Chapters().SelectChapter(107, true);
                  Chapters().OnChapterComplete();
              }),
              "nomission chapter7 complete6 left7 "); // the last chapter stays selected
    EXPECT_EQ(eventsDuring([] { Chapters().ResetCurrentChapter(); }), "nomission chapter6 level enter 106 ");
    EXPECT_EQ(eventsDuring([] { Chapters().SelectMode(ModeType::Reward); }), "")
        << "the chapter has no such mode";
    Chapters().SelectChapter(102, true);
    EXPECT_EQ(eventsDuring([] { Chapters().SelectMode(ModeType::Main); }), "mission3 level ");
}

TEST_F(ChapterTest, ProgressIsSaved) {
    EXPECT_EQ(Stations(), (std::vector{2, 1, 1}));
    int completions = 0;
    EventCenter::GetEvent(ConstKey::Newbie_PassMission)->Register([&](ModeType mode) {
        completions += mode == ModeType::Main;
    });
    GetMission(1).Complete({{TaskID::LevelComplete, "3"}, {TaskID::NTimeVictory, "60"}});
    GetMission(1).Complete({{TaskID::KillKeyAI, "1"}}); // a worse attempt
    EXPECT_EQ(completions, 1);
    GetMission(2).UnlockMission();
    GetMission(2).FailResult();
    GetMission(3).FailResult(); // still locked, so nothing is saved
    for (int times : {1, 2}) {
        GetMission(1).mode.SaveModeMissionPassedTime();
        EXPECT_EQ(GetMission(1).mode.levelPassTimes, times);
    }
    EXPECT_EQ(GetMission(1).mode.currentMission, &GetMission(2));

    Start();
    EXPECT_EQ(Stations(), (std::vector{3, 2, 1}));
    EXPECT_EQ(GetMission(1).GetCompleteTaskIDsSavedStr() + "|" + GetMission(1).GetCompleteTaskParasSavedStr(),
              "21_14|3_60");
    EXPECT_TRUE(GetMission(2).ADSSkip());
    EXPECT_FALSE(GetMission(3).adsSkip);
    EXPECT_EQ(GetMission(1).mode.levelPassTimes, 2);
    EXPECT_EQ(GetMission(1).mode.currentMission, &GetMission(2));
    EXPECT_FALSE(
        Table<PlayerProgressData>().Where([](const PlayerProgressData& row) { return row.missionID == 3; }));
}

TEST_F(ChapterTest, ATaskWithoutAParameterDoesntShiftTheOthers) {
    GetMission(1).Complete({{TaskID::LevelComplete, ""}, {TaskID::NTimeVictory, "60"}});
    Start();
    EXPECT_EQ(GetMission(1).completeTaskParas, (std::vector<std::string>{"", "60"}));
}

TEST_F(ChapterTest, AMissionCanBeReplacedByOneWithTheSameID) {
    Mission& oldMission = GetMission(1);
    ASSERT_EQ(oldMission.mode.currentMission, &oldMission);
    auto replacement = std::make_unique<Mission>(oldMission.mode, oldMission.missionData, oldMission.index);
    Mission* newMission = replacement.get();
    Chapter& chapter = oldMission.chapter;
    chapter.RefMissionData(std::move(replacement));
    EXPECT_EQ(&GetMission(1), newMission);
    EXPECT_EQ(newMission->mode.currentMission, newMission);
    auto unrelatedRow = std::make_shared<MissionData>(*newMission->missionData);
    unrelatedRow->missionID = 4;
    chapter.RefMissionData(std::make_unique<Mission>(newMission->mode, unrelatedRow, 4));
    EXPECT_EQ(newMission->mode.missionList.size(), 3u);
    EXPECT_FALSE(Chapters().FindMission(4));
}

TEST_F(ChapterTest, DamagedTasksOnlyLoseTheTasks) {
    PlayerProgressData row;
    row.missionID = 2;
    row.station = static_cast<int>(MissionStation::Complete);
    row.completeTaskIDs = "21_x";
    row.completeTaskParas = "3_4";
    Table<PlayerProgressData>().Insert(row);
    LogCapture log;
    Start();
    EXPECT_EQ(GetMission(2).station, MissionStation::Complete);
    EXPECT_EQ(GetMission(2).GetCompleteTaskIDsSavedStr() + GetMission(2).GetCompleteTaskParasSavedStr(), "");
    EXPECT_TRUE(log.Has("mission 2: its stored tasks are damaged: 21_x")) << log.Text();
}

TEST_F(ChapterTest, AMissionCanBeSkipped) {
    HunterPlayer::Init({});
    const int64_t goldBefore = HunterPlayer::hunterPlayer->HunterGold.ownCount;
    GetMission(1).missionData->gold = 50;
    EXPECT_EQ(GetMission(1).SkipGold(),
              2 * Util::ToInt(Row<Constant>(3)->value2)); // doubled in the second chapter
    EXPECT_EQ(GetMission(1).passedGold(), Util::ToFloat(Row<Constant>(3)->value1));
    GetMission(1).AdsSkipMission();
    GetMission(2).missionData->gold = 7;
    GetMission(2).AdsSkipMainMission();
    EXPECT_EQ(HunterPlayer::hunterPlayer->HunterGold.ownCount, goldBefore + 57);
    EXPECT_EQ(GetMission(2).GetCompleteTaskIDsSavedStr(), "21");
    EXPECT_EQ(Stations(), (std::vector{3, 3, 1}));

    auto& mode = dynamic_cast<HuntMode&>(GetMission(1).mode);
    GetMission(1).ConsoleUnLockMission();
    EXPECT_EQ(mode.GetCurrentMissionIndex(), 0);
    GetMission(1).ConsoleCompleteMission();
    EXPECT_TRUE(GetMission(1).chapter.MissionUnlock(ModeType::Main));
    EXPECT_FALSE(GetMission(1).chapter.MissionUnlock(ModeType::Reward)); // the chapter has no such mode
    Chapters().SelectChapter(102, true);
    GetMission(1).AdsSkipMissionNoMoney();
    EXPECT_EQ(mode.GetCompleteMissionCount(), 3);
    EXPECT_EQ(mode.GetCurrentMissionIndex(), 3);
    EXPECT_TRUE(mode.IsComplete());
}

TEST_F(ChapterTest, AChristmasWinCountsForThePlayer) {
    GetMission(1).missionData->playMode = static_cast<int>(ModeType::Christmas);
    HuntMode christmasMode(*Chapters().GetChapter(102), ModeType::Christmas, {GetMission(1).missionData});
    PlayerOtherModes& player = PlayerOtherModes::Instance();
    player.ChristmasLevel = 13;
    christmasMode.missionList[0]->Complete({});
    EXPECT_EQ(player.ChristmasLevel, 14);
    christmasMode.missionList[0]->Complete({}); // Christmas missions can be repeated
    EXPECT_EQ(player.ChristmasLevel, 0);
    EXPECT_EQ(player.ChristmasBattleWinNum, 2);
}

TEST_F(ChapterTest, BranchMissionsStartOverAfterTheLastOne) {
    std::vector<std::shared_ptr<MissionData>> rows;
    for (int number : {1, 2, 3}) {
        rows.push_back(GetMission(number).missionData);
        rows.back()->playMode = static_cast<int>(ModeType::Reward);
    }
    HuntMode rewardMode(*Chapters().GetChapter(102), ModeType::Reward, rows);
    auto& missions = rewardMode.missionList;
    missions[1]->UnlockMission();
    missions[1]->Complete({});
    missions[2]->Complete({});
    EXPECT_EQ(missions[0]->station, MissionStation::Running);
    EXPECT_EQ(missions[1]->station, MissionStation::Locked);
    EXPECT_EQ(rewardMode.currentMission, missions[0].get());
    missions[1]->UnlockMission();

    HuntMode reloadedMode(*Chapters().GetChapter(102), ModeType::Reward, rows);
    reloadedMode.InitPlayerMode(Table<PlayerProgressData>().tableList());
    EXPECT_EQ(reloadedMode.missionList[1]->station, MissionStation::Running);
    EXPECT_EQ(reloadedMode.missionList[2]->station, MissionStation::Locked);
}

TEST_F(ChapterTest, AMissionRequiresWeaponTypeChapterAndProperties) {
    const WeaponInfo& rifle = Rifles().currentWeapon->weaponInfo;
    MissionData& requirements = *GetMission(1).missionData;
    const MissionData noRequirements = requirements;
    PlayMode& mode = GetMission(1).mode;
    EXPECT_EQ(GetMission(1).needWeapon,
              (std::vector{WeaponType::SniperHunt, WeaponType::Rifle, WeaponType::None}));

    struct Case {
        const char* description;
        void (*addRequirement)(MissionData&, const WeaponInfo&);
        bool isEnough, isEnoughAtBest;
        ModeEnterTip tip;
    };
    const Case cases[] = {
        {"nothing", [](MissionData&, const WeaponInfo&) {}, true, true, ModeEnterTip::Yes},
        {"as much as it has", [](MissionData& m, const WeaponInfo& w) { m.maxArrow = w.GetMaxArrow(); }, true,
         true, ModeEnterTip::Yes},
        {"a larger magazine", [](MissionData& m, const WeaponInfo& w) { m.maxArrow = w.GetMaxArrow() + 1; },
         false, true, ModeEnterTip::Tips},
        {"a quicker reload",
         [](MissionData& m, const WeaponInfo& w) { m.reloadTime = w.GetReloadTime() * 0.9f; }, false, false,
         ModeEnterTip::Tips},
        {"a hair quicker shots",
         [](MissionData& m, const WeaponInfo& w) { m.shotInterval = w.GetShotInterval() - 5e-7f; }, true,
         true, ModeEnterTip::Yes},
        {"too much of all", [](MissionData& m, const WeaponInfo&) { m.damage = 1000000; }, false, false,
         ModeEnterTip::Tips}};
    for (const Case& each : cases) {
        requirements = noRequirements;
        each.addRequirement(requirements, rifle);
        EXPECT_EQ(mode.CanEnterGame(rifle), each.isEnough) << each.description;
        EXPECT_EQ(mode.MaxCanEnterGame(rifle), each.isEnoughAtBest) << each.description;
        EXPECT_EQ(mode.CanEnterGame().tip, each.tip) << each.description;
        EXPECT_EQ(mode.CanEnterGame().MaxWeaponNotSatisfy, !each.isEnoughAtBest) << each.description;
    }
    requirements = noRequirements;
    GetMission(1).needWeapon = {WeaponType::Rifle};
    EXPECT_FALSE(mode.CanEnterGame(rifle));
    EXPECT_EQ(mode.CanEnterGame().tip, ModeEnterTip::No);
    GetMission(1).needWeapon = {WeaponType::None};
    EXPECT_TRUE(mode.CanEnterGame(rifle));
    GetMission(1).needWeapon = {rifle.type};
    EXPECT_EQ(mode.CanEnterGame().tip, ModeEnterTip::Yes);
    WeaponSystem& system = *CultivateSystem::Instance().weaponSystem;
    system.TemporaryEquipWeapon(system.GetWeapon(130101));
    EXPECT_EQ(mode.CanEnterGame().tip, ModeEnterTip::No) << "the player carries a bow";
    GetMission(1).needWeapon = {WeaponType::None};
    rifle.weaponData->unlock_chapter = 7; // a chapter that can't be played yet
    EXPECT_FALSE(mode.CanEnterGame(rifle));
    EXPECT_TRUE(mode.MaxCanEnterGame(rifle)); // no chapter is selected
    Chapters().SelectChapter(102, true);
    EXPECT_FALSE(mode.MaxCanEnterGame(rifle));
}

TEST_F(ChapterTest, ABetterPartCanMeetTheRequirement) {
    WeaponInfo& bow = *CultivateSystem::Instance().weaponSystem->GetWeapon(130101);
    auto currentPart = bow.GetPartInfo(WeaponPartName::Rest, 1),
         betterPart = bow.GetPartInfo(WeaponPartName::Rest, 2);
    ASSERT_GT(betterPart->Properties().stability, currentPart->Properties().stability);
    GetMission(1).missionData->stability = bow.GetStability() + 1;
    EXPECT_FALSE(GetMission(1).mode.JudgeUpdateWeaponPartCanEnterGame(bow, *currentPart, *currentPart));
    EXPECT_TRUE(GetMission(1).mode.JudgeUpdateWeaponPartCanEnterGame(bow, *currentPart, *betterPart));
}

TEST_F(ChapterTest, AdviceFollowsUnmetRequirements) {
    WeaponSystem& system = *CultivateSystem::Instance().weaponSystem;
    WeaponInfo& bow = *system.GetWeapon(130101);
    for (const auto& weapon : system.weaponList) weapon->owenState = OwnState::NoOwend;
    bow.owenState = OwnState::Owend;
    system.SelectWeapon(&bow);
    auto adviseOnPart = [&] {
        WeaponAdvice::RefreshRecommondWeaponPartName(system, bow);
        return system.recommondWeaponPartName;
    };
    EXPECT_EQ(WeaponAdvice::GetCurrentMissionRecommondWeapon(system), nullptr) << "no chapter is selected";
    EXPECT_EQ(adviseOnPart(), WeaponPartName::Body) << "the default";

    Chapters().SelectChapter(102, true);
    Chapters().currentChapter->SelectPlayMode(ModeType::Main);
    GetMission(1).needWeapon = {WeaponType::None};
    EXPECT_EQ(WeaponAdvice::GetCurrentMissionRecommondWeapon(system), &bow);
    GetMission(1).missionData->stability = 1000;
    EXPECT_EQ(WeaponAdvice::GetCurrentMissionRecommondWeapon(system), nullptr);
    EXPECT_EQ(adviseOnPart(), WeaponPartName::Rest);
    GetMission(1).missionData->stability = 0;
    GetMission(1).missionData->damage = 100000;
    EXPECT_EQ(adviseOnPart(), WeaponPartName::Arrow);
    GetMission(1).needWeapon = {WeaponType::SniperHunt};
    EXPECT_EQ(WeaponAdvice::GetRecommondWeaponContentNotOwn(system)->weaponID, 659901);
}

TEST_F(ChapterTest, TheNewestGroundIsTheLastOneWhoseScoreIsPassed) {
    auto& grounds = HunterMissionController::Instance();
    grounds.Init({});
    HunterPlayer::Init({});
    const int secondGroundScore = grounds.HunterMission.at(1)->UnlockScore;
    const int lastGround = static_cast<int>(grounds.HunterMission.size()) - 1;
    for (auto [score, ground] :
         {std::pair(0, 0), {secondGroundScore, 0}, {secondGroundScore + 1, 1}, {10000000, lastGround}}) {
        HunterPlayer::hunterPlayer->HunterScore = score;
        EXPECT_EQ(grounds.GetNewGround(), ground) << score;
    }
}

} // namespace
