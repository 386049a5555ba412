#include "engine/physics/Physics.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/base/Random.h"
#include "engine/frame/Runtime.h"
#include "engine/render/models/Model.h"
#include "engine/render/models/SkinnedMeshRenderer.h"
#include "tools/src/bench/Figure.h"

using namespace engine;

namespace {

// A running animal with many triangles (2,916). Its collider follows its skin, as it does in the frames in
// which a bullet is near.
struct Prey {
    Runtime runtime;
    std::shared_ptr<Model> model = Model::ReadFile("content/package/Models/WildBoar_Y.glb");
    Ref<SceneObject> boar = Instantiate(model->Original());
    Ref<SkinnedMeshRenderer> skin = boar->FirstBelow<SkinnedMeshRenderer>();
    Ref<MeshCollider> collider = skin->object->Add<MeshCollider>();
    std::shared_ptr<Mesh> bakedMesh = std::make_shared<Mesh>();

    Prey() {
        boar->FirstBelow<ClipPlayer>()->Play("Run");
        runtime.Run(0.2);
        BakeCollider();
    }
    void BakeCollider() {
        BakeSkinned(*skin, *bakedMesh);
        collider->SetMesh(bakedMesh);
        Physics::Ray({0, 100, 0}, kUp); // the first ray after a change updates the collision tree
    }
};

} // namespace

FIGURE("baking an animal for ray casts, with the first ray", 0.5) {
    Prey prey;
    for (auto _ : state) {
        state.PauseTiming();
        prey.runtime.Step();
        state.ResumeTiming();
        prey.BakeCollider();
    }
}

FIGURE("1,000 rays against an animal", 2) {
    Prey prey;
    Random::Seed(1);
    std::vector<std::pair<Vector3, Vector3>> rays;
    for (int i = 0; i < 1000; ++i) {
        Vector3 origin(Random::Float(-50, 50), Random::Float(0, 10), 100);
        Vector3 target = prey.skin->transform->TransformPoint(Random::Pick(prey.bakedMesh->positions));
        rays.emplace_back(origin, target - origin);
    }
    for (auto _ : state)
        for (const auto& [origin, direction] : rays)
            benchmark::DoNotOptimize(Physics::Ray(origin, direction, 300));
}
