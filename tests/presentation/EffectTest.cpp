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
    Ref<SceneObject> poolParent = Create("EffectPool");
};

TEST_F(EffectTest, AnEffectThatIsReturnedTwiceIsReusedOnce) {
    effects.PreLoad(kBlood, poolParent);
    auto firstPlay = effects.Play(kBlood, poolParent),
         secondPlay = effects.Play(kBlood, poolParent, Vector3(2));
    Ref<EffectAbstract> firstEffect = firstPlay->effect, secondEffect = secondPlay->effect;
    ASSERT_NE(firstEffect, secondEffect);
    firstPlay->Recover();
    effects.Recover(firstEffect);
    EXPECT_FALSE(firstEffect->object->ActiveSelf());
    secondPlay->Recover();
    firstPlay = effects.Play(kBlood, poolParent);
    secondPlay->Recover(); // has no effect, because it was already returned
    secondPlay = effects.Play(kBlood, poolParent);
    EXPECT_EQ(firstPlay->effect, firstEffect);
    EXPECT_EQ(secondPlay->effect, secondEffect);
    EXPECT_EQ(secondEffect->transform->LocalScale(), Vector3(1));
    EXPECT_TRUE(firstEffect->object->ActiveSelf() && secondEffect->object->ActiveSelf());
    EXPECT_EQ(poolParent->ChildCount(), 2);

    effects.ClearEffectPool();
    package.runtime.Step();
    EXPECT_EQ(poolParent->ChildCount(), 0);
    EXPECT_TRUE(effects.Play(kBlood, poolParent));
}

TEST_F(EffectTest, ReturnsToItsPoolAtItsEndIfRequested) {
    auto stayingPlay = effects.Play(kBlood, poolParent), returningPlay = effects.Play(kBlood, poolParent),
         loopingPlay = effects.Play(kBlood, poolParent);
    returningPlay->SetDispear(true);
    int completionCount = 0;
    loopingPlay->SetLoops(2).OnComplete([&] { ++completionCount; }).SetDispear(true);
    package.runtime.Run(0.4);
    EXPECT_TRUE(returningPlay->effect->object->ActiveSelf());
    package.runtime.Run(0.4);
    EXPECT_FALSE(returningPlay->effect->object->ActiveSelf());
    EXPECT_TRUE(stayingPlay->effect->object->ActiveSelf() && loopingPlay->effect->object->ActiveSelf());
    package.runtime.Run(0.6);
    EXPECT_FALSE(loopingPlay->effect->object->ActiveSelf());
    EXPECT_EQ(completionCount, 1);
}

TEST_F(EffectTest, ATracerFliesToItsEndOrTheFirstObstacle) {
    package.Add({{"Assets/HotRes/Effect/Zidan_NPC.json",
                  R"({"components": [{"type": "AIShoot", "bulletSpeed": 20}]})"}});
    const Ref<SceneObject> wall = Create("wall");
    wall->transform->SetPosition({0, 0, 30});
    wall->Add<BoxCollider>()->size = {9, 9, 1};
    auto fireTracer = [&](Vector3 target) {
        auto tracer = effects.Play(EffectName::Zidan_NPC, poolParent);
        tracer->SetDispear(true);
        tracer->effect.As<AIShoot>()->SetPos({0, 0, 0}, target);
        return tracer;
    };
    int startCount = 0;
    auto freeTracer = fireTracer({0, 1, 10}), blockedTracer = fireTracer({0, 1, 60}),
         shortTracer = fireTracer({0, 1, 0});
    freeTracer->OnStart([&] { ++startCount; });
    package.runtime.Run(0.3);
    EXPECT_EQ(startCount, 1);
    EXPECT_TRUE(freeTracer->effect->object->ActiveSelf());
    EXPECT_FALSE(shortTracer->effect->object->ActiveSelf());
    EXPECT_NEAR(freeTracer->effect->transform->Position().z, 6, 0.8f);
    package.runtime.Run(0.4);
    EXPECT_FALSE(freeTracer->effect->object->ActiveSelf());
    EXPECT_TRUE(blockedTracer->effect->object->ActiveSelf());
    package.runtime.Run(1);
    EXPECT_FALSE(blockedTracer->effect->object->ActiveSelf()); // this tracer has hit the wall
    effects.ClearEffect(freeTracer->effect);
    EXPECT_NE(fireTracer({0, 1, 5})->effect, freeTracer->effect);
}

TEST_F(EffectTest, BeamsAndGlowsHaveTheRightSize) {
    Ref<SceneObject> from = Create("from"), to = Create("to"), line = Create("line"),
                     glow = Create("picture");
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

    Ref<blingbling> pulse = glow->Add<blingbling>();
    for (float expectedLight : {0.45f, 0.25f}) {
        package.runtime.Run(0.4);
        EXPECT_NEAR(pulse->Light(), expectedLight, 0.02f);
    }
}

