#include "engine/physics/Physics.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/models/Skinning.h"
#include "engine/scene/Layers.h"

using namespace engine;

namespace {

// Returns a closed box whose triangles face outwards.
std::shared_ptr<Mesh> BoxMesh(Vector3 min, Vector3 max) {
    auto mesh = std::make_shared<Mesh>();
    for (int i = 0; i < 8; ++i)
        mesh->positions.push_back({i & 1 ? max.x : min.x, i & 2 ? max.y : min.y, i & 4 ? max.z : min.z});
    mesh->indices = {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                     2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5};
    return mesh;
}

struct PhysicsTest : testing::Test {
    Runtime runtime;

    template <class T>
    Ref<T> AddObject(const char* name, Vector3 position) {
        auto object = Create(name);
        object->transform->SetPosition(position);
        return object->Add<T>();
    }
};

TEST_F(PhysicsTest, EveryShapeIsHitWhereItsSurfaceIs) {
    auto box = AddObject<BoxCollider>("box", {0, 0, 10});
    auto sphere = AddObject<SphereCollider>("sphere", {5, 0, 10});
    auto capsule = AddObject<CapsuleCollider>("capsule", {10, 0, 10});
    auto mesh = AddObject<MeshCollider>("mesh", {15, 0, 10});
    box->size = {1, 1, 4};
    sphere->radius = 0.05f; // the size of a heart, seen from far away
    capsule->axis = 2;
    capsule->height = 6;
    mesh->mesh = BoxMesh({-1, -1, -1}, {1, 1, 1});
    mesh->transform->SetLocalScale({1, 1, 3});
    struct {
        Ref<Collider> collider;
        float x, surfaceZ;
    } rows[] = {{box, 0, 8}, {sphere, 5, 9.95f}, {capsule, 10, 7}, {mesh, 15, 7}};
    for (auto& row : rows) {
        auto hit = Physics::Ray({row.x, 0, -600}, kForward);
        ASSERT_TRUE(hit) << row.collider->Label();
        EXPECT_EQ(hit->collider, row.collider);
        EXPECT_NEAR(hit->point.z, row.surfaceZ, 0.001f) << row.collider->Label();
        EXPECT_NEAR(hit->distance, row.surfaceZ + 600, 0.001f);
        EXPECT_NEAR(glm::length(hit->normal + kForward), 0, 0.01f) << row.collider->Label();
        EXPECT_FALSE(Physics::Ray({row.x, 0, -600}, kForward, 600)) << "too short";
        // Rays from inside don't hit it.
        EXPECT_FALSE(Physics::Ray({row.x, 0.01f, 10.01f}, kForward)) << row.collider->Label();
        EXPECT_FALSE(Physics::Ray({row.x, 0.01f, 10.01f}, {0, 1, 0.1f})) << row.collider->Label();
    }
    EXPECT_EQ(Physics::RayAll({-10, 0, 10}, kRight).size(), 4u);
    EXPECT_EQ(Physics::Line({-10, 0, 10}, {20, 0, 10})->collider, box);
    EXPECT_FALSE(Physics::Line({-10, 0, 10}, {-1, 0, 10}));
}

TEST_F(PhysicsTest, TheNextRayNoticesEachChange) {
    auto box = AddObject<BoxCollider>("deer", {0, 0, 5});
    auto parent = Create("herd");
    box->transform->SetParent(parent->transform);
    auto isHit = [] { return Physics::Ray({0, 0, 0}, kForward).has_value(); };
    EXPECT_TRUE(isHit());
    box->SetEnabled(false);
    EXPECT_FALSE(isHit());
    box->SetEnabled(true);
    EXPECT_TRUE(isHit());
    parent->transform->SetPosition({3, 0, 0});
    EXPECT_FALSE(isHit());
    EXPECT_TRUE(Physics::Ray({3, 0, 0}, kForward));
    parent->transform->SetPosition({0, 0, 0});
    parent->SetActive(false);
    EXPECT_FALSE(isHit());
    parent->SetActive(true);
    box->object->layer = Layers::Index("Water");
    EXPECT_TRUE(isHit());
    EXPECT_FALSE(Physics::Ray({0, 0, 0}, kForward, 100, Layers::Mask({"Default", "UI"})));
    DestroyNow(box->object);
    EXPECT_FALSE(isHit());
}

TEST_F(PhysicsTest, ChangesOnLayersThatOneRayIgnoresAreSeenByTheNext) {
    AddObject<BoxCollider>("land", {0, 0, 5});
    auto deer = AddObject<BoxCollider>("deer", {5, 0, 5});
    deer->object->layer = Layers::Index("Water");
    ASSERT_TRUE(Physics::Ray({5, 0, 0}, kForward));
    deer->transform->SetPosition({9, 0, 5});
    EXPECT_TRUE(Physics::Ray({0, 0, 0}, kForward, 100, Layers::Mask({"Default"})));
    EXPECT_TRUE(Physics::Ray({9, 0, 0}, kForward, 100, Layers::Mask({"Water"})));
}

TEST_F(PhysicsTest, AMeshThatChangesItsPoseIsHitWhereItIsNow) {
    auto collider = AddObject<MeshCollider>("leg", {0, 0, 0});
    auto leg = BoxMesh({-0.1f, 0, -0.1f}, {0.1f, 1, 0.1f});
    for (Vector3 position : leg->positions)
        leg->bones.push_back({{static_cast<uint16_t>(position.y > 0.5f), 0, 0, 0}, {1, 0, 0, 0}});
    auto pose = std::make_shared<Mesh>(*leg);
    collider->mesh = pose;
    auto isHit = [](float z) { return Physics::Ray({5, 0.95f, z}, {-1, 0, 0}).has_value(); };
    EXPECT_TRUE(isHit(0));
    EXPECT_FALSE(isHit(0.95f));
    for (float kneeZ : {1.0f, 0.0f, 1.0f}) { // the knee swings forward and back
        Skin(*leg, {Matrix4(1), Placement({0, 0, kneeZ}, kIdentity, Vector3(1))}, pose->positions);
        pose->Touch();
        EXPECT_EQ(isHit(0.95f), kneeZ == 1);
        EXPECT_EQ(isHit(0), kneeZ == 0);
    }
    collider->mesh = nullptr;
    EXPECT_FALSE(isHit(0.95f));
    collider->mesh = pose;
    EXPECT_TRUE(isHit(0.95f));
}

TEST_F(PhysicsTest, AnOpenSheetIsHitFromBothSides) {
    auto sheet = std::make_shared<Mesh>();
    sheet->positions = {{-1, 0, -1}, {1, 0, -1}, {-1, 0, 1}, {1, 0, 1}};
    sheet->indices = {0, 2, 1, 1, 2, 3};
    AddObject<MeshCollider>("wing", {0, 2, 0})->mesh = sheet;
    EXPECT_GT(Physics::Ray({0.3f, 5, 0}, -kUp)->normal.y, 0.99f);
    EXPECT_LT(Physics::Ray({0.3f, 0, 0}, kUp)->normal.y, -0.99f);
}

class Witness : public Component {
  public:
    std::string notes;
    void OnTriggerEnter(Collider& other) override { notes += "in " + other.object->name + "; "; }
    void OnTriggerExit(Collider& other) override { notes += "out " + other.object->name + "; "; }
    void OnCollisionEnter(Collider& other) override { notes += "hit " + other.object->name + "; "; }
};

TEST_F(PhysicsTest, BodiesFallThroughTriggersOntoTheGround) {
    auto ground = AddObject<MeshCollider>("ground", {0, 0, 0});
    ground->mesh = BoxMesh({-50, -1, -50}, {50, 0, 50});
    auto gate = AddObject<BoxCollider>("gate", {0, 3, 0});
    gate->trigger = true;
    auto gateWitness = gate->object->Add<Witness>();
    auto shell = AddObject<SphereCollider>("shell", {0, 6, 0});
    auto shellWitness = shell->object->Add<Witness>();
    auto body = shell->object->Add<Rigidbody>();
    runtime.Run(0.5);
    EXPECT_NEAR(shell->transform->Position().y, 6 - 9.81f * 0.125f, 0.15f);
    EXPECT_NEAR(body->Velocity().y, -4.9f, 0.3f);
    runtime.Run(2);
    EXPECT_NEAR(shell->transform->Position().y, 0.5f, 0.05f);
    EXPECT_EQ(gateWitness->notes, "in shell; out shell; ");
    EXPECT_EQ(shellWitness->notes, "in gate; out gate; hit ground; ");

    body->gravity = false;
    body->SetVelocity({0, 2, 0});
    runtime.Run(1);
    EXPECT_NEAR(shell->transform->Position().y, 2.5f, 0.1f);
    body->kinematic = true;
    shell->transform->SetPosition({0, 3, 0});
    runtime.Run(0.1);
    EXPECT_EQ(shell->transform->Position(), Vector3(0, 3, 0));
    EXPECT_EQ(gateWitness->notes, "in shell; out shell; in shell; ");
    DestroyNow(shell->object);
    runtime.Run(0.1);
}

} // namespace
