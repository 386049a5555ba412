#include <gtest/gtest.h>

#include "engine/animation/ClipPlayer.h"
#include "engine/frame/Runtime.h"
#include "engine/physics/Physics.h"
#include "engine/render/models/Model.h"
#include "engine/render/models/SkinnedMeshRenderer.h"

using namespace engine;

namespace {

struct AnimalTest : testing::Test {
    Runtime runtime;
    std::shared_ptr<Model> model = Model::ReadFile("content/package/Models/Wolf.glb");
    Ref<SceneObject> wolf = Instantiate(model->Original());
    Ref<SkinnedMeshRenderer> skin = wolf->FirstBelow<SkinnedMeshRenderer>();

    // Returns the position of a vertex in the current pose, calculated independently of the engine's
    // skinning.
    Vector3 VertexPosition(uint32_t index) {
        const Mesh& mesh = *skin->mesh;
        Vector3 position(0);
        for (int i = 0; i < 4; ++i) {
            const Mesh::Bones& bones = mesh.bones[index];
            if (bones.weight[i] > 0)
                position += bones.weight[i] *
                            skin->joints[bones.joint[i]]->TransformPoint(
                                Vector3(mesh.bindPoses[bones.joint[i]] * Vector4(mesh.positions[index], 1)));
        }
        return position;
    }
};

TEST_F(AnimalTest, IsHitAtItsSkinWhileItRuns) {
    wolf->transform->SetPosition({20, 3, 80});
    wolf->transform->SetEulerAngles({0, 130, 0});
    auto collider = skin->object->Add<MeshCollider>();
    auto pose = std::make_shared<Mesh>();
    wolf->FirstBelow<ClipPlayer>()->Play("Run");
    for (int pass = 0; pass < 3; ++pass) {
        runtime.Run(0.15);
        BakeSkinned(*skin, *pose);
        collider->SetMesh(pose);
        int rayCount = 0, hitCount = 0;
        const auto& corners = skin->mesh->indices;
        for (size_t i = 0; i + 2 < corners.size(); i += 3 * 7) {
            Vector3 a = VertexPosition(corners[i]), b = VertexPosition(corners[i + 1]),
                    c = VertexPosition(corners[i + 2]);
            Vector3 normal = glm::normalize(glm::cross(b - a, c - a)), centre = (a + b + c) / 3.0f;
            // Leaves out the head, where ears and eyes cover some of the skin.
            if (centre.y > 3.45f) continue;
            auto hit = Physics::Ray(centre + normal * 0.005f, -normal);
            hitCount += hit && std::abs(hit->distance - 0.005f) < 0.0005f;
            ++rayCount;
        }
        EXPECT_GT(rayCount, 50);
        EXPECT_GE(hitCount, rayCount * 7 / 8) << "only claws and a fold at an elbow may lie inside";
        Vector3 heart = FindNode(*wolf, "Heart")->transform->Position();
        for (Vector3 direction : {kUp, kRight, kForward, Vector3(1, -2, 1)})
            EXPECT_FALSE(Physics::Ray(heart, direction));
    }
}

} // namespace
