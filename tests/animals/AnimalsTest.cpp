// Animals on their routes: how they react to hits, how they fall, and that they are removed completely.
#include "tests/animals/Ground.h"

#include <set>

#include "engine/audio/Sounds.h"
#include "engine/base/Log.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Layers.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/data/DataEvents.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/spare/world/AttackTarget.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/Footing.h"
#include "game/world/animals/HuntAITransform.h"
#include "tests/data/FullDisk.h"

using namespace game;

namespace {

struct AnimalTest : GroundTest {
    static std::string CurrentClipName(const AIBase& animal) {
        return animal.aiView->Anim->Current()->Clip()->name;
    }
    static std::vector<int> CareerCounts() {
        return {Hunter().KillPreyCount, Hunter().PerfectKillCount, Hunter().HeartKillCount,
                Hunter().HeadKillCount};
    }
    static Vector3 PositionOf(const AIBase& animal) { return animal.aiView->transform->Position(); }
    static size_t CountObjects() { return World::Current().FindAll<Transform>(true).size(); }
};

TEST_F(AnimalTest, ReactToAHitAccordingToTheirState) {
    const struct {
        const char* state;
        float clipFraction; // position in the clip, 0 to 1
        float damage;       // the animals have 300 hit points
        E_BodyPort part;
        bool isPlayerRound;
        const char *clip, *clipAfter;
        std::vector<int> career; // kills, perfect kills, kills by heart, by head
    } cases[] = {
        {"Walk", 0.2f, 299, E_BodyPort::Lung, true, "HitWalk", "Walk", {0, 0, 0, 0}},
        {"Lying_Idle", 0.2f, 1, E_BodyPort::Heart, true, "HitLie", "LieIdle", {0, 0, 0, 0}},
        {"Trans_Stand_to_Sitting", 0.7f, 1, E_BodyPort::Lung, true, "StandToSit", "StandToSit", {0, 0, 0, 0}},
        {"Trans_Stand_to_Sitting", 0.2f, 300, E_BodyPort::Body, true, "DeathHead", "DeathHead", {1, 0, 0, 0}},
        {"Trans_Stand_to_Sitting", 0.7f, 300, E_BodyPort::Heart, true, "DeathSit", "DeathSit", {1, 1, 1, 0}},
        {"Lying_Idle", 0.7f, 999, E_BodyPort::Brain, true, "DeathLie", "DeathLie", {1, 1, 0, 1}},
        // Killed by the rival, so the player's career doesn't change.
        {"Walk", 0.7f, 300, E_BodyPort::Heart, false, "DeathHead", "DeathHead", {0, 0, 0, 0}},
    };
    EventCounter deathEvents(ConstKey::Event_AiDead);
    int expectedDeaths = 0;
    for (const auto& [state, clipFraction, damage, part, isPlayerRound, clip, clipAfter, career] : cases) {
        SCOPED_TRACE(std::string(state) + " " + ToText(part) + " " + std::to_string(damage));
        auto wolf = SendWolf();
        ASSERT_TRUE(wolf);
        Run(0.1);
        wolf->aiView->Timeline->Pause();
        wolf->aiView->PlayState(state, 1, 0);
        wolf->aiView->Anim->Current()->SetNormalizedTime(clipFraction);
        Hunt().IsPlayerRound = isPlayerRound;
        std::vector<int> expectedCareer = CareerCounts();
        for (size_t i = 0; i < career.size(); ++i) expectedCareer[i] += career[i];
        wolf->Hurt(damage, FindPart(*wolf, part), kForward);
        EXPECT_EQ(wolf->hp, std::max(0.0f, 300 - damage));
        EXPECT_EQ(wolf->isDead(), damage >= 300);
        EXPECT_EQ(CurrentClipName(*wolf), clip);
        Run(6);
        if (wolf->isDead())
            wolf->Hurt(300, FindPart(*wolf, part), kForward); // a dead wolf only flashes white
        EXPECT_EQ(CurrentClipName(*wolf), clipAfter);
        EXPECT_EQ(CareerCounts(), expectedCareer);
        EXPECT_EQ(deathEvents, expectedDeaths += wolf->isDead());
    }
}

TEST_F(AnimalTest, AreCountedOnceTheFullDiskHasSpaceAgain) {
    EventCounter notSavedEvents(ConstKey::Event_NotSaved);
    auto wolf = SendWolf();
    const std::vector<int> careerBefore = CareerCounts();
    Hunt().IsPlayerRound = true;
    {
        FullDisk fullDisk;
        ASSERT_NO_THROW(wolf->Hurt(999, FindPart(*wolf, E_BodyPort::Heart), kForward))
            << "the hunt would stop here";
    }
    EXPECT_GT(notSavedEvents, 0);
    Table<PlayerData>().Update(nullptr, "adsAllNum", 1);
    Start();
    EXPECT_EQ(CareerCounts()[0], careerBefore[0] + 1);
}

TEST_F(AnimalTest, CanBeAttackedFromTheAirOnlyWhileTheyAreAlive) {
    auto wolf = SendWolf();
    Ref<Transform> bird = Create("bird")->transform;
    for (const bool isAlive : {true, false}) {
        std::optional<bool> hasReachedTarget;
        bird->SetPosition(PositionOf(*wolf) + kUp * 20.0f);
        SceneTools::DoAttackTarget(bird, wolf.get(), 30, true,
                                   [&](bool hasReached) { hasReachedTarget = hasReached; });
        Run(0.3);
        EXPECT_EQ(hasReachedTarget, std::nullopt);
        if (!isAlive) wolf->Hurt(999, FindPart(*wolf, E_BodyPort::Heart), kForward);
        Run(1);
        EXPECT_EQ(hasReachedTarget, isAlive);
        EXPECT_EQ(glm::distance(bird->Position(), wolf->aiView->HeadPoint->Position()) < 2, isAlive);
    }
}

TEST_F(AnimalTest, StopBulletsWhileTheyStandAndOnceTheyLie) {
    const Vector3 eyePosition(0, 1.7f, 0);
    auto wolf = SendWolf();
    Run(40); // it is trotting now
    wolf->aiView->BackMeshCollider();
    const Vector3 target = FindPart(*wolf, E_BodyPort::Lung)->transform->Position() + kUp * 0.1f;
    const uint32_t animalLayer = Layers::Mask({"NPC"});
    auto hit = Physics::Ray(eyePosition, target - eyePosition, 300, animalLayer);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider->Get<HuntAnimalPart>()->PartType, E_BodyPort::Body);
    Bullet bullet(nullptr, Normalized(target - eyePosition));
    hit->collider->Get<HuntAnimalPart>()->OnHit(bullet, *hit);
    ASSERT_TRUE(Hunt().HitLockPoint) << "the view looks there while the hit is shown";
    EXPECT_LT(glm::distance(Hunt().HitLockPoint->Position(), hit->point), 0.01f);

