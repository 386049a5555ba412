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
    Vector3 Vertex(uint32_t index) {
        const Mesh& mesh = *skin->mesh;
        Vector3 place(0);
        for (int i = 0; i < 4; ++i) {
            const Mesh::Bones& bones = mesh.bones[index];
            if (bones.weight[i] > 0)
                place += bones.weight[i] *
                         skin->joints[bones.joint[i]]->TransformPoint(
                             Vector3(mesh.bindPoses[bones.joint[i]] * Vector4(mesh.positions[index], 1)));
        }
        return place;
    }
};

TEST_F(AnimalTest, IsHitAtItsSkinWhileItRuns) {
    wolf->transform->SetPosition({20, 3, 80});
    wolf->transform->SetEulerAngles({0, 130, 0});
    auto collider = skin->object->Add<MeshCollider>();
    auto pose = std::make_shared<Mesh>();
    wolf->FirstBelow<ClipPlayer>()->Play("Run");
    for (int moment = 0; moment < 3; ++moment) {
        runtime.Run(0.15);
        BakeSkinned(*skin, *pose);
        collider->SetMesh(pose);
        int tried = 0, hits = 0;
        const auto& corners = skin->mesh->indices;
        for (size_t i = 0; i + 2 < corners.size(); i += 3 * 7) {
            Vector3 a = Vertex(corners[i]), b = Vertex(corners[i + 1]), c = Vertex(corners[i + 2]);
            Vector3 out = glm::normalize(glm::cross(b - a, c - a)), middle = (a + b + c) / 3.0f;
            // Leaves out the head, where ears and eyes cover some of the skin.
            if (middle.y > 3.45f) continue;
            auto hit = Physics::Ray(middle + out * 0.005f, -out);
            hits += hit && std::abs(hit->distance - 0.005f) < 0.0005f;
            ++tried;
        }
        EXPECT_GT(tried, 50);
        EXPECT_GE(hits, tried * 7 / 8) << "only claws and a fold at an elbow may lie inside";
        Vector3 heart = FindNode(*wolf, "Heart")->transform->Position();
        for (Vector3 way : {kUp, kRight, kForward, Vector3(1, -2, 1)}) EXPECT_FALSE(Physics::Ray(heart, way));
    }
}

} // namespace
