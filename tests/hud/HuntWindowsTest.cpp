// Tests all windows of a hunt with made-up records.
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/program/Reach.h"
#include "engine/render/Camera.h"
#include "engine/scene/World.h"
#include "engine/services/Preferences.h"
#include "engine/services/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/painting/CanvasPainter.h"
#include "game/battle/HuntEvents.h"
#include "game/battle/Settlement.h"
#include "game/battle/TestLevelData.h"
#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/TaskTables.h"
#include "game/hud/UIHud_Hunt.h"
#include "game/hud/aim/FreePlace.h"
#include "game/player/Player.h"
#include "game/resources/ResMgr.h"
#include "game/world/role/Buff.h"
#include "tests/hud/HuntStage.h"

using namespace game;

namespace {

// Makes the record of an animal: route, `HuntingPrey` ID, points for kill and precision, verdict, and the
// rings of the shots.
AiHitShootInfo Animal(const std::string& path, int preyId, int killScore, int precisionScore,
                      E_ShootEvaluate verdict, std::vector<float> rings) {
    AiHitShootInfo info{preyId, path, killScore, precisionScore, {}, nullptr, verdict};
    for (float ring : rings)
        info.Scores.push_back({.Score = killScore, .ScorePrecision = precisionScore, .Ring = ring});
    return info;
}

// Draws a picture like that of a kill replay.
std::shared_ptr<RenderTexture> Snapshot(const std::string& animalName) {
    auto tree = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("Animal/" + animalName);
    if (!tree) return nullptr;
    Ref<SceneObject> animal = Instantiate(tree);
    animal->transform->SetPosition({500, 0, 0});
    auto camera = Create("Snapshot")->Add<Camera>();
    camera->SetEnabled(false);
    camera->transform->SetPosition({503.5f, 1.3f, 0});
    camera->transform->SetEulerAngles({0, -90, 0});
    camera->clear = Clear::Solid;
    camera->background = {0.5f, 0.45f, 0.55f, 1};
    camera->target = std::make_shared<RenderTexture>(512, 512);
    camera->Render();
    DestroyNow(animal);
    return camera->target;
}

struct HuntWindows : HuntStage {
    Ref<UIHud_Hunt> OpenHud() {
        UIController::Instance().Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
        return Open<UIHud_Hunt>(WinName::HudUI);
    }
    HuntRoundInfo SampleRound() {
        HuntRoundInfo round;
        round.Player_AiHitShootInfos = {Animal("a", 123, 26, 14, E_ShootEvaluate::OnRedKill, {9.6f}),
                                        Animal("b", 124, 16, 8, E_ShootEvaluate::OnYellowKill, {8.1f}),
                                        Animal("c", 126, 0, 0, E_ShootEvaluate::Miss, {})};
        round.AI_AiHitShootInfos = {Animal("b", 124, 12, 4, E_ShootEvaluate::Kill, {5, 7.2f}),
                                    Animal("a", 123, 0, 6, E_ShootEvaluate::Hurt, {6})};
        return round;
    }
    // Settles a match of one round, and shows its last panel.
    void ShowSettlement(UIHud_Hunt& hud, const HuntRoundInfo& round, const std::string& pictureName) {
        SettleMatch({round});
        hud.ShowBattleEndPanel({round}, [] {});
        hud.BattleEndPanel->Close();
        Wait(3);
        Picture(pictureName);
    }
};

TEST_F(HuntWindows, TheHudShowsEachStateOfATurn) {
    auto hud = OpenHud();
    ASSERT_TRUE(hud);
    int startedTurns = 0;
    hud->OnGamePlace(E_RunPlace::Normal, [&] { ++startedTurns; });
    Wait(1.5);
    Picture("hud-banner");
    Wait(3.5);
    EXPECT_EQ(startedTurns, 1);
    Picture("hud-player");
    hud->ShowShotTips({}, {.Damage = 1242.4f}, E_ShootEvaluate::OnRedKill);
    Wait(0.5);
    EXPECT_EQ(hud->ShotTipsPanel->Damage->text, "1,242");
    Picture("hud-shot");
    hud->Chat->ChatShow();
    hud->ShowTimeEndTips("Out of bullets");
    Wait(0.5);
    Picture("hud-chat");
    BuffElement hunterBuffs;
    hunterBuffs.AddBuff(BuffID::GunOpenAim);
    Wait(0.5);
    EXPECT_EQ(Shown("Phrase1/Label"), "(not shown)") << "the open chat would cover the scope";
    hud->Chat->ChatIconClick(4);
    EventCenter::Dispatch(ConstKey::Event_Chat, E_AIChatState::Ring, true, 9.5f, false, false);
    Hunt().IsPlayerRound = false;
    hud->OnGamePlace(E_RunPlace::RoleSwitch, [&] { ++startedTurns; });
    Wait(1.5);
    Picture("hud-banner-rival");
    Wait(3.5);
    Picture("hud-rival");
    EXPECT_EQ(startedTurns, 2);
    EXPECT_TRUE(hud->GamePanel->BlackFlyTip->ActiveSelf());
    EXPECT_FALSE(hud->GamePanel->TimeEndTips->ActiveSelf());
    hud->ShowTimeEndTips("Out of bullets");
    Wait(0.5);
    EXPECT_FALSE(hud->GamePanel->BlackFlyTip->ActiveSelf()) << "the notices would overlap";
    hud->ShowBattleRoundEndPanel(SampleRound(), E_Role::AI, [] {});
    Wait(0.5);
    EXPECT_FALSE(hud->GamePanel->TimeEndTips->ActiveSelf()) << "the next turn would still show it";
}

TEST_F(HuntWindows, TheReasonForTheEndOfATurnReplacesALesson) {
    auto hud = OpenHud();
    const std::function<void()> turnEndings[] = {
        [] { EventCenter::Dispatch(ConstKey::Event_HunterBattleTimeOut); },
        [&] { hud->ShowTimeEndTips("Out of bullets"); }};
    for (const auto& endTurn : turnEndings) {
        for (const auto& each : {Ref(hud->LessonPanel->object), hud->LessonPanel->Sign})
            each->SetActive(true);
        endTurn();
        EXPECT_FALSE(hud->LessonPanel->Sign->ActiveInScene());
    }
}

TEST_F(HuntWindows, InAWideWindowTheRivalsMessagesAreBelowThePortrait) {
    const Vector2 oldWindowSize{Screen::Width(), Screen::Height()};
    Screen::Resized(2580, 1080);
    auto hud = OpenHud();
    auto rightEdge = [](const SceneObject& node) { return OnCanvas(*RectOf(&node)).Max().x; };
    hud->ShowBattleRoundEndPanel(SampleRound(), E_Role::AI, [] {});
    Wait(1);
    EXPECT_NEAR(rightEdge(*hud->Chat->AIChatIcon), rightEdge(*hud->BattleRoundEndPanel->Icon2->object), 8);
    hud->OnGamePlace(E_RunPlace::Normal, [] {});
    Wait(1);
    EXPECT_NEAR(rightEdge(*hud->Chat->AIChatIcon), rightEdge(*hud->GamePanel->Icon2->object), 8);
    Screen::Resized(oldWindowSize.x, oldWindowSize.y);
}

TEST_F(HuntWindows, ResultsLeadBackToTheMainScreen) {
    auto hud = OpenHud();
    int closeCount = 0;
    hud->GamePanel->scorePlayer = 182, hud->GamePanel->scoreRobot = 164;
    HuntRoundInfo round = SampleRound();
    if (kPictures) {
        Picture("warm-up");
        round.Player_AiHitShootInfos[0].RT = Snapshot("Deer");
        round.Player_AiHitShootInfos[1].RT = Snapshot("Moose_M");
    }
    hud->ShowBattleRoundEndPanel(round, E_Role::Player, [&] { ++closeCount; });
    Wait(3);
    Picture("round");
    Hunt().BattleRoundEndAnimPlayEndCount = 2;
    EventCenter::Dispatch(ConstKey::Event_HunterBattleRoundShowEnd);
    EventCenter::Dispatch(ConstKey::Event_HunterBattleRoundShowEnd);
    Wait(2);
    EXPECT_EQ(closeCount, 1);

    SettleMatch({SampleRound(), SampleRound(), SampleRound()});
    hud->ShowBattleEndPanel({SampleRound(), SampleRound(), SampleRound()}, [&] { ++closeCount; });
    Wait(1);
    Picture("match");
    EXPECT_EQ(Shown("BattleEndPanel/Title"), "You win the hunt");
    EXPECT_TRUE(IsHeard("guanqshengli"));
    hud->BattleEndPanel->CellParent->FirstBelow<HudUI_Hunt_BattleEndCell>()->ShowRuondCellList();
    Wait(1);
    Picture("match-unfolded");
    hud->BattleEndPanel->Close();
    Wait(0.5);
    EXPECT_EQ(Shown("SliderNum"), "64/380") << "like the bar, which hasn't grown yet";
    Wait(3.5);
    Picture("settlement");
    EXPECT_EQ(Shown("SliderNum"), "80/380");
    EXPECT_EQ(closeCount, 1);
    hud->BattleEndPanel->GmaeFinalPanel->Close();
    EXPECT_EQ(closeCount, 2);
    Wait(0.3);
    EXPECT_TRUE(hud->BattleEndPanel->GmaeFinalPanel->object->ActiveInScene())
        << "it must cover the HUD until the loading screen does";
}

TEST_F(HuntWindows, ATapClosesATurnsResultOnceItsNumbersHaveStopped) {
    auto hud = OpenHud();
    int closeCount = 0;
    // A kill replay is still running.
    hud->ShowBattleRoundEndPanel(SampleRound(), E_Role::AI, [&] { ++closeCount; });
    for (int expectedCount : {0, 1}) {
        Wait(1.4f);
        for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) Input::Touch(1, phase, {});
        Wait(0.5f);
        EXPECT_EQ(closeCount, expectedCount);
    }
}

