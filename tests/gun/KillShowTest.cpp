// The kill replay: ends once and in time, restores the game's speed, and leaves nothing behind.
#include "engine/animation/ClipPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectTree.h"
#include "engine/frame/Time.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/HuntEvents.h"
#include "game/gun/HuntBullet.h"
#include "game/gun/show/HuntGameShow3D.h"
#include "game/gun/show/HuntHitShow3D.h"
#include "game/gun/show/HuntShowShaiZi.h"
#include "game/player/HunterGuideSystam.h"
#include "game/presentation/effects/EffectBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

struct KillShow : PlayerTest {
    KillShow() {
        Assets::Open("build/package");
        CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = true;
        auto scene = Assets::Load<ObjectTree>("Assets/HotRes/Scene/Hunt/Hunt");
        killReplays = Instantiate(scene->Original()->Child("HuntHitShow3D"))->Get<HuntGameShow3D>();
        bullet = Instantiate(Assets::Load<ObjectTree>("Assets/HotRes/Hunt/HuntBullet")->Original())
                     ->Get<HuntBullet>();
        device.runtime->Step();
    }
    // The wolf looks along z. The shot comes from its right and misses the part by `offset`.
    std::shared_ptr<RenderTexture> Kill(const std::string& route, E_BodyPort type,
                                        Vector3 offset = Vector3(0), Vector3 direction = -kRight) {
        Ref<SceneObject> wolf =
            Instantiate(Assets::Load<ObjectTree>("Assets/HotRes/Animal/Wolf")->Original());
        HuntShootMath trajectory{.FirDir = direction};
        for (const auto& part : wolf->AllBelow<HuntAnimalPart>())
            if (part->PartType == type) {
                trajectory.HitPart = part;
                trajectory.HitPoint = part->transform->Position() - direction * 0.05f + offset;
            }
        animalCopies.push_back(wolf);
        const Ref<SceneObject> wounds = wolf->Get<HuntAITransform>()->HitEffectParent;
        // Blood that is left from the hunt. The replay must remove it.
        const Ref<EffectBase> blood = Create("blood", wounds)->Add<EffectBase>();
        auto picture = killReplays->InitShow(route, trajectory, wolf, bullet);
        EXPECT_FALSE(blood);
        return picture;
    }

    float SlowestSpeedWithin(int seconds) {
        float slowestSpeed = 1;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            device.runtime->Step();
            slowestSpeed = std::min(slowestSpeed, Time::scale);
        }
        return slowestSpeed;
    }

    Ref<HuntGameShow3D> killReplays;
    Ref<HuntBullet> bullet;
    std::vector<Ref<SceneObject>> animalCopies;
};

TEST_F(KillShow, AllKillsOfARoundAreShownAtOnceAndEachReportsItsEnd) {
    EventCounter endCounter(ConstKey::Event_HunterBattleRoundShowEnd);
    const std::weak_ptr<RenderTexture> pictures[] = {
        Kill("a", E_BodyPort::Heart), Kill("b", E_BodyPort::Brain), Kill("c", E_BodyPort::Lung)};
    killReplays->Show();
    EXPECT_FLOAT_EQ(SlowestSpeedWithin(12), 0.01f);
    EXPECT_EQ(endCounter, 3);
    EXPECT_EQ(Hunt().BattleRoundEndAnimPlayEndCount, 3);
    EXPECT_EQ(Time::scale, 1);

    killReplays->HitHit3D();
    device.runtime->Step();
    for (const Ref<SceneObject>& copy : animalCopies) EXPECT_FALSE(copy);
    EXPECT_EQ(std::ranges::count_if(pictures, [](auto& each) { return !each.expired(); }), 2)
        << "kept for the next round";
    killReplays->ClearHitShow3D();
    EXPECT_TRUE(std::ranges::all_of(pictures, [](auto& each) { return each.expired(); }));
}

TEST_F(KillShow, TheBulletReachesATargetSlightlyBesideItsPath) {
    for (const auto& [height, slowestSpeed] : {std::pair(0.15f, 0.01f), {0.5f, 1.0f}}) {
        Kill("a", E_BodyPort::Brain, kUp * height);
        killReplays->Show();
        EXPECT_FLOAT_EQ(SlowestSpeedWithin(5), slowestSpeed) << height;
        killReplays->HitHit3D();
    }
}

TEST_F(KillShow, LeavingEarlyRestoresSpeedAndFreesMemory) {
    const std::weak_ptr<RenderTexture> picture = Kill("a", E_BodyPort::Heart);
    killReplays->Show();
    for (int frame = 0; frame < 5 * 60 && Time::scale == 1; ++frame) device.runtime->Step();
    EXPECT_FLOAT_EQ(Time::scale, 0.01f);
    killReplays->ClearHitShow3D();
    device.runtime->Step();
    EXPECT_EQ(Time::scale, 1);
    EXPECT_TRUE(picture.expired());
    EXPECT_FALSE(animalCopies[0]);
}

