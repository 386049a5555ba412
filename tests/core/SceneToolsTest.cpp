// Tests the helpers for scene objects: children, pictures, moving towards a target, and pools.
#include "game/spare/core/SceneTools.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/render/effects/LineRenderer.h"
#include "engine/services/Application.h"
#include "game/core/Async.h"
#include "game/core/GameDebug.h"
#include "game/spare/core/DebugDraw.h"
#include "game/spare/core/KeyedPools.h"
#include "game/spare/core/ProfilerUtils.h"
#include "game/spare/core/RepeatingTimer.h"
#include "tests/assets/Packed.h"

using namespace game;

namespace {

struct SceneToolsTest : testing::Test {
    Runtime runtime;
    Ref<SceneObject> object = Create("self"), target = Create("target");

    void RunFrames(int count) {
        for (; count > 0; --count) {
            runtime.Step(0.1);
            Async::Update();
        }
    }
};

TEST_F(SceneToolsTest, ChildrenAreFoundOrMade) {
    Ref<Transform> hand = SceneTools::AddEmptyChild(object->transform, "hand");
    EXPECT_EQ(SceneTools::FindOrNew(object->transform, "hand"), hand);
    EXPECT_EQ(SceneTools::FindOrNew(object->transform, "foot")->object->Path(), "self/foot");
    SceneTools::ClearChild(object->transform);
    EXPECT_EQ(object->ChildCount(), 2) << "children are only removed at the end of the frame";
    RunFrames(1);
    EXPECT_EQ(object->ChildCount(), 0);
}

TEST_F(SceneToolsTest, AConditionThatFailsEndsOnlyItsOwnWait) {
    int completedWaits = 0;
    auto waitUntil = [&](std::function<bool()> condition) -> Async::Task {
        co_await Async::WaitUntil(std::move(condition));
        ++completedWaits;
    };
    waitUntil([]() -> bool { throw std::runtime_error("gone"); });
    waitUntil([frame = 0]() mutable { return ++frame == 3; });
    LogCapture log;
    RunFrames(5);
    EXPECT_EQ(completedWaits, 1);
    EXPECT_EQ(log.Errors(), 1) << log.Text();
}

TEST_F(SceneToolsTest, AFastObjectDoesntMissItsTarget) {
    target->transform->SetPosition({0, 0, 100});
    std::optional<bool> hasArrived;
    SceneTools::DoTarget(object->transform, target->transform, 999, true,
                         [&](bool isAtTarget) { hasArrived = isAtTarget; }, {0, 1, 0});
    RunFrames(1);
    target->transform->SetPosition({0, 0, 200}); // the target moves, and is followed
    RunFrames(5);
    EXPECT_EQ(hasArrived, true);
    EXPECT_EQ(object->transform->Position(), Vector3(0, 1, 200));
}

TEST_F(SceneToolsTest, ALostTargetIsReported) {
    target->transform->SetPosition({0, 0, 100});
    std::optional<bool> hasArrived;
    SceneTools::DoTarget(object->transform, target->transform, 1, true,
                         [&](bool isAtTarget) { hasArrived = isAtTarget; });
    RunFrames(2);
    EXPECT_EQ(hasArrived, std::nullopt);
    DestroyNow(target);
    RunFrames(2);
    EXPECT_EQ(hasArrived, false);
}

TEST_F(SceneToolsTest, TheCameraKeepsItsDistance) {
    SceneTools::DOLookAt(object->transform, {0, 0, 10}, {5, 0, 0}, 3, 0.2f);
    RunFrames(3);
    EXPECT_LT(glm::distance(object->transform->Position(), Vector3(-3, 0, 10)), 1e-3f);
    EXPECT_LT(glm::distance(object->transform->Forward(), Vector3(1, 0, 0)), 1e-3f);
}

TEST_F(SceneToolsTest, CornersOfAView) {
    Ref<Camera> camera = object->Add<Camera>();
    camera->fieldOfView = 90;
    const float aspect = camera->Aspect();
    const auto corners = SceneTools::GetCorners(*camera, 2);
    EXPECT_NEAR(glm::distance(corners[0], Vector3(-2 * aspect, 2, 2)), 0, 1e-4);
    EXPECT_NEAR(glm::distance(corners[3], Vector3(2 * aspect, -2, 2)), 0, 1e-4);
}

TEST_F(SceneToolsTest, PicturesBecomeSpritesAndBack) {
    const auto sprite = SceneTools::GetSprite(Picture(3, 2, {1, 0, 0, 1}).Png(), 9, 9);
    ASSERT_TRUE(sprite);
    EXPECT_EQ(sprite->size, Vector2(3, 2));
    EXPECT_EQ(Picture::Read(SceneTools::GetByte(*sprite)).width, 3);
    EXPECT_EQ(SceneTools::GetSprite("no picture"), nullptr);
    EXPECT_EQ(SceneTools::GenerateMaterial("Velvet"), nullptr);
}

TEST_F(SceneToolsTest, DebugLinesCanBeRemoved) {
    GameDebug::ActiveLog(false);
    DebugDraw::DrawRay({0, 0, 0}, {0, 0, 1});
    EXPECT_FALSE(FindFirst<LineRenderer>());
    GameDebug::ActiveLog(true);
    DebugDraw::DrawLine({0, 0, 0}, {0, 0, 1}, {}, 0.25f);
    RunFrames(2);
    EXPECT_TRUE(FindFirst<LineRenderer>());
    RunFrames(3);
    EXPECT_FALSE(FindFirst<LineRenderer>());
}

TEST_F(SceneToolsTest, TheProfilerWritesFiveSecondsAndOnlyOnce) {
    for (const auto& oldFile : std::filesystem::directory_iterator(Application::DataFolder()))
        if (oldFile.path().extension() == ".log") std::filesystem::remove(oldFile);
    ProfilerUtils::BeginRecord();
    ProfilerUtils::BeginRecord();
    RunFrames(110);
    int fileCount = 0, lineCount = 0;
    for (const auto& file : std::filesystem::directory_iterator(Application::DataFolder())) {
        if (file.path().extension() != ".log") continue;
        ++fileCount;
        std::ifstream stream(file.path());
        for (std::string line; std::getline(stream, line);) ++lineCount;
    }
    EXPECT_EQ(fileCount, 1);
    EXPECT_NEAR(lineCount, 50, 2);
}

// ---- Pools and their timers ----

struct PoolsTest : testing::Test {
    Packed package{{}};
    Ref<GM> manager = Create("GM")->Add<GM>();
    Systems::Timer::TimerMgr* timers = nullptr;
    Systems::ObjectPool::ObjectPoolMgr* pools = nullptr;
    using View = Systems::ObjectPool::AIView;