TEST_F(HuntWindows, TheSoundOfCoinsOnlyPlaysForPoints) {
    auto hud = OpenHud();
    for (int points : {40, 6, 0}) {
        HuntRoundInfo round;
        const auto verdict = points > 0 ? E_ShootEvaluate::Hurt : E_ShootEvaluate::Miss;
        round.Player_AiHitShootInfos = {Animal("a", 123, points, 0, verdict, {6})};
        hud->ShowBattleRoundEndPanel(round, E_Role::Player, {});
        Wait(0.1);
        EXPECT_EQ(IsHeard("huodechaopiao"), points > 0) << points;
        Wait(5); // until the sound has ended
    }
}

TEST_F(HuntWindows, AKillShowsWhatItsAdditionalShotsCost) {
    auto hud = OpenHud();
    const struct {
        std::vector<float> rings;
        const char* expectedText;
    } kills[] = {{{8}, "(not shown)"}, {{5, 7.2f}, "2 shots: -20%"}, {{5, 5, 7.2f}, "3 shots: -40%"}};
    for (const auto& [rings, expectedText] : kills) {
        HuntRoundInfo round;
        round.Player_AiHitShootInfos = {Animal("a", 123, 40, 12, E_ShootEvaluate::Kill, rings)};
        hud->ShowBattleRoundEndPanel(round, E_Role::Player, {});
        Wait(0.5);
        EXPECT_EQ(Shown("KillScoreLess"), expectedText);
    }
}

