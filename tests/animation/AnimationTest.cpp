#include <gtest/gtest.h>

#include "engine/animation/StateMachine.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/reflect/Json.h"

using namespace engine;

namespace {

// Makes a clip of one second that moves a node from `from` to `to`.
std::shared_ptr<AnimationClip> MakeClip(const char* name, const char* node, Vector3 from, Vector3 to) {
    auto clip = std::make_shared<AnimationClip>();
    clip->name = name;
    clip->length = 1;
    AnimationClip::Channel channel;
    channel.node = node;
    channel.positionTimes = {0, 1};
    channel.positions = {from, to};
    clip->channels.push_back(channel);
    return clip;
}

struct AnimationTest : testing::Test {
    Runtime runtime;
    Ref<SceneObject> animal = World::Current().CreateOriginal("deer");
    Ref<SceneObject> hip = World::Current().CreateOriginal("hip", animal);
    Ref<SceneObject> knee = World::Current().CreateOriginal("knee", hip);
    Ref<ClipPlayer> player;
    std::string notes;

    AnimationTest() {
        hip->transform->SetLocalPosition({0, 1, 0});
        knee->transform->SetLocalScale({1, 2, 1});
        auto original = animal->Add<ClipPlayer>();
        original->clips = {MakeClip("Walk", "hip", {0, 1, 0}, {0, 1, 10}),
                           MakeClip("Eat", "hip/knee", {0, 0, 0}, {0, -4, 0})};
        auto hide = MakeClip("Hide", "hip/knee", {0, 0, 0}, {0, 0, 0});
        hide->channels[0].scaleTimes = {0};
        hide->channels[0].scales = {Vector3(0)};
        original->clips.push_back(hide);
        UseCopy(Instantiate(animal));
    }
    void UseCopy(Ref<SceneObject> copy) {
        animal = copy;
        hip = copy->Child("hip");
        knee = hip->Child("knee");
        player = copy->Get<ClipPlayer>();
    }
    float HipOffset() { return hip->transform->LocalPosition().z; }
    float KneeOffset() { return knee->transform->LocalPosition().y; }
};

TEST_F(AnimationTest, AClipStartsFromTheRestPoseAndFadesIntoTheNext) {
    player->Play("Walk")->speed = 0.5f;
    runtime.Run(1);
    EXPECT_NEAR(HipOffset(), 5, 0.01);
    UseCopy(Instantiate(animal)); // a copy that is made during a clip has the same rest pose
    EXPECT_NEAR(HipOffset(), 5, 0.01);
    player->Play("Eat", 0.5f);
    player->Apply();
    EXPECT_EQ(HipOffset(), 0) << "nothing to fade from";
    player->Play("Walk");
    runtime.Run(0.5);
    player->Play("Eat", 1);
    runtime.Run(0.5);
    EXPECT_NEAR(HipOffset(), 0.5 * 10, 0.3); // Walk has reached its end, with a weight of 0.5
    EXPECT_NEAR(KneeOffset(), 0.5 * -2, 0.1);
    runtime.Run(1);
    EXPECT_EQ(HipOffset(), 0);
    EXPECT_EQ(KneeOffset(), -4);
    player->Play("Hide");
    player->Apply();
    EXPECT_EQ(knee->transform->LocalScale(), Vector3(0));
    player->Play("Walk");
    player->Apply();
    EXPECT_EQ(knee->transform->LocalScale(), Vector3(1, 2, 1));
}

TEST_F(AnimationTest, OnEndIsCalledOnceAtTheEndOfTheClipAndCancelledByTheNextClip) {
    int endCount = 0;
    auto walk = player->Play("Walk");
    walk->OnEnd([&] { ++endCount; }, 0.8f);
    runtime.Run(0.75);
    EXPECT_EQ(endCount, 0);
    runtime.Run(0.1);
    EXPECT_EQ(endCount, 1);
    runtime.Run(1);
    EXPECT_EQ(endCount, 1);
    EXPECT_EQ(walk->NormalizedTime(), 1);

    auto restartedWalk = player->Play("Walk"); // the running clip starts over
    EXPECT_EQ(restartedWalk->time, 0);
    restartedWalk->OnEnd([&] { ++endCount; });
    runtime.Run(0.5);
    player->Play("Walk", 0.8f); // the first one ends while it fades out
    runtime.Run(2);
    EXPECT_EQ(endCount, 1);
    EXPECT_EQ(player->Play("Walk", 0, false)->NormalizedTime(), 1);
}

TEST_F(AnimationTest, ABlendMixesItsClipsByTheParameter) {
    auto blend = std::make_shared<ClipBlend>();
    blend->points = {{MakeClip("Up", "hip", {0, 1, 0}, {0, 1, 0}), {0, -1}},
                     {MakeClip("Down", "hip", {0, -1, 0}, {0, -1, 0}), {0, 1}},
                     {MakeClip("Left", "hip", {-1, 0, 0}, {-1, 0, 0}), {-1, 0}},
                     {MakeClip("Right", "hip", {1, 0, 0}, {1, 0, 0}), {1, 0}}};
    auto state = player->Play(blend);
    for (Vector2 parameter : {Vector2(0, 0), Vector2(1, 0), Vector2(0, -1), Vector2(0.5f, 0.5f)}) {
        state->parameter = parameter;
        EXPECT_EQ(player->Play(blend), state);
        runtime.Step();
        EXPECT_NEAR(glm::length(hip->transform->LocalPosition() - Vector3(parameter.x, -parameter.y, 0)), 0,
                    1e-4)
            << parameter.x << parameter.y;
    }
}

TEST_F(AnimationTest, StatesFollowTriggersAndEnds) {
    auto machine = animal->Add<StateMachine>();
    machine->states = {{"Waits", "Eat"}, {"Walk", "", 2}};
    machine->transitions = {{"Waits", "Open", "Walk", 0}, {"Walk", "", "Waits", 0}};
    machine->Play("Waits", 0.5f);
    machine->SetSpeed(0);
    runtime.Run(1);
    EXPECT_EQ(KneeOffset(), -2);
    machine->SetSpeed(1);
    machine->Trigger("Close");
    EXPECT_EQ(machine->State(), "Waits");
    machine->Trigger("Open");
    runtime.Run(0.4);
    EXPECT_EQ(machine->State(), "Walk");
    runtime.Run(0.2);
    EXPECT_EQ(machine->State(), "Waits");
}

TEST_F(AnimationTest, AParameterStartsTheTransitionThatWaitsForItsValue) {
    auto machine = animal->Add<StateMachine>();
    machine->states = {{"Idle", "Eat"}, {"Sit", "Eat"}, {"Lie", "Walk"}};
    machine->transitions = {{.from = "Idle", .to = "Sit", .fade = 0, .parameter = "random", .is = 1},
                            {.from = "Idle", .to = "Lie", .fade = 0, .parameter = "random", .is = 2},
                            {.from = "Lie", .to = "Idle", .fade = 0}};
    std::string visitedStates;
    machine->onEnter.Add([&](const std::string& state) { visitedStates += "+" + state; });
    machine->onLeave.Add([&](const std::string& state) { visitedStates += "-" + state; });
    machine->Play("Idle");
    machine->Set("other", 2);
    EXPECT_EQ(machine->State(), "Idle");
    machine->Set("random", 2);
    EXPECT_EQ(visitedStates, "+Idle-Idle+Lie");
    runtime.Run(0.5);
    machine->Set("random", 1);
    EXPECT_EQ(machine->State(), "Lie") << "nothing leads to Sit from here";
    runtime.Run(0.6);
    EXPECT_EQ(machine->State(), "Sit") << "by way of Idle, because `random` is still 1";

    machine->transitions = {{.from = "", .to = "Idle", .fade = 0, .parameter = "random", .is = 1},
                            {.from = "Idle", .to = "Sit", .fade = 0, .parameter = "random", .is = 1}};
    LogCapture log;
    machine->Set("random", 1);
    EXPECT_TRUE(log.Has("lead in a circle")) << log.Text();
}

TEST_F(AnimationTest, ClipsAreTheStatesOfAMachineWithoutAList) {
    auto machine = animal->Add<StateMachine>();
    machine->transitions = {{.from = "Walk", .to = "Eat", .fade = 0, .parameter = "hungry", .is = 1},
                            {.from = "Eat", .to = "Hide", .fade = 0, .parameter = "hungry", .is = 1}};
    machine->Play("Walk");
    machine->Set("hungry", 1);
    EXPECT_EQ(machine->State(), "Hide");
}

TEST_F(AnimationTest, AStateMachineInRealTimeIgnoresSlowMotion) {
    auto machine = animal->Add<StateMachine>();
    machine->SetRealTime(true);
    machine->Play("Walk");
    Time::scale = 0.1f;
    runtime.Run(0.5);
    EXPECT_NEAR(machine->NormalizedTime(), 0.5, 0.05);
    machine->SetRealTime(false);
    runtime.Run(0.2);
    EXPECT_NEAR(machine->NormalizedTime(), 0.52, 0.05);
    Time::scale = 1;
}

class Receiver : public Component {
  public:
    std::string receivedTexts;
    void PlayAnim(const std::string& text) { receivedTexts += text + " "; }
    REFLECT(Receiver, Component, PlayAnim)
};

struct TimelineTest : AnimationTest {
    Ref<TimelinePlayer> route = Create("route")->Add<TimelinePlayer>();
    Ref<Receiver> receiver = Create("SignalReceiver", route->object)->Add<Receiver>();
    int stopCount = 0;

