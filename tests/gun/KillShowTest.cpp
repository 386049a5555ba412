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
        shows = Instantiate(scene->Original()->Child("HuntHitShow3D"))->Get<HuntGameShow3D>();
        bullet = Instantiate(Assets::Load<ObjectTree>("Assets/HotRes/Hunt/HuntBullet")->Original())
                     ->Get<HuntBullet>();
        device.runtime->Step();
    }
    // The wolf looks along z. The shot comes from its right and misses the part by `aside`.
    std::shared_ptr<RenderTexture> Kill(const std::string& route, E_BodyPort type, Vector3 aside = Vector3(0),
                                        Vector3 way = -kRight) {
        Ref<SceneObject> wolf =
            Instantiate(Assets::Load<ObjectTree>("Assets/HotRes/Animal/Wolf")->Original());
        HuntShootMath shot{.FirDir = way};
        for (const auto& part : wolf->AllBelow<HuntAnimalPart>())
            if (part->PartType == type) {
                shot.HitPart = part;
                shot.HitPoint = part->transform->Position() - way * 0.05f + aside;
            }
        copies.push_back(wolf);
        const Ref<SceneObject> wounds = wolf->Get<HuntAITransform>()->HitEffectParent;
        // Blood that is left from the hunt. The replay must remove it.
        const Ref<EffectBase> blood = Create("blood", wounds)->Add<EffectBase>();
        auto picture = shows->InitShow(route, shot, wolf, bullet);
        EXPECT_FALSE(blood);
        return picture;
    }

    float SlowestWithin(int seconds) {
        float slowest = 1;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            device.runtime->Step();
            slowest = std::min(slowest, Time::scale);
        }
        return slowest;
    }

    Ref<HuntGameShow3D> shows;
    Ref<HuntBullet> bullet;
    std::vector<Ref<SceneObject>> copies;
};

TEST_F(KillShow, AllKillsOfARoundAreShownAtOnceAndEachReportsItsEnd) {
    EventCounter ended(ConstKey::Event_HunterBattleRoundShowEnd);
    const std::weak_ptr<RenderTexture> pictures[] = {
        Kill("a", E_BodyPort::Heart), Kill("b", E_BodyPort::Brain), Kill("c", E_BodyPort::Lung)};
    shows->Show();
    EXPECT_FLOAT_EQ(SlowestWithin(12), 0.01f);
    EXPECT_EQ(ended, 3);
    EXPECT_EQ(Hunt().BattleRoundEndAnimPlayEndCount, 3);
    EXPECT_EQ(Time::scale, 1);

    shows->HitHit3D();
    device.runtime->Step();
    for (const Ref<SceneObject>& copy : copies) EXPECT_FALSE(copy);
    EXPECT_EQ(std::ranges::count_if(pictures, [](auto& each) { return !each.expired(); }), 2)
        << "kept for the next round";
    shows->ClearHitShow3D();
    EXPECT_TRUE(std::ranges::all_of(pictures, [](auto& each) { return each.expired(); }));
}

TEST_F(KillShow, TheBulletReachesATargetSlightlyBesideItsPath) {
    for (const auto& [above, slowest] : {std::pair(0.15f, 0.01f), {0.5f, 1.0f}}) {
        Kill("a", E_BodyPort::Brain, kUp * above);
        shows->Show();
        EXPECT_FLOAT_EQ(SlowestWithin(5), slowest) << above;
        shows->HitHit3D();
    }
}

TEST_F(KillShow, LeavingEarlyRestoresSpeedAndFreesMemory) {
    const std::weak_ptr<RenderTexture> picture = Kill("a", E_BodyPort::Heart);
    shows->Show();
    for (int frame = 0; frame < 5 * 60 && Time::scale == 1; ++frame) device.runtime->Step();
    EXPECT_FLOAT_EQ(Time::scale, 0.01f);
    shows->ClearHitShow3D();
    device.runtime->Step();
    EXPECT_EQ(Time::scale, 1);
    EXPECT_TRUE(picture.expired());
    EXPECT_FALSE(copies[0]);
}