TEST_F(HuntWindows, PrecisionCanBeWorkedOutFromTheRings) {
    auto hud = OpenHud();
    const float heart = Row<HuntingPrey>(123)->HeartScore, brain = Row<HuntingPrey>(123)->BrainScore;
    const struct {
        std::vector<float> distances; // `MinDis` of each shot, in metres; all shots hit ring 5
        int points;
        const char *ringText, *rifleText;
    } kills[] = {{{heart}, 20, "4 a ring", "(not shown)"},
                 {{brain}, 25, "Head: 5 a ring", "(not shown)"},
                 {{heart, brain}, 23, "4.5 a ring", "(not shown)"},
                 {{heart}, 26, "4 a ring", "+ Rifle"}};
    Hunt().IsPlayerRound = false;
    for (const auto& [distances, points, ringText, rifleText] : kills) {
        HuntRoundInfo round;
        round.AI_AiHitShootInfos = {Animal("a", 123, 40, points, E_ShootEvaluate::Kill, {})};
        for (float distance : distances)
            round.AI_AiHitShootInfos[0].Scores.push_back(
                {.ScorePrecision = points, .Ring = 5, .MinDis = distance});
        hud->ShowBattleRoundEndPanel(round, E_Role::AI, {});
        Wait(0.5);
        EXPECT_EQ(Shown("RingWorth"), ringText);
        EXPECT_EQ(Shown("RifleShare"), rifleText);
    }
}