    wolf->Hurt(300, FindPart(*wolf, E_BodyPort::Lung), bullet.velocity);
    const Vector3 deathPosition = PositionOf(*wolf);
    Run(0.5);
    const float slideDistance = glm::distance(PositionOf(*wolf), deathPosition);
    EXPECT_GT(slideDistance, 0.3f) << "it slides on from its trot";
    EXPECT_LT(slideDistance, 1.2f);
    Run(3);
    EXPECT_NEAR(glm::distance(PositionOf(*wolf), deathPosition), slideDistance, 0.01f);
    EXPECT_TRUE(Physics::Ray(PositionOf(*wolf) + kUp * 2.0f, -kUp, 2.2f, animalLayer));
    EXPECT_FALSE(Physics::Ray(PositionOf(*wolf) + Vector3(-5, 0.6f, 0), kRight, 10, animalLayer))
        << "it must lie by now";
}

TEST_F(AnimalTest, StandAndLieWithAllFeetOnASlope) {
    auto wolf = SendOnRoute(AnimalItem(128, "128"), "1280002");
    Run(42.5); // it is climbing the knoll
    wolf->aiView->Timeline->Pause();
    wolf->aiView->PlayState("Stand_Breathing", 1, 0);
    Run(1);
    for (const bool isAlive : {true, false}) {
        SCOPED_TRACE(isAlive);
        if (!isAlive) {
            wolf->Hurt(999, FindPart(*wolf, E_BodyPort::Heart), kForward);
            Time::scale = 0.03f; // the slow motion in which a hit is shown
            Run(2);
        }
        float lowestGround = 1e9f, highestGround = -1e9f, lowestFoot = 1e9f, highestFoot = -1e9f;
        for (const Ref<Transform>& foot : wolf->aiView->Get<Footing>()->feet) {
            auto groundHit = Physics::Ray(foot->Position() + kUp, -kUp, 3, Layers::Mask({"Ground"}));
            ASSERT_TRUE(groundHit);
            lowestGround = std::min(lowestGround, groundHit->point.y);
            highestGround = std::max(highestGround, groundHit->point.y);
            const float footHeight = foot->Position().y - groundHit->point.y;
            lowestFoot = std::min(lowestFoot, footHeight);
            highestFoot = std::max(highestFoot, footHeight);
        }
        EXPECT_GT(highestGround - lowestGround, 0.2f) << "the test needs a slope";
        EXPECT_LT(highestFoot - lowestFoot, isAlive ? 0.05f : 0.1f); // a dead animal's legs lie on each other
    }
}

