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
    Ref<SceneObject> self = Create("self"), target = Create("target");

    void Frames(int count) {
        for (; count > 0; --count) {
            runtime.Step(0.1);
            Async::Update();
        }
    }
};

TEST_F(SceneToolsTest, ChildrenAreFoundOrMade) {
    Ref<Transform> made = SceneTools::AddEmptyChild(self->transform, "hand");
    EXPECT_EQ(SceneTools::FindOrNew(self->transform, "hand"), made);
    EXPECT_EQ(SceneTools::FindOrNew(self->transform, "foot")->object->Path(), "self/foot");
    SceneTools::ClearChild(self->transform);
    EXPECT_EQ(self->ChildCount(), 2) << "children are only removed at the end of the frame";
    Frames(1);
    EXPECT_EQ(self->ChildCount(), 0);
}

TEST_F(SceneToolsTest, AConditionThatFailsEndsOnlyItsOwnWait) {
    int arrived = 0;
    auto wait = [&](std::function<bool()> condition) -> Async::Task {
        co_await Async::WaitUntil(std::move(condition));
        ++arrived;
    };
    wait([]() -> bool { throw std::runtime_error("gone"); });
    wait([n = 0]() mutable { return ++n == 3; });
    LogCapture log;
    Frames(5);
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(log.Errors(), 1) << log.Text();
}

TEST_F(SceneToolsTest, AFastObjectDoesntMissItsTarget) {
    target->transform->SetPosition({0, 0, 100});
    std::optional<bool> arrived;
    SceneTools::DoTarget(self->transform, target->transform, 999, true, [&](bool there) { arrived = there; },
                         {0, 1, 0});
    Frames(1);
    target->transform->SetPosition({0, 0, 200}); // the target moves, and is followed
    Frames(5);
    EXPECT_EQ(arrived, true);
    EXPECT_EQ(self->transform->Position(), Vector3(0, 1, 200));
}

TEST_F(SceneToolsTest, ALostTargetIsReported) {
    target->transform->SetPosition({0, 0, 100});
    std::optional<bool> arrived;
    SceneTools::DoTarget(self->transform, target->transform, 1, true, [&](bool there) { arrived = there; });
    Frames(2);
    EXPECT_EQ(arrived, std::nullopt);
    DestroyNow(target);
    Frames(2);
    EXPECT_EQ(arrived, false);
}

TEST_F(SceneToolsTest, TheCameraKeepsItsDistance) {
    SceneTools::DOLookAt(self->transform, {0, 0, 10}, {5, 0, 0}, 3, 0.2f);
    Frames(3);
    EXPECT_LT(glm::distance(self->transform->Position(), Vector3(-3, 0, 10)), 1e-3f);
    EXPECT_LT(glm::distance(self->transform->Forward(), Vector3(1, 0, 0)), 1e-3f);
}

TEST_F(SceneToolsTest, CornersOfAView) {
    Ref<Camera> eye = self->Add<Camera>();
    eye->fieldOfView = 90;
    const float aspect = eye->Aspect();
    const auto corners = SceneTools::GetCorners(*eye, 2);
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
    Frames(2);
    EXPECT_TRUE(FindFirst<LineRenderer>());
    Frames(3);
    EXPECT_FALSE(FindFirst<LineRenderer>());
}

TEST_F(SceneToolsTest, TheProfilerWritesFiveSecondsAndOnlyOnce) {
    for (const auto& old : std::filesystem::directory_iterator(Application::DataFolder()))
        if (old.path().extension() == ".log") std::filesystem::remove(old);
    ProfilerUtils::BeginRecord();
    ProfilerUtils::BeginRecord();
    Frames(110);
    int files = 0, lines = 0;
    for (const auto& file : std::filesystem::directory_iterator(Application::DataFolder())) {
        if (file.path().extension() != ".log") continue;
        ++files;
        std::ifstream text(file.path());
        for (std::string line; std::getline(text, line);) ++lines;
    }
    EXPECT_EQ(files, 1);
    EXPECT_NEAR(lines, 50, 2);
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
    Ref<View> Free(const char* key) {
        Ref<View> made = Create("copy")->Add<View>();
        made->OnCreat(key);
        pools->GetPool<View>()->AddRes(key, made);
        return made;
    }
    void Frames(int count) {
        for (; count > 0; --count) package.runtime.Step(0.1);
    }
};

TEST_F(PoolsTest, ATimerRepeatsTheGivenNumberOfTimes) {
    int once = 0, thrice = 0, always = 0;
    for (auto [count, rounds] : {std::pair(&once, 1), {&thrice, 3}, {&always, 0}})
        timers->CreateTimer(0.15f, rounds, false)->SetOnComplete([count = count] { ++*count; })->Start();
    Frames(20);
    EXPECT_EQ(once, 1);
    EXPECT_EQ(thrice, 3);
    EXPECT_EQ(always, 10);
    EXPECT_EQ(timers->timers.size(), 1u);
    timers->Dispose();
    Frames(5);
    EXPECT_EQ(always, 10);
}

TEST_F(PoolsTest, AnObjectLentForATimeIsReturnedOnce) {
    Ref<View> crow = Free("Crow");
    Ref<SceneObject> branch = Create("branch");
    EXPECT_EQ(pools->GetRes<View>("Crow", branch, 0.25f), crow);
    EXPECT_TRUE(crow->object->ActiveSelf());
    pools->ReturnRes(crow); // returned by hand before its time is over
    EXPECT_FALSE(crow->object->ActiveSelf());
    EXPECT_EQ(pools->GetRes<View>("Crow", branch, 0), crow);
    Frames(5);
    EXPECT_TRUE(crow->object->ActiveSelf()) << "the end of the first loan must not end the second one";
    pools->ReturnRes(crow);
    pools->GetRes<View>("Crow", branch, 0.25f);
    Frames(5);
    EXPECT_EQ(crow->object->Path(), "PoolObjectRoot/copy");
    EXPECT_EQ(pools->GetRes<View>("Wolf", branch, 0), nullptr) << "there is no such template";
}

TEST_F(PoolsTest, ObjectsBeyondThePoolsSizeAreDestroyed) {
    std::vector<Ref<View>> lent;
    for (int i = 0; i < 11; ++i) {
        Free("Crow");
        lent.push_back(pools->GetRes<View>("Crow", nullptr, 0));
    }
    for (Ref<View> each : lent) pools->ReturnRes(each);
    Frames(1);
    EXPECT_TRUE(lent[9]);
    EXPECT_FALSE(lent[10]);
    pools->Dispose();
    Frames(1);
    EXPECT_FALSE(lent[9]);
}

} // namespace