TEST_F(HuntWindows, TheFirstAnimalCountsEvenIfTheFirstShotMissed) {
    CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = false;
    auto hud = OpenHud();
    HuntRoundInfo round;
    round.Player = {{}, {.Score = 50, .ScorePrecision = 31}};
    round.Player_AiHitShootInfos = {{}, Animal("a", 128, 50, 31, E_ShootEvaluate::Kill, {0, 7.7f})};
    hud->ShowBattleRoundEndPanel(round, E_Role::Player, {});
    Wait(3);
    EXPECT_EQ(Shown("AllScore"), "81");
}

TEST_F(HuntWindows, TheSettlementShowsWhoWon) {
    const std::tuple<const char*, int, const char*> matches[] = {{"lost", 90, "AIWinEffect[0]/RivalWins"},
                                                                 {"draw", 64, "Draw/Text"},
                                                                 {"won", 30, "PlayerWinEffect[0]/Text"}};
    for (const auto& [result, rivalScore, titlePath] : matches) {
        auto hud = OpenHud();
        Hunt().IsPlayerRound = false;
        HuntRoundInfo round = SampleRound();
        round.AI_AiHitShootInfos = {Animal("b", 124, rivalScore, 0, E_ShootEvaluate::Kill, {5, 7.2f})};
        hud->ShowBattleRoundEndPanel(round, E_Role::AI, [] {});
        Wait(2);
        Picture(std::string("round-rival-") + result);
        ShowSettlement(*hud, round, std::string("settlement-") + result);
        EXPECT_EQ(hud->BattleEndPanel->AIWin.front()->ActiveSelf(), result == std::string("lost")) << result;
        for (const auto& each : matches)
            EXPECT_EQ(Shown(std::get<2>(each)) != "(not shown)", std::get<2>(each) == titlePath) << result;
        Play("tap AgainBtn");
        Wait(0.5);
        EXPECT_NE(Shown("QipaoText"), "(not shown)") << "the rival must answer";
        UIController::Instance().CloseWinImmediately(WinName::HudUI);
        UIController::Instance().Get(WinName::HudUI)->Destroy();
        Wait(0.2);
    }
}

TEST_F(HuntWindows, TheSettlementShowsTheProgressToTheNextGround) {
    // The third ground opens at a score of 470. Once open, it stays open until the loop closes it.
    Hunter().UpdateHunterScoreTest(280);
    for (const char* expectedText : {"(not shown)", "158 to go"}) {
        auto hud = OpenHud();
        ShowSettlement(*hud, SampleRound(), "settlement-next");
        EXPECT_EQ(Shown("NextScore"), expectedText);
        Preferences().Delete("UserSetOnceUnlockHuntGround" + Player::player->UID + "3");
        UIController::Instance().CloseWinImmediately(WinName::HudUI);
        UIController::Instance().Get(WinName::HudUI)->Destroy();
        Wait(0.2);
    }
}