TEST_F(KillShow, EndsInTimeForALongAnimalAndWithoutOne) {
    EventCounter ended(ConstKey::Event_HunterBattleRoundShowEnd);
    Ref<SceneObject> wolf = Instantiate(Assets::Load<ObjectTree>("Assets/HotRes/Animal/Wolf")->Original());
    // Stretches the wolf, so that a bullet from behind has a long way to the heart.
    wolf->Child("Anim")->transform->SetLocalScale({2, 2, 5});
    HuntShootMath shot{.FirDir = kForward};
    for (const auto& part : wolf->AllBelow<HuntAnimalPart>())
        if (part->PartType == E_BodyPort::Heart) {
            shot.HitPart = part;
            shot.HitPoint = part->transform->Position() - kForward * 2.5f;
        }
    shows->InitShow("a", shot, wolf, bullet);
    shows->Show();
    device.runtime->Run(10);
    EXPECT_EQ(ended, 1);
    shows->HitHit3D();

    Kill("gone before", E_BodyPort::Heart);
    Kill("gone meanwhile", E_BodyPort::Heart);
    DestroyNow(copies[0]);
    shows->Show();
    device.runtime->Run(1.5);
    DestroyNow(copies[1]);
    device.runtime->Run(1);
    EXPECT_EQ(ended, 3);
}

TEST_F(KillShow, AHeadShotOnlyOpensAHoleInTheSkin) {
    Kill("a", E_BodyPort::Head);
    Ref<HuntAnimalPart> hide;
    for (const auto& part : copies[0]->AllBelow<HuntAnimalPart>()) {
        if (part->PartType == E_BodyPort::Head)
            // Smaller than the skin, so the bullet meets the skin first.
            part->transform->SetLocalScale(Vector3(0.7f));
        if (part->PartType == E_BodyPort::Body) hide = part;
    }
    shows->Show();
    device.runtime->Run(4);
    EXPECT_GT(hide->Render->OwnMaterial()->Float("_alpha_amount"), 0) << "the bullet went through the skin";
    EXPECT_GT(hide->Render->OwnMaterial()->Vector("_Hole").w, 0)
        << "all of the skin is gone, not only a hole";
}

TEST_F(KillShow, TheSkinAlsoOpensFromBehind) {
    Kill("a", E_BodyPort::Heart, Vector3(0), kForward);
    shows->Show();
    device.runtime->Run(4);
    for (const auto& part : copies[0]->AllBelow<HuntAnimalPart>())
        if (part->PartType == E_BodyPort::Body)
            EXPECT_GT(part->Render->OwnMaterial()->Float("_alpha_amount"), 0);
}

TEST_F(KillShow, AHeadShotIsNeverShownFromBehind) {
    Vector3 eye(0);
    for (bool turned : {false, true}) {
        Kill("a", E_BodyPort::Brain);
        for (const auto& part : copies.back()->AllBelow<HuntAnimalPart>())
            if (turned && part->PartType == E_BodyPort::Brain)
                part->transform->SetForward(part->transform->Position() - eye);
        shows->Show();
        device.runtime->Run(0.2);
        const Vector3 before = std::exchange(eye, shows->Shown("a")->showCamera->transform->Position());
        if (turned) EXPECT_LT(eye.z * before.z, 0) << "the camera must be on the other side of the wolf";
        shows->HitHit3D();
    }
}

TEST_F(KillShow, TheDieRestsOnTheNumberThatWasRolled) {
    auto first = shows->ShowShaizi(1);
    device.runtime->Run(0.5);
    for (int number = 1; number <= 6; ++number) {
        EXPECT_EQ(shows->ShowShaizi(number), first) << "a new throw, the same picture";
        device.runtime->Run(4);
        EXPECT_EQ(shows->_ShaiZi3D->ShaoziAnim->State(), std::to_string(number));
        EXPECT_GE(shows->_ShaiZi3D->ShaoziAnim->NormalizedTime(), 1);
    }
    shows->HideShaizi();
    shows->HideShaizi();
    EXPECT_FALSE(shows->_ShaiZi3D->object->ActiveSelf());
    EXPECT_NE(shows->ShowShaizi(3), first);
}

} // namespace