    TimelineTest() {
        animal->SetParent(route->object);
        route->timeline = std::make_shared<Timeline>();
        auto faults = FromJson(R"({
            "paths": [{ "node": "deer", "smooth": true, "face": true,
                        "places": [{ "time": 0, "to": [0, 0, 0] }, { "time": 1, "to": [0, 0, 0] },
                                   { "time": 3, "to": [4, 0, 0] }, { "time": 4, "to": [4, 0, 0] }] }],
            "switches": [{ "time": 2, "node": "SignalReceiver", "on": false }],
            "signals": [{ "time": 3.5, "node": "SignalReceiver", "method": "PlayAnim", "text": "late" },
                        { "time": 0, "node": "SignalReceiver", "method": "PlayAnim", "text": "12|1.5|Walk" }]
        })",
                               *route->timeline);
        EXPECT_TRUE(faults.empty()) << faults[0];
        route->timeline->clips.push_back({1, "deer", player->Find("Walk"), 0.5f, 0});
        route->onStopped.Add([this] { ++stopCount; });
    }
    float RouteOffset() { return animal->transform->Position().x; }
};

TEST_F(TimelineTest, PlaysPausesAndHoldsItsLastPose) {
    route->Play();
    runtime.Step();
    EXPECT_EQ(receiver->receivedTexts, "12|1.5|Walk ");
    EXPECT_NEAR(Angle(animal->transform->Forward(), kRight), 0, 0.1)
        << "faces the direction of its first movement";
    runtime.Run(2);
    EXPECT_NEAR(RouteOffset(), 2, 0.1);
    EXPECT_NEAR(HipOffset(), 5, 0.2);
    EXPECT_FALSE(receiver->object->ActiveSelf());
    route->Pause();
    runtime.Run(1);
    EXPECT_NEAR(RouteOffset(), 2, 0.1);
    EXPECT_NEAR(HipOffset(), 5, 0.2);
    route->Resume();
    runtime.Run(1.8);
    EXPECT_EQ(stopCount, 0);
    runtime.Run(0.5);
    EXPECT_EQ(stopCount, 1);
    EXPECT_EQ(RouteOffset(), 4);
    EXPECT_NEAR(Angle(animal->transform->Forward(), kRight), 0, 0.1)
        << "still faces the direction of its last movement";
    EXPECT_EQ(receiver->receivedTexts, "12|1.5|Walk late ");
    route->Resume(); // does nothing, because it isn't paused
    runtime.Run(0.5);
    EXPECT_EQ(RouteOffset(), 4);
    route->Play(); // from the start
    runtime.Run(0.5);
    EXPECT_EQ(RouteOffset(), 0);
    EXPECT_EQ(receiver->receivedTexts, "12|1.5|Walk late 12|1.5|Walk ");
}

TEST_F(TimelineTest, EvaluatePosesAndStopGoesBack) {
    route->SetTime(2);
    route->Evaluate();
    EXPECT_EQ(RouteOffset(), 2);
    EXPECT_EQ(HipOffset(), 5);
    EXPECT_FALSE(receiver->object->ActiveSelf());
    EXPECT_EQ(receiver->receivedTexts, "");
    route->Stop();
    EXPECT_EQ(stopCount, 0) << "it didn't play";
    EXPECT_EQ(route->Time(), 0);
    EXPECT_EQ(RouteOffset(), 2);

    route->SetTime(3.2);
    route->Play();
    runtime.Run(0.4);
    EXPECT_EQ(receiver->receivedTexts, "late ");
    route->Stop();
    EXPECT_EQ(stopCount, 1);
    EXPECT_EQ(route->Time(), 0);
    EXPECT_FALSE(route->Playing());
}

} // namespace