TEST_F(HuntWindows, AWinShowsThatAllChestSlotsAreFull) {
    for (const auto& slot : Table<HunterPlayerChestData>().tableList()) slot->ChestID = 120101;
    auto hud = OpenHud();
    ShowSettlement(*hud, SampleRound(), "settlement-no-room");
    EXPECT_NE(Shown("NoRoom/Full"), "(not shown)");
    EXPECT_EQ(Shown("AwardBoxName"), "(not shown)");
}

TEST_F(HuntWindows, TheWinThatFillsAGroundsBarShowsItsPoints) {
    Hunter().UpdateHunterChapterScore(2, 300, true); // now 364 of 380
    auto hud = OpenHud();
    ShowSettlement(*hud, SampleRound(), "settlement-full");
    EXPECT_EQ(Shown("PlayerAddScoer"), "+16");
    EXPECT_EQ(Shown("SliderNum"), "380/380");
    EXPECT_EQ(Shown("WinAdd"), "(not shown)");
}

// If a callback is missing, the match hangs. If it comes twice, two turns start.
TEST_F(HuntWindows, CallTheMatchsCallbackExactlyOnce) {
    const std::pair<const char*, std::function<void(UIHud_Hunt&, std::function<void()>)>> requests[] = {
        {"a turn begins",
         [](UIHud_Hunt& hud, auto onFinished) { hud.OnGamePlace(E_RunPlace::RoleSwitch, onFinished); }},
        {"the last place",
         [](UIHud_Hunt& hud, auto onFinished) { hud.OnGamePlace(E_RunPlace::End, onFinished); }},
        {"a round is over",
         [this](UIHud_Hunt& hud, auto onFinished) {
             hud.ShowBattleRoundEndPanel(SampleRound(), E_Role::Player, onFinished);
         }},
        {"the match is over",
         [this](UIHud_Hunt& hud, auto onFinished) { hud.ShowBattleEndPanel({SampleRound()}, onFinished); }},
        {"the settlement",
         [this](UIHud_Hunt& hud, auto onFinished) {
             hud.ShowBattleEndPanel({SampleRound()}, onFinished);
             hud.BattleEndPanel->Close();
             Wait(0.5);
         }},
    };
    for (const auto& [name, sendRequest] : requests) {
        auto hud = OpenHud();
        ASSERT_TRUE(hud) << name;
        int callCount = 0;
        sendRequest(*hud, [&] { ++callCount; });
        Wait(0.3);
        UIController::Instance().CloseWinImmediately(WinName::HudUI);
        UIController::Instance().Get(WinName::HudUI)->Destroy();
        Wait(3);
        EXPECT_EQ(callCount, 1) << name;
    }
    int callCount = 0; // without a kill, the panel closes by itself
    OpenHud()->ShowBattleRoundEndPanel({}, E_Role::AI, [&] { ++callCount; });
    Wait(4.8);
    EXPECT_EQ(callCount, 0);
    EventCenter::Dispatch(ConstKey::Event_HunterBattleRoundShowEnd);
    Wait(3);
    EXPECT_EQ(callCount, 1);
}

TEST_F(HuntWindows, CloseByThemselvesWithoutAGround) {
    Hunt().HuntingGround = nullptr;
    LogCapture log;
    UIController::Instance().PopupWin(WinName::HuntUI_GameTipsPanel);
    Wait(8);
    EXPECT_FALSE(UIController::Instance().Get(WinName::HuntUI_GameTipsPanel)->isVisiable());
    UIController::Instance().OpenWin(WinName::HudUI_Hunt_GameStartPanel);
    Wait(3);
    EXPECT_NE(UIController::Instance().currentUI()->winName(), WinName::HudUI_Hunt_GameStartPanel);
    EXPECT_TRUE(log.Has("no ground to hunt on")) << log.Text();
}