TEST_F(AnimalTest, FloatOnceTheyDieInWater) {
    const float waterHeight = -9.3f; // of the stream
    Ref<SceneObject> route = BattleController::Instance().HuntPreyTime()->Child("1230003");
    for (const float depth : {0.25f, 0.8f}) {
        SCOPED_TRACE(depth);
        auto wadingTimeline = std::make_shared<Timeline>();
        wadingTimeline->paths = {
            {.node = "Move",
             .places = {{0, {2, waterHeight - depth, 124}}, {60, {2, waterHeight - depth, 124}}}}};
        route->Get<TimelinePlayer>()->timeline = wadingTimeline;
        auto deer = SendOnRoute(AnimalItem(123, "123"), "1230003");
        Run(0.1);
        deer->Hurt(999, FindPart(*deer, E_BodyPort::Heart), kForward);
        Run(2);
        EXPECT_NEAR(deer->aiView->ChestPoint->Position().y, waterHeight, 0.1f);
    }
}

TEST_F(AnimalTest, MakeFootstepsThatFitTheirGait) {
    AudioManager::Instance().Init({});
    auto wolf = SendWolf();
    // Counts the footsteps that begin within `seconds`.
    auto countSteps = [&](const char* state, double seconds) {
        if (*state) wolf->aiView->PlayState(state, 1, 0);
        int count = 0;
        std::set<int> knownSounds;
        for (const auto& each : Sounds::Current().Heard()) knownSounds.insert(each.id);
        for (int frames = static_cast<int>(seconds * 60); frames > 0; --frames) {
            Run(1 / 60.0);
            for (const auto& each : Sounds::Current().Heard())
                count +=
                    each.clip->name.starts_with("Step_Grass_Middle") && knownSounds.insert(each.id).second;
        }
        return count;
    };
    Run(1);
    EXPECT_NEAR(countSteps("", 2.07), 12, 1) << "three cycles of its walk, with four feet each";
    wolf->aiView->Timeline->Pause();
    Run(0.5);
    EXPECT_EQ(countSteps("Stand_Breathing", 4), 0);
    wolf->aiView->Timeline->Play();
    wolf->Hurt(999, FindPart(*wolf, E_BodyPort::Heart), kForward);
    EXPECT_EQ(countSteps("", 2), 0);
}

TEST_F(AnimalTest, StopHowlingWhenTheyAreHit) {
    auto countHowls = [] {
        return std::ranges::count_if(Sounds::Current().Heard(),
                                     [](const auto& each) { return each.clip->name.ends_with("Wolf_01"); });
    };
    for (const float damage : {1.0f, 999.0f}) {
        auto wolf = SendOnRoute(AnimalItem(128, "128"), "1280004");
        Run(17.5); // it sits there and howls
        EXPECT_EQ(countHowls(), 1);
        wolf->Hurt(damage, FindPart(*wolf, E_BodyPort::Lung), kForward);
        Run(0.5);
        EXPECT_EQ(countHowls(), 0) << damage;
    }
}

TEST_F(AnimalTest, FollowAllSignalsWhenARouteIsPreviewed) {
    auto wolf = SendWolf();
    Ref<SceneObject> route = Create("route"), receiver = Create("SignalReceiver");
    Ref<PlayPreyAnim> preyAnim = receiver->Add<PlayPreyAnim>();
    // `IsTestMode` animates the route's first child, so the wolf must come before the receiver.
    wolf->aiView->object->SetParent(route);
    receiver->SetParent(route);
    preyAnim->PlayAnim("7|2|Trot");
    EXPECT_NE(wolf->aiView->CurPlayAnimName, "Trot");
    preyAnim->IsTestMode = true;
    preyAnim->PlayAnim("7|2|Trot");
    EXPECT_EQ(wolf->aiView->CurPlayAnimName, "Trot");
    EXPECT_EQ(wolf->aiView->Anim->Current()->speed, 2);
}