TEST_F(EffectTest, ALightSweepsOverARifleRepeatedly) {
    Ref<SceneObject> rifle = Create("rifle");
    rifle->SetActive(false);
    Ref<MeshRenderer> renderer = rifle->Add<MeshRenderer>();
    renderer->materials = {std::make_shared<Material>(), std::make_shared<Material>()};
    rifle->Add<WeaponFlash>();
    rifle->SetActive(true);
    auto emissionOf = [&](int materialIndex) {
        return renderer->OwnMaterials()[static_cast<size_t>(materialIndex)]->ColorOf("_EmissionColor").g;
    };
    package.runtime.Run(4.8);
    EXPECT_GT(emissionOf(0), 0.8f);
    EXPECT_EQ(emissionOf(0), emissionOf(1));
    package.runtime.Run(0.4);
    EXPECT_LT(emissionOf(1), 0.2f);
    package.runtime.Run(3);
    rifle->SetActive(false);
    rifle->SetActive(true);
    EXPECT_EQ(emissionOf(0), 0);
}

TEST_F(EffectTest, ASkinDissolvesInRealTimeAndCanStartOver) {
    Ref<SceneObject> wolf = Create("wolf");
    Ref<SkinnedMeshRenderer> skin = wolf->Add<SkinnedMeshRenderer>();
    skin->SetMaterial(std::make_shared<Material>());
    Ref<DissolveEff> effect = wolf->Add<DissolveEff>();
    auto dissolvedFraction = [&] { return skin->OwnMaterial()->Float("_alpha_amount"); };
    Time::scale = 0.1f;
    effect->Dissolve(0.8f, 1, 0.5f);
    package.runtime.Run(0.4);
    EXPECT_EQ(dissolvedFraction(), 0);
    package.runtime.Run(1.2);
    EXPECT_FLOAT_EQ(dissolvedFraction(), 0.8f);
    effect->Dissolve(1, 1, 0);
    EXPECT_EQ(dissolvedFraction(), 0);
    Time::scale = 1;
}

TEST_F(EffectTest, ABurstReportsItsEndEvenTheFirstTime) {
    Ref<SceneObject> burst = Create("burst");
    burst->SetActive(false);
    Ref<ParticleSystem> particles = burst->Add<ParticleSystem>();
    particles->seconds = 0.5f, particles->startDelay = 0.25f;
    int endCount = 0;
    burst->Add<ParticlesEndEvent>()->OnEndEvent.Add([&] { ++endCount; });
    for (int burstNumber = 1; burstNumber <= 2; ++burstNumber) {
        burst->SetActive(true);
        package.runtime.Run(0.7);
        EXPECT_EQ(endCount, burstNumber - 1);
        package.runtime.Run(0.1);
        EXPECT_EQ(endCount, burstNumber);
        burst->SetActive(false);
    }
}

TEST_F(EffectTest, DropsFallLessFarIfTheAnimalIsSmall) {
    auto fallDepth = [&](float scale) {
        Ref<ParticleSystem> drops = Create("drops")->Add<ParticleSystem>();
        drops->transform->SetLocalScale(Vector3(scale));
        drops->burst = 1, drops->gravity = 7, drops->speed = drops->size = Vector2(0);
        drops->lifetime = Vector2(1);
        package.runtime.Run(0.5);
        return -drops->WorldBounds().min.y;
    };
    const float largeDepth = fallDepth(1);
    EXPECT_GT(largeDepth, 0.5f);
    EXPECT_NEAR(fallDepth(0.3f), 0.3f * largeDepth, 0.01f);
}

TEST_F(EffectTest, AMissingEffectIsSkippedAndLoggedOnce) {
    LogCapture log;
    for (int shot = 0; shot < 3; ++shot) EXPECT_FALSE(effects.Play(EffectName::Hit_Shui, poolParent));
    effects.ClearEffectPool();
    EXPECT_FALSE(effects.Play(EffectName::Hit_Shui, poolParent));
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
    auto decals = skin->object->Add<DecalSet>();
    decals->m_MaxDecals = 2;
    auto bloodMaterial = std::make_shared<Material>("Unlit");
    auto origin = Create("eye");
    std::vector<Ref<SceneObject>> decalObjects;
    for (float x : {0.0f, 0.1f, 9.0f, 0.2f}) { // the third one misses the skin
        decals->AddDecal(*origin->transform, {x, 0, 1}, bloodMaterial, 0.05f, 0);
        runtime.Step();
        if (x < 1) decalObjects.push_back(skin->object->Child(skin->object->ChildCount() - 1));
    }
    EXPECT_EQ(skin->object->ChildCount(), 2);
    EXPECT_TRUE(!decalObjects[0] && decalObjects[1] && decalObjects[2]);
}

} // namespace
