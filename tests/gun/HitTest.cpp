// Shots at an animal made of boxes: which part counts, and that the animal is unchanged afterwards.
#include <algorithm>

#include "engine/animation/TimelinePlayer.h"
#include "engine/scene/Layers.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/FormatText.h"
#include "game/gun/hit/HitResolution.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

struct BoxAnimal : PlayerTest {
    // Thin plates one behind the other in the bullet's path, each with its distance from the first one.
    struct Plate {
        E_BodyPort type;
        float distance;
    };
    void MakeAnimal(const std::vector<Plate>& plates) {
        view = Create("Beast")->Add<HuntAITransform>();
        animal = std::make_shared<NoneAI>(AIInfo(), nullptr);
        animal->hp = 100;
        animal->aiView = view;
        view->parent = animal.get();
        view->Timeline = view->object->Add<TimelinePlayer>();
        view->Timeline->Play();
        view->HuntingPrey = std::make_shared<HuntingPrey>();
        view->HuntingPrey->HP = 100;
        view->HuntingPrey->HeartScore = view->HuntingPrey->BrainScore = 0.1f;
        view->HuntingPrey->k1 = view->HuntingPrey->k2 = view->HuntingPrey->k3 = 1;
        for (const auto& [type, distance] : plates) {
            Ref<SceneObject> plate = Create(ToText(type), view->object);
            plate->layer = Layers::Index("NPC");
            plate->transform->SetPosition({0, 0, 10 + distance});
            plate->Add<HuntAnimalPart>()->PartType = type;
            auto box = plate->Add<BoxCollider>();
            box->size = {1, 1, 0.001f};
            box->center = {0, 0, 0.0005f};
            colliders.push_back(box);
        }
    }
    ArrivedShot MakeShot(float penetration) {
        bullet->SetActive(true);
        bullet->transform->SetPosition({0, 0, 9});
        return {.Bullet = bullet,
                .Hit = Physics::Ray({0, 0, 9}, kForward, 5),
                .Power = {.Damage = 10, .Penetration = penetration}};
    }
    bool AreCollidersEnabled() const {
        return std::ranges::all_of(colliders, [](auto& each) { return each->Enabled(); });
    }

    Ref<SceneObject> bullet = Create("bullet");
    Ref<HuntAITransform> view;
    std::shared_ptr<NoneAI> animal;
    std::vector<Ref<Collider>> colliders;
    HitResolution hitResolution;
};

TEST_F(BoxAnimal, TheBulletStopsAtItsPenetrationOrAtBrainOrHeart) {
    using enum E_BodyPort;
    const struct {
        std::vector<Plate> plates;
        float penetration;
        E_BodyPort scoredPart;
        float scoredDistance; // metres from the point of entry to the point that is scored
    } shots[] = {
        {{{Body, 0}, {Heart, 0.2f}}, 1, Heart, 0.2f},
        {{{Body, 0}, {Lung, 0.2f}}, 1, Lung, 0},
        {{{Body, 0}, {Lung, 0.2f}, {Heart, 0.3f}, {Brain, 0.4f}}, 1, Heart, 0.3f},
        // Each part on the way uses up penetration: as much as its distance from the point of entry.
        {{{Body, 0}, {Body, 0.3f}, {Body, 0.5f}, {Heart, 0.6f}}, 1, Body, 0},
        {{{Body, 0}, {Heart, 0.2f}}, 0, Body, 0},
        {{{Head, 0}, {Brain, 0.1f}}, 0.05f, Head, 0},
    };
    for (const auto& [plates, penetration, scoredPart, scoredDistance] : shots) {
        SCOPED_TRACE(ToText(scoredPart) + " at " + ToText(scoredDistance));
        colliders.clear();
        MakeAnimal(plates);
        std::optional<HuntShootScore> score;
        Hunt().OnBulletResult = [&](const HuntShootMath& trajectory, const HuntShootScore& newScore,
                                    std::function<void()>) {
            EXPECT_FALSE(score) << "reported twice";
            score = newScore;
            EXPECT_NEAR(trajectory.HitPoint.z, 10 + scoredDistance, 0.002f);
            EXPECT_TRUE(AreCollidersEnabled());
            EXPECT_TRUE(view->Timeline->Paused()); // until the match has accepted the result
        };
        hitResolution.OnHit(MakeShot(penetration));
        EXPECT_TRUE(view->Timeline->Paused());
        device.runtime->Run(0.1);
        ASSERT_TRUE(score);
        EXPECT_EQ(score->BodyPart, scoredPart);
        EXPECT_EQ(score->Ai, animal.get());
        EXPECT_TRUE(view->Timeline->Playing());
        EXPECT_FALSE(bullet->ActiveSelf());
        DestroyNow(view->object);
    }
}

TEST_F(BoxAnimal, AShotWithoutAResultLeavesTheAnimalUnchanged) {
    MakeAnimal({{E_BodyPort::Body, 0}, {E_BodyPort::Heart, 0.2f}});
    int resultCount = 0;
    Hunt().OnBulletResult = [&](auto&&...) { ++resultCount; };
    hitResolution.OnHit(MakeShot(1));
    hitResolution.Stop();
    EXPECT_TRUE(view->Timeline->Playing());
    hitResolution.OnHit(MakeShot(1));
    bullet->SetActive(false); // the match ends in the meantime
    device.runtime->Run(0.1);
    EXPECT_TRUE(view->Timeline->Playing());
    EXPECT_TRUE(AreCollidersEnabled());
    EXPECT_EQ(resultCount, 0);
}

TEST_F(BoxAnimal, AMissAndADeadAnimalGiveNoPoints) {
    MakeAnimal({{E_BodyPort::Body, 0}});
    std::vector<HuntShootScore> scores;
    Hunt().OnBulletResult = [&](const HuntShootMath&, const HuntShootScore& score, std::function<void()>) {
        scores.push_back(score);
    };
    ArrivedShot miss = MakeShot(1);
    miss.Hit = {};
    hitResolution.OnHit(miss);
    device.runtime->Run(0.1);
    animal->ChangeHp(100);
    hitResolution.OnHit(MakeShot(1));
    device.runtime->Run(0.1);
    ASSERT_EQ(scores.size(), 2u);
    for (const HuntShootScore& score : scores) {
        EXPECT_EQ(score.BodyPart, E_BodyPort::None);
        EXPECT_EQ(score.PreyId, -1);
        EXPECT_FALSE(score.Ai);
        EXPECT_EQ(score.ScorePrecision, 0);
    }
}

} // namespace
