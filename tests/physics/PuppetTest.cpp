#include "engine/physics/Puppet.h"

#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

namespace {

// A trunk with a leg that bends at the knee, standing on the ground.
struct Doll : testing::Test {
    Runtime runtime;
    Ref<SceneObject> root = Create("doll"), trunk, thigh, shin;
    Ref<Puppet> puppet = root->Add<Puppet>();

    Doll() {
        auto ground = Create("ground")->Add<BoxCollider>();
        ground->transform->SetPosition({0, -0.5f, 0});
        ground->size = {40, 1, 40};
        trunk = AddLimb(root, {0, 0.9f, 0}, {0.4f, 0.8f, 0.25f}, 0.4f);
        thigh = AddLimb(trunk, {0, 0.85f, 0}, {0.15f, 0.4f, 0.15f}, -0.2f);
        shin = AddLimb(thigh, {0, 0.45f, 0}, {0.12f, 0.4f, 0.12f}, -0.2f);
        thigh->Get<Joint>()->swing = 60;
        shin->Get<Joint>()->kind = JointKind::Hinge;
        shin->Get<Joint>()->axis = kRight;
        shin->Get<Joint>()->swing = 120;
    }
    Ref<SceneObject> AddLimb(Ref<SceneObject> parent, Vector3 position, Vector3 size, float centreHeight) {
        auto limb = Create("limb", parent);
        limb->transform->SetPosition(position);
        auto body = limb->Add<Rigidbody>();
        body->SetEnabled(false);
        body->angularDrag = 0.4f;
        puppet->muscles.push_back(body);
        auto box = limb->Add<BoxCollider>();
        box->size = size;
        box->center = {0, centreHeight, 0};
        if (parent != root) limb->Add<Joint>();
        return limb;
    }
    // Returns the knee's angle in degrees. Below 0, it is bent the wrong way.
    float KneeAngle() const {
        const Quaternion rotation = shin->transform->LocalRotation();
        return 2 * glm::degrees(std::atan2(rotation.x, rotation.w));
    }
};

TEST_F(Doll, StandsUntilItFallsAndComesToRestInOnePiece) {
    runtime.Run(0.5);
    EXPECT_FLOAT_EQ(trunk->transform->Position().y, 0.9f);
    const Vector3 hip = thigh->transform->LocalPosition(), knee = shin->transform->LocalPosition();
    puppet->Fall(trunk->Get<Rigidbody>(), {0, 0, 300});
    EXPECT_TRUE(puppet->HasFallen());
    for (int i = 0; i < 40; ++i) {
        runtime.Run(0.1);
        ASSERT_LT(glm::distance(thigh->transform->LocalPosition(), hip), 0.06f) << "after step " << i;
        ASSERT_LT(glm::distance(shin->transform->LocalPosition(), knee), 0.06f) << "after step " << i;
        ASSERT_GT(KneeAngle(), -12) << "after step " << i;
        ASSERT_LT(KneeAngle(), 135) << "after step " << i;
    }
    EXPECT_TRUE(puppet->AtRest());
    const Vector3 restPosition = trunk->transform->Position();
    EXPECT_LT(restPosition.y, 0.4f);
    EXPECT_GT(restPosition.y, 0) << "on the ground, not in it";
    EXPECT_GT(restPosition.z, 0.1f) << "the push has moved it";
    puppet->Freeze();
    runtime.Run(1);
    EXPECT_EQ(trunk->transform->Position(), restPosition);
}

TEST_F(Doll, CanBeDestroyedWhileItFalls) {
    puppet->Fall(nullptr, {});
    runtime.Run(0.3);
    DestroyNow(shin); // must not affect the other joints and bodies
    const float height = trunk->transform->Position().y;
    runtime.Run(0.3);
    EXPECT_LT(trunk->transform->Position().y, height) << "they go on falling";
    DestroyNow(root);
    runtime.Run(0.1);
}

} // namespace