TEST_F(HuntWindows, TheRivalIsFoundAndBothRollTheDice) {
    const HuntingGround& ground = *Hunt().HuntingGround;
    const HunterPlayer& player = *HunterPlayer::hunterPlayer;
    const int oldGold = player.data->HunterCurrency;
    const RivalSearch search{HunterMissionController::Instance().HunterMission.at(1)};
    Open<UIViewBase>(WinName::HudUI_Hunt_GameStartPanel, search);
    Wait(2);
    EXPECT_EQ(player.data->HunterCurrency, oldGold); // no rival has been found yet
    EXPECT_EQ(Shown("PreyCell[0]/TextName"), "Deer");
    EXPECT_TRUE(IsHeard("matching1"));
    Picture("matching");
    Until([] { return Shown("MatchingEnd_Image2/Text") != "(not shown)"; });
    Wait(0.5);
    EXPECT_FALSE(IsHeard("matching1")) << "the search is over";
    EXPECT_EQ(Shown("MatchingAIName"), Hunt().HunterRobot->NickName);
    EXPECT_EQ(Shown("PreyCell[0]/TextName"), "(not shown)") << "the ground's score has replaced the animals";
    EXPECT_EQ(Hunt().IsPlayerRound, Hunt().PlayerThrowNum > Hunt().RobotThrowNum);
    Picture("matching-found");
    Wait(4.5);
    EXPECT_EQ(player.data->HunterCurrency, oldGold - ground.EntranceCost);
    EXPECT_EQ(Shown("TextGoldPool"), std::to_string(ground.Award));
    Picture("matching-prize");

    UIController::Instance().CloseCurrentWin();
    Wait(1);
    UIController::Instance().OpenWin(WinName::HudUI_Hunt_GameStartPanel, OpenFlag::Ignore, {search});
    EXPECT_TRUE(Until([] { return !engine::VisibleObjects("Matching").empty(); }, 3));
    EXPECT_TRUE(engine::VisibleObjects("MatchingEnd_Image2").empty()) << "that is the last hunt's rival";
}

TEST_F(HuntWindows, TheValleyIsntDrawnBehindALesson) {
    auto isHidden = [] {
        Canvas& canvas = *Canvas::Main();
        canvas.Painter().Prepare(canvas, canvas.Size());
        return canvas.Painter().HidesAll();
    };
    OpenHud();
    EXPECT_FALSE(isHidden());
    UIController::Instance().PopupWin(WinName::HunterGuideInBattle);
    EXPECT_TRUE(Until(isHidden, 3));
}

TEST_F(HuntWindows, PreyAndDice) {
    Hunt().PlayerThrowNum = 5, Hunt().RobotThrowNum = 3;
    for (const char* preyIds : {"123|126|128", "123|124|126|131|134"}) {
        auto ground = std::make_shared<HuntingGround>(*Hunt().HuntingGround);
        ground->HuntingPrey = preyIds;
        Hunt().HuntingGround = ground;
        UIController::Instance().PopupWin(WinName::HuntUI_GameTipsPanel);
        Wait(1);
        Picture("prey-" + std::to_string(std::string(preyIds).size()));
        Wait(4.5);
        EXPECT_EQ(Shown("TextDice1"), "5");
        EXPECT_EQ(Shown("Phrase1/Label"), "(not shown)")
            << "left open in the last hunt, the chat would cover a die";
        Picture("dice");
        Play("tap ChatBtn");
        Wait(3);
    }
}

TEST_F(HuntWindows, TheChatButtonShowsInTheNextHuntThatTheRivalIsMuted) {
    OpenHud()->Chat->ChatShieldClick();
    UIController::Instance().CloseWinImmediately(WinName::HudUI);
    UIController::Instance().Get(WinName::HudUI)->Destroy(); // as between two hunts
    const auto hud = OpenHud();
    EXPECT_EQ(hud->Chat->ChatBtnImage->color, hud->Chat->CloseChatColor);
}

} // namespace