    PoolsTest() {
        timers = manager->InitSystemManager(std::make_unique<Systems::Timer::TimerMgr>());
        pools = manager->InitSystemManager(std::make_unique<Systems::ObjectPool::ObjectPoolMgr>());
        timers->Init({});
        pools->Init({});
    }
    Ref<View> AddFreeView(const char* key) {
        Ref<View> view = Create("copy")->Add<View>();
        view->OnCreat(key);
        pools->GetPool<View>()->AddRes(key, view);
        return view;
    }
    void RunFrames(int count) {
        for (; count > 0; --count) package.runtime.Step(0.1);
    }
};

TEST_F(PoolsTest, ATimerRepeatsTheGivenNumberOfTimes) {
    int singleCalls = 0, tripleCalls = 0, endlessCalls = 0;
    for (auto [calls, repetitions] : {std::pair(&singleCalls, 1), {&tripleCalls, 3}, {&endlessCalls, 0}})
        timers->CreateTimer(0.15f, repetitions, false)->SetOnComplete([calls = calls] { ++*calls; })->Start();
    RunFrames(20);
    EXPECT_EQ(singleCalls, 1);
    EXPECT_EQ(tripleCalls, 3);
    EXPECT_EQ(endlessCalls, 10);
    EXPECT_EQ(timers->timers.size(), 1u);
    timers->Dispose();
    RunFrames(5);
    EXPECT_EQ(endlessCalls, 10);
}

TEST_F(PoolsTest, AnObjectLentForATimeIsReturnedOnce) {
    Ref<View> crow = AddFreeView("Crow");
    Ref<SceneObject> branch = Create("branch");
    EXPECT_EQ(pools->GetRes<View>("Crow", branch, 0.25f), crow);
    EXPECT_TRUE(crow->object->ActiveSelf());
    pools->ReturnRes(crow); // returned by hand before its time is over
    EXPECT_FALSE(crow->object->ActiveSelf());
    EXPECT_EQ(pools->GetRes<View>("Crow", branch, 0), crow);
    RunFrames(5);
    EXPECT_TRUE(crow->object->ActiveSelf()) << "the end of the first loan must not end the second one";
    pools->ReturnRes(crow);
    pools->GetRes<View>("Crow", branch, 0.25f);
    RunFrames(5);
    EXPECT_EQ(crow->object->Path(), "PoolObjectRoot/copy");
    EXPECT_EQ(pools->GetRes<View>("Wolf", branch, 0), nullptr) << "there is no such template";
}

TEST_F(PoolsTest, ObjectsBeyondThePoolsSizeAreDestroyed) {
    std::vector<Ref<View>> lentViews;
    for (int i = 0; i < 11; ++i) {
        AddFreeView("Crow");
        lentViews.push_back(pools->GetRes<View>("Crow", nullptr, 0));
    }
    for (Ref<View> each : lentViews) pools->ReturnRes(each);
    RunFrames(1);
    EXPECT_TRUE(lentViews[9]);
    EXPECT_FALSE(lentViews[10]);
    pools->Dispose();
    RunFrames(1);
    EXPECT_FALSE(lentViews[9]);
}

} // namespace