TEST_F(AnimalTest, FallToTheGroundIfTheyFly) {
    Ref<SceneObject> route = BattleController::Instance().HuntPreyTime()->Child("1360001");
    auto flightTimeline = std::make_shared<Timeline>();
    flightTimeline->paths = {{.node = "Move", .places = {{0, {0, 15, 50}}, {10, {80, 15, 50}}}}};
    flightTimeline->signals = {{0, "SignalReceiver", "PlayAnim", "134|1|Run"}};
    route->Get<TimelinePlayer>()->timeline = flightTimeline;
    auto eagle = SendOnRoute(AnimalItem(134, "134"), "1360001");
    Run(1);
    EXPECT_NEAR(PositionOf(*eagle).y, 15, 0.01f);
    eagle->Hurt(999, FindPart(*eagle, E_BodyPort::Body), kForward);
    Run(0.5);
    EXPECT_GT(PositionOf(*eagle).y, 12);
    Run(5);
    auto groundHit = Physics::Ray(PositionOf(*eagle) + kUp * 0.1f, -kUp, 100,
                                  Layers::Mask({"Ground", "Water", "Default"}));
    ASSERT_TRUE(groundHit);
    EXPECT_NEAR(groundHit->distance, 0.1f, 0.02f);
}

TEST_F(AnimalTest, DontAppearIfTheirLevelIsInvalid) {
    const struct {
        GameData::AIItem item;
        const char *path, *expectedError;
    } cases[] = {{AnimalItem(128, "128"), "9990001", "no route 9990001"},
                 {AnimalItem(128, "128"), "", "no route"},
                 {AnimalItem(999, "128"), "1280001", "HuntingPrey has no row 999"},
                 {AnimalItem(128, "77"), "1280001", "tbcarandspecialdata has no row 77"},
                 {AnimalItem(128, ""), "1280001", "no model"}};
    const size_t objectsBefore = CountObjects();
    for (const auto& [item, path, expectedError] : cases) {
        LogCapture log;
        EXPECT_FALSE(SendOnRoute(item, path));
        EXPECT_TRUE(log.Has(expectedError)) << log.Text();
        EXPECT_TRUE(log.Has("animal UID 1")) << log.Text();
    }
    EXPECT_EQ(CountObjects(), objectsBefore);
}

TEST_F(AnimalTest, LeaveNothingBehind) {
    BattleAICtrl roster;
    roster.OnRestart({});
    const size_t objectsBefore = CountObjects();
    std::weak_ptr<AIBase> weakWolf;
    for (int turn = 0; turn < 3; ++turn) {
        roster.ClearAI();
        auto animal = SendWolf();
        weakWolf = animal;
        roster.AddAI(0, 1, animal);
        animal.reset();
        ASSERT_EQ(roster.CurrentNodeAIs.size(), 1);
        EventCenter::Dispatch(ConstKey::Event_Hunt_BuletFire, true);
        Run(0.3);
        Bullet bullet(nullptr, kForward);
        FindPart(*weakWolf.lock(), E_BodyPort::Heart)->OnHit(bullet, {});
        weakWolf.lock()->Hurt(turn == 1 ? 10 : 300, nullptr, kForward);
        Run(turn == 2 ? 0.1 : 2); // the last animal is still falling when the turn ends
    }
    roster.ClearAI();
    EXPECT_TRUE(roster.CurrentNodeAIs[0]) << "the match's records still refer to it";
    EXPECT_EQ(CountObjects(), objectsBefore);
    EventCenter::Dispatch(ConstKey::Event_Hunt_BuletFire, false);
    Run(2);
    roster.OnExit(OutGameStation::Win);
    EXPECT_TRUE(weakWolf.expired());
    EXPECT_EQ(CountObjects(), objectsBefore);
}

TEST_F(AnimalTest, AreListedInTheOrderOfTheirLevelUntilTheirRoundEnds) {
    BattleHuntController battle;
    BattleController::Instance().CurrentController = &battle;
    battle.Append(std::make_unique<BattleAICtrl>());
    BattleAICtrl& roster = *battle.animals;
    NodeInfo firstRound, secondRound;
    secondRound.nodeID = 1;
    roster.OnRestart({});
    roster.OnNextEvent(nullptr, firstRound);
    std::vector<std::shared_ptr<AIBase>> animals;
    for (int UID : {7, 3, 7, 5}) {
        GameData::AIItem item = AnimalItem(128, "128");
        item.UID = UID;
        item.NodeHandle = UID == 7 ? NodeHandle::Delete : NodeHandle::Stay;
        animals.push_back(SendOnRoute(item, "1280001"));
        roster.AddAI(0, UID, animals.back());
    }
    std::vector<int> order;
    for (const auto& animal : roster.CurrentNodeAIs) order.push_back(animal->AiInfo.UID);
    EXPECT_EQ(order, (std::vector{7, 7, 3, 5}));
    roster.HideAllAI();
    for (const auto& animal : animals) EXPECT_FALSE(animal->aiView->object->ActiveSelf());
    roster.OnNextEvent(&firstRound, secondRound);
    for (const auto& animal : animals) EXPECT_EQ(bool(animal->aiView), animal->AiInfo.UID != 7);
    BattleController::Instance().CurrentController = &Hunt();
}

} // namespace