TEST_F(KillShow, EndsInTimeForALongAnimalAndWithoutOne) {
    EventCounter endCounter(ConstKey::Event_HunterBattleRoundShowEnd);
    Ref<SceneObject> wolf = Instantiate(Assets::Load<ObjectTree>("Assets/HotRes/Animal/Wolf")->Original());
    // Stretches the wolf, so that a bullet from behind has a long way to the heart.
    wolf->Child("Anim")->transform->SetLocalScale({2, 2, 5});
    HuntShootMath trajectory{.FirDir = kForward};
    for (const auto& part : wolf->AllBelow<HuntAnimalPart>())
        if (part->PartType == E_BodyPort::Heart) {
            trajectory.HitPart = part;
            trajectory.HitPoint = part->transform->Position() - kForward * 2.5f;
        }
    killReplays->InitShow("a", trajectory, wolf, bullet);
    killReplays->Show();
    device.runtime->Run(10);
    EXPECT_EQ(endCounter, 1);
    killReplays->HitHit3D();

    Kill("gone before", E_BodyPort::Heart);
    Kill("gone meanwhile", E_BodyPort::Heart);
    DestroyNow(animalCopies[0]);
    killReplays->Show();
    device.runtime->Run(1.5);
    DestroyNow(animalCopies[1]);
    device.runtime->Run(1);
    EXPECT_EQ(endCounter, 3);
}

TEST_F(KillShow, AHeadShotOnlyOpensAHoleInTheSkin) {
    Kill("a", E_BodyPort::Head);
    Ref<HuntAnimalPart> skin;
    for (const auto& part : animalCopies[0]->AllBelow<HuntAnimalPart>()) {
        if (part->PartType == E_BodyPort::Head)
            // Smaller than the skin, so the bullet meets the skin first.
            part->transform->SetLocalScale(Vector3(0.7f));
        if (part->PartType == E_BodyPort::Body) skin = part;
    }
    killReplays->Show();
    device.runtime->Run(4);
    EXPECT_GT(skin->Render->OwnMaterial()->Float("_alpha_amount"), 0) << "the bullet went through the skin";
    EXPECT_GT(skin->Render->OwnMaterial()->Vector("_Hole").w, 0)
        << "all of the skin is gone, not only a hole";
}

TEST_F(KillShow, TheSkinAlsoOpensFromBehind) {
    Kill("a", E_BodyPort::Heart, Vector3(0), kForward);
    killReplays->Show();
    device.runtime->Run(4);
    for (const auto& part : animalCopies[0]->AllBelow<HuntAnimalPart>())
        if (part->PartType == E_BodyPort::Body)
            EXPECT_GT(part->Render->OwnMaterial()->Float("_alpha_amount"), 0);
}

TEST_F(KillShow, AHeadShotIsNeverShownFromBehind) {
    Vector3 cameraPosition(0);
    for (bool isHeadTurned : {false, true}) {
        Kill("a", E_BodyPort::Brain);
        for (const auto& part : animalCopies.back()->AllBelow<HuntAnimalPart>())
            if (isHeadTurned && part->PartType == E_BodyPort::Brain)
                part->transform->SetForward(part->transform->Position() - cameraPosition);
        killReplays->Show();
        device.runtime->Run(0.2);
        const Vector3 positionBefore =
            std::exchange(cameraPosition, killReplays->ReplayOf("a")->showCamera->transform->Position());
        if (isHeadTurned)
            EXPECT_LT(cameraPosition.z * positionBefore.z, 0)
                << "the camera must be on the other side of the wolf";
        killReplays->HitHit3D();
    }
}

TEST_F(KillShow, TheDieRestsOnTheNumberThatWasRolled) {
    auto firstPicture = killReplays->ShowShaizi(1);
    device.runtime->Run(0.5);
    for (int number = 1; number <= 6; ++number) {
        EXPECT_EQ(killReplays->ShowShaizi(number), firstPicture) << "a new throw, the same picture";
        device.runtime->Run(4);
        EXPECT_EQ(killReplays->_ShaiZi3D->ShaoziAnim->State(), std::to_string(number));
        EXPECT_GE(killReplays->_ShaiZi3D->ShaoziAnim->NormalizedTime(), 1);
    }
    killReplays->HideShaizi();
    killReplays->HideShaizi();
    EXPECT_FALSE(killReplays->_ShaiZi3D->object->ActiveSelf());
    EXPECT_NE(killReplays->ShowShaizi(3), firstPicture);
}

} // namespace
