// Effects are reused from a pool: a returned one serves the next shot.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/physics/Collider.h"
#include "engine/render/effects/ParticleSystem.h"
#include "engine/render/models/MeshRenderer.h"
#include "game/presentation/effects/DecalSet.h"
#include "game/presentation/effects/EffectController.h"
#include "game/spare/presentation/AIShoot.h"
#include "game/spare/presentation/Glow.h"
#include "game/spare/presentation/LineRendererHelper.h"
#include "game/spare/presentation/ParticlesEndEvent.h"
#include "tests/assets/Packed.h"

using namespace game;

namespace {

constexpr EffectName kBlood = EffectName::PenXue02;

struct EffectTest : testing::Test {
    Packed package{
        {{"Assets/HotRes/Effect/PenXue02.json", R"({"components": [{"type": "EffectBase"}], "children": [
        {"name": "particle", "components": [{"type": "ParticleSystem", "seconds": 0.1, "burst": 3, "lifetime": [0.5, 0.5]}]}]})"}}};
    EffectController& effects = EffectController::Instance();
    Ref<SceneObject> place = Create("EffectPool");
};

TEST_F(EffectTest, AnEffectThatIsReturnedTwiceIsReusedOnce) {
    effects.PreLoad(kBlood, place);
    auto first = effects.Play(kBlood, place), second = effects.Play(kBlood, place, Vector3(2));
    Ref<EffectAbstract> one = first->effect, other = second->effect;
    ASSERT_NE(one, other);
    first->Recover();
    effects.Recover(one);
    EXPECT_FALSE(one->object->ActiveSelf());
    second->Recover();
    first = effects.Play(kBlood, place);
    second->Recover(); // has no effect, because it was already returned
    second = effects.Play(kBlood, place);
    EXPECT_EQ(first->effect, one);
    EXPECT_EQ(second->effect, other);
    EXPECT_EQ(other->transform->LocalScale(), Vector3(1));
    EXPECT_TRUE(one->object->ActiveSelf() && other->object->ActiveSelf());
    EXPECT_EQ(place->ChildCount(), 2);

    effects.ClearEffectPool();
    package.runtime.Step();
    EXPECT_EQ(place->ChildCount(), 0);
    EXPECT_TRUE(effects.Play(kBlood, place));
}

TEST_F(EffectTest, ReturnsToItsPoolAtItsEndIfRequested) {
    auto stays = effects.Play(kBlood, place), goes = effects.Play(kBlood, place),
         twice = effects.Play(kBlood, place);
    goes->SetDispear(true);
    int over = 0;
    twice->SetLoops(2).OnComplete([&] { ++over; }).SetDispear(true);
    package.runtime.Run(0.4);
    EXPECT_TRUE(goes->effect->object->ActiveSelf());
    package.runtime.Run(0.4);
    EXPECT_FALSE(goes->effect->object->ActiveSelf());
    EXPECT_TRUE(stays->effect->object->ActiveSelf() && twice->effect->object->ActiveSelf());
    package.runtime.Run(0.6);
    EXPECT_FALSE(twice->effect->object->ActiveSelf());
    EXPECT_EQ(over, 1);
}

TEST_F(EffectTest, ATracerFliesToItsEndOrTheFirstObstacle) {
    package.Add({{"Assets/HotRes/Effect/Zidan_NPC.json",
                  R"({"components": [{"type": "AIShoot", "bulletSpeed": 20}]})"}});
    const Ref<SceneObject> wall = Create("wall");
    wall->transform->SetPosition({0, 0, 30});
    wall->Add<BoxCollider>()->size = {9, 9, 1};
    auto fire = [&](Vector3 to) {
        auto shot = effects.Play(EffectName::Zidan_NPC, place);
        shot->SetDispear(true);
        shot->effect.As<AIShoot>()->SetPos({0, 0, 0}, to);
        return shot;
    };
    int begun = 0;
    auto free = fire({0, 1, 10}), stopped = fire({0, 1, 60}), nowhere = fire({0, 1, 0});
    free->OnStart([&] { ++begun; });
    package.runtime.Run(0.3);
    EXPECT_EQ(begun, 1);
    EXPECT_TRUE(free->effect->object->ActiveSelf());
    EXPECT_FALSE(nowhere->effect->object->ActiveSelf());
    EXPECT_NEAR(free->effect->transform->Position().z, 6, 0.8f);
    package.runtime.Run(0.4);
    EXPECT_FALSE(free->effect->object->ActiveSelf());
    EXPECT_TRUE(stopped->effect->object->ActiveSelf());
    package.runtime.Run(1);
    EXPECT_FALSE(stopped->effect->object->ActiveSelf()); // this tracer has hit the wall
    effects.ClearEffect(free->effect);
    EXPECT_NE(fire({0, 1, 5})->effect, free->effect);
}

TEST_F(EffectTest, BeamsAndGlowsHaveTheRightSize) {
    Ref<SceneObject> from = Create("from"), to = Create("to"), line = Create("line"),
                     picture = Create("picture");
    Ref<LineRenderer> beam = line->Add<LineRenderer>();
    beam->SetMaterial(std::make_shared<Material>("Unlit"));
    Ref<LineRendererHelper> helper = line->Add<LineRendererHelper>();
    helper->startTrans = from->transform;
    helper->MainTextureLength = 2;
    package.runtime.Step();
    EXPECT_TRUE(beam->points.empty());
    helper->endTrans = to->transform;
    to->transform->SetPosition({0, 3, 4});
    package.runtime.Step();
    EXPECT_EQ(beam->points.back(), Vector3(0, 3, 4));
    EXPECT_EQ(helper->Length.x, 10);

    Ref<blingbling> pulse = picture->Add<blingbling>();
    for (float light : {0.45f, 0.25f}) {
        package.runtime.Run(0.4);
        EXPECT_NEAR(pulse->Light(), light, 0.02f);
    }
}

TEST_F(EffectTest, ALightSweepsOverARifleRepeatedly) {
    Ref<SceneObject> rifle = Create("rifle");
    rifle->SetActive(false);
    Ref<MeshRenderer> steel = rifle->Add<MeshRenderer>();
    steel->materials = {std::make_shared<Material>(), std::make_shared<Material>()};
    rifle->Add<WeaponFlash>();
    rifle->SetActive(true);
    auto shines = [&](int part) {
        return steel->OwnMaterials()[static_cast<size_t>(part)]->ColorOf("_EmissionColor").g;
    };
    package.runtime.Run(4.8);
    EXPECT_GT(shines(0), 0.8f);
    EXPECT_EQ(shines(0), shines(1));
    package.runtime.Run(0.4);
    EXPECT_LT(shines(1), 0.2f);
    package.runtime.Run(3);
    rifle->SetActive(false);
    rifle->SetActive(true);
    EXPECT_EQ(shines(0), 0);
}

TEST_F(EffectTest, ASkinDissolvesInRealTimeAndCanStartOver) {
    Ref<SceneObject> wolf = Create("wolf");
    Ref<SkinnedMeshRenderer> skin = wolf->Add<SkinnedMeshRenderer>();
    skin->SetMaterial(std::make_shared<Material>());
    Ref<DissolveEff> effect = wolf->Add<DissolveEff>();
    auto gone = [&] { return skin->OwnMaterial()->Float("_alpha_amount"); };
    Time::scale = 0.1f;
    effect->Dissolve(0.8f, 1, 0.5f);
    package.runtime.Run(0.4);
    EXPECT_EQ(gone(), 0);
    package.runtime.Run(1.2);
    EXPECT_FLOAT_EQ(gone(), 0.8f);
    effect->Dissolve(1, 1, 0);
    EXPECT_EQ(gone(), 0);
    Time::scale = 1;
}

TEST_F(EffectTest, ABurstReportsItsEndEvenTheFirstTime) {
    Ref<SceneObject> burst = Create("burst");
    burst->SetActive(false);
    Ref<ParticleSystem> particles = burst->Add<ParticleSystem>();
    particles->seconds = 0.5f, particles->startDelay = 0.25f;
    int over = 0;
    burst->Add<ParticlesEndEvent>()->OnEndEvent.Add([&] { ++over; });
    for (int time = 1; time <= 2; ++time) {
        burst->SetActive(true);
        package.runtime.Run(0.7);
        EXPECT_EQ(over, time - 1);
        package.runtime.Run(0.1);
        EXPECT_EQ(over, time);
        burst->SetActive(false);
    }
}

TEST_F(EffectTest, DropsFallLessFarIfTheAnimalIsSmall) {
    auto depth = [&](float scale) {
        Ref<ParticleSystem> drops = Create("drops")->Add<ParticleSystem>();
        drops->transform->SetLocalScale(Vector3(scale));
        drops->burst = 1, drops->gravity = 7, drops->speed = drops->size = Vector2(0);
        drops->lifetime = Vector2(1);
        package.runtime.Run(0.5);
        return -drops->WorldBounds().min.y;
    };
    const float large = depth(1);
    EXPECT_GT(large, 0.5f);
    EXPECT_NEAR(depth(0.3f), 0.3f * large, 0.01f);
}

TEST_F(EffectTest, AMissingEffectIsSkippedAndLoggedOnce) {
    LogCapture log;
    for (int shot = 0; shot < 3; ++shot) EXPECT_FALSE(effects.Play(EffectName::Hit_Shui, place));
    effects.ClearEffectPool();
    EXPECT_FALSE(effects.Play(EffectName::Hit_Shui, place));
    EXPECT_EQ(log.Errors(), 1) << log.Text();
}

TEST(DecalSet, KeepsTheLatestMarks) {
    Runtime runtime;
    auto skin = Create("Body")->Add<SkinnedMeshRenderer>();
    skin->mesh = std::make_shared<Mesh>();
    skin->mesh->positions = {{-1, -1, 1}, {0, 1, 1}, {1, -1, 1}};
    skin->mesh->indices = {0, 1, 2};
    skin->mesh->bones.resize(3);
    skin->mesh->bindPoses = {Matrix4(1)};
    skin->joints = {Create("joint")->transform};
    auto marks = skin->object->Add<DecalSet>();
    marks->m_MaxDecals = 2;
    auto blood = std::make_shared<Material>("Unlit");
    auto eye = Create("eye");
    std::vector<Ref<SceneObject>> all;
    for (float x : {0.0f, 0.1f, 9.0f, 0.2f}) { // the third one misses the skin
        marks->AddDecal(*eye->transform, {x, 0, 1}, blood, 0.05f, 0);
        runtime.Step();
        if (x < 1) all.push_back(skin->object->Child(skin->object->ChildCount() - 1));
    }
    EXPECT_EQ(skin->object->ChildCount(), 2);
    EXPECT_TRUE(!all[0] && all[1] && all[2]);
}

} // namespace
