#include "engine/navigation/NavAgent.h"

#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

namespace {

// A yard with a wall across it that leaves a gap at its right end, and a block that is too high to climb.
struct Yard : testing::Test {
    Runtime runtime;

    Yard() {
        AddBlock({0, -0.5f, 0}, {40, 1, 40});
        AddBlock({-3, 1.5f, 0}, {34, 3, 0.6f});
        AddBlock({10, 2, 12}, {6, 4, 6});
        NavAgent::land = NavMesh::Build({-20, -2, -20}, {20, 8, 20}, Layers::Mask({"Default"}));
    }
    ~Yard() override { NavAgent::land = nullptr; }
    static Ref<BoxCollider> AddBlock(Vector3 centre, Vector3 size) {
        auto block = Create("block")->Add<BoxCollider>();
        block->transform->SetPosition(centre);
        block->size = size;
        return block;
    }
};

TEST_F(Yard, HasAPathAroundTheWallButNoneOntoTheBlock) {
    ASSERT_TRUE(NavAgent::land);
    const Vector3 from{-10, 0, -8}, to{-10, 0, 8};
    const std::vector<Vector3> path = NavAgent::land->Way(from, to);
    ASSERT_GE(path.size(), 3u);
    EXPECT_LT(glm::distance(path.front(), from), 0.3f);
    EXPECT_LT(glm::distance(path.back(), to), 0.3f);
    for (size_t i = 1; i < path.size(); ++i)
        if (path[i - 1].z * path[i].z < 0)
            EXPECT_GT(std::max(path[i - 1].x, path[i].x), 14) << "through the wall";
    EXPECT_TRUE(NavAgent::land->Nearest({10, 4, 12}, 1)) << "there is a mesh on the roof";
    EXPECT_TRUE(NavAgent::land->Way(from, {10, 4, 12}).empty()) << "but no path to it";
    EXPECT_FALSE(NavAgent::land->Nearest({60, 0, 0}));
}

TEST_F(Yard, IsCrossedAtTheWalkersSpeedUntilItArrives) {
    auto walker = Create("walker")->Add<NavAgent>();
    walker->transform->SetPosition({-10, 0, -8});
    walker->speed = 4;
    walker->stoppingDistance = 0.5f;
    walker->SetDestination({-10, 0, 8});
    const float pathLength = walker->RemainingDistance();
    EXPECT_GT(pathLength, 50);
    runtime.Run(1);
    EXPECT_NEAR(walker->CurrentSpeed(), 4, 0.05f);
    EXPECT_NEAR(pathLength - walker->RemainingDistance(), 3, 0.5f) << "it accelerates first";
    EXPECT_GT(Angle(walker->transform->Forward(), -kRight), 90) << "it faces the direction of movement";
    walker->isStopped = true;
    const Vector3 haltPosition = walker->transform->Position();
    runtime.Run(1);
    EXPECT_EQ(walker->transform->Position(), haltPosition);
    walker->isStopped = false;
    runtime.Run(pathLength / 4 + 1);
    EXPECT_NEAR(glm::distance(walker->transform->Position(), {-10, 0, 8}), 0.5f, 0.3f);
    EXPECT_EQ(walker->CurrentSpeed(), 0);

    NavAgent::land = nullptr; // as if no mesh had been built
    const Vector3 startPosition = walker->transform->Position();
    walker->SetDestination({0, 0, 8});
    runtime.Run(1);
    EXPECT_FALSE(walker->OnMesh());
    EXPECT_EQ(walker->transform->Position(), startPosition);
}

} // namespace
