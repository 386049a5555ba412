// The rifle in use: the hunter's buffs and the game's speed, from the first touch to the result of the shot.
#include <gtest/gtest.h>

#include "game/battle/BattleEffectCtrl.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/presentation/effects/EffectBase.h"
#include "tests/gun/Range.h"

using namespace game;

namespace {

struct Rifle : Range {
    SniperGunHunt& gun = *role->HuntRifle();
    const Camera& camera = *role->camera->environCamera->camera;

    std::string BuffNames() const {
        std::string names;
        for (const auto& buff : role->Buffs().buff())
            names += (names.empty() ? "" : " ") + ToText(buff->buffID);
        return names;
    }
    bool AreHandsVisible() const { return role->viewMode->FirstBelow<Renderer>()->Enabled(); }
    void FireAhead() {
        Hunt().BulletStartPos = camera.Size() / 2.f;
        gun.Fire(Hunt().BulletStartPos);
    }
};

TEST_F(Rifle, StatesAndSpeedsFollowAShot) {
    const float scopeSpeed = 1 / gun.HunterWeaponInfo.hunterWeaponData->bulletTime;
    const float flightSpeed =
        glm::distance(wolf->aiView->transform->Position(), camera.transform->Position()) /
        gun.HuntBullet->Speed;
    const struct {
        const char* name;
        std::function<void()> action;
        const char* states;
        float speed;
        bool areHandsVisible;
        float fov;
    } steps[] = {
        {"pressed", [&] { gun.OpenScope(12); }, "GunOpenAim", 1, true, 60},
        {"the rifle rises, and nothing is close yet", [&] { Frames(0.15); }, "GunOpenAim", 1, true, 60},
        {"the scope is up", [&] { Frames(0.2); }, "GunAim", scopeSpeed, false, 12},
        {"another zoom", [&] { gun.OpenScope(8, 0); }, "GunAim", scopeSpeed, false, 8},
        {"the trigger", [&] { FireAhead(); }, "GunAim HuntGunFire GunInterval", flightSpeed, false, 8},
        {"a miss, seen long after it has passed the wolf",
         [&] { FramesUntil([&] { return result.has_value(); }); }, "GunAim HuntGunFire GunInterval", 1, false,
         8},
        {"taken", [&] { onResolved(); }, "GunAim GunInterval", 1, false, 8},
        {"closed", [&] { gun.CloseScope(); }, "GunInterval GunCloseAim", 1, true, 60},
        {"at rest", [&] { Frames(4); }, "", 1, true, 60},
    };
    for (const auto& [name, action, states, speed, areHandsVisible, fov] : steps) {
        SCOPED_TRACE(name);
        action();
        EXPECT_EQ(BuffNames(), states);
        EXPECT_NEAR(Time::scale, speed, 0.02f);
        EXPECT_EQ(AreHandsVisible(), areHandsVisible);
        EXPECT_FLOAT_EQ(camera.fieldOfView, fov);
    }
    EXPECT_FALSE(gun.IsBulletFly);
    EXPECT_EQ(gun.currentBulletCount, gun.maxCount - 1);
}

TEST_F(Rifle, OnlyTheRifleInUseReacts) {
    auto idleRifle = role->HuntRifle();
    role->gun = nullptr;
    idleRifle->IsActive = false;
    idleRifle->ActiveWeapon(false);
    role->ChangeToWeapon(Rifles().GetWeapon(659902)->weaponInfo);
    role->ChangeBullet(nullptr, 500); // a plain bullet
    ASSERT_TRUE(role->HuntRifle()->HuntBullet);
    role->gun->OpenScope(12);
    Frames(0.35);
    EXPECT_FLOAT_EQ(Time::scale, 1 / role->HuntRifle()->HunterWeaponInfo.hunterWeaponData->bulletTime);
    EXPECT_NE(Time::scale, 1 / idleRifle->HunterWeaponInfo.hunterWeaponData->bulletTime);
}

TEST_F(Rifle, ABulletFliesThreeHundredMetresAtMost) {
    rig->transform->SetEulerAngles({-60, 0, 0}); // into the sky
    FireAhead();
    ASSERT_TRUE(gun.HuntBullet->object->ActiveSelf());
    ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }));
    EXPECT_FALSE(result->Ai);
    EXPECT_NEAR(glm::distance(trajectory.HitPoint, trajectory.FirePoint), 300, 10);
    EXPECT_FALSE(gun.HuntBullet->object->ActiveSelf());

    onResolved();
    gun.currentBulletCount = 0;
    FireAhead();
    EXPECT_FALSE(gun.IsBulletFly);
    CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = false;
    gun.currentBulletCount = 1;
    FireAhead();
    EXPECT_EQ(gun.currentBulletCount, 1); // bullets are free in the tutorial
}

TEST_F(Rifle, ABulletWhoseRifleIsGoneHasNoResult) {
    rig->transform->SetEulerAngles({12, 0, 0});
    const Vector3 direction = camera.transform->Forward();
    const auto groundHit =
        Physics::Ray(camera.transform->Position(), direction, 300, Layers::Mask({"Ground"}));
    ASSERT_TRUE(groundHit);
    FireAhead();
    gun.HuntBullet->transform->SetPosition(groundHit->point -
                                           0.2f * direction); // hits the ground in the next frame
    role->gun = nullptr;
    Frames(0.5);
    EXPECT_FALSE(result);
}

TEST_F(Rifle, AMissShowsDustWhereItHitsTheGround) {
    Hunt().Append(std::make_unique<BattleEffectCtrl>());
    rig->transform->SetEulerAngles({12, 0, 0});
    for (bool isRecorded : {false, true}) {
        const auto groundHit = Physics::Ray(camera.transform->Position(), camera.transform->Forward(), 300,
                                            Layers::Mask({"Ground"}));
        ASSERT_TRUE(groundHit);
        if (isRecorded)
            gun.AiFire({.AIID = -1}, {.IsShoot = true, .HitPoint = {0, 0, groundHit->distance - 1}});
        result.reset();
        FireAhead();
        Ref<EffectAbstract> dust;
        ASSERT_TRUE(FramesUntil([&] {
            dust = BattleController::Instance().effectTransform()->FirstBelow<EffectAbstract>();
            return bool(dust);
        }));
        EXPECT_EQ(dust->name, EffectName::Hit_Grass);
        EXPECT_LT(glm::distance(dust->transform->Position(), groundHit->point), 0.5f);
        EXPECT_FALSE(result) << "the scope would close before the dust is seen";
        ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }));
        EXPECT_FALSE(result->Ai);
        onResolved();
        Frames(4); // until the rifle is ready again and the dust is gone
    }
}

TEST_F(Rifle, ARecordedShotTakesItsRecordedTimeDespiteObstacles) {
    gun.AiFire({.AIID = 128, .Ring = 7, .ScoreP = 140, .Damage = 30, .HuntPartType = E_BodyPort::Lung},
               {.AIID = 128, .IsShoot = true, .HitPoint = {0, 2, 90}, .FirePoint = {0, 2, 0}});
    rig->transform->SetEulerAngles({60, 0, 0}); // into the ground
    FireAhead();
    const double fireTime = Time::time;
    ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }));
    EXPECT_NEAR(Time::time - fireTime, 90 / gun.HuntBullet->Speed, 0.02);
    EXPECT_EQ(result->ScorePrecision, 140);
    EXPECT_EQ(wolf->hp, wolf->MaxHp - 30);
}

TEST_F(Rifle, TurnsTheHunterTowardsAPoint) {
    const Vector3 point(30, 8, 30);
    auto angleToPoint = [&] {
        return Angle(role->transform->Forward(), point - role->camera->transform->Position());
    };
    const float angleBefore = angleToPoint();
    gun.AimToPoint(point, 1);
    Frames(0.5);
    EXPECT_NEAR(angleToPoint(), angleBefore / 2, 2);
    Frames(0.6);
    EXPECT_NEAR(angleToPoint(), 0, 0.01);
    gun.AimToPoint({0, 2, 50}, 0);
    EXPECT_GT(angleToPoint(), 20) << "at once";
}

TEST_F(Rifle, FollowsATargetUntilItGoes) {
    const Ref<Transform> target = Create("target")->transform, cameraTransform = camera.object->transform;
    target->SetPosition({20, 5, 40});
    auto angleToTarget = [&] {
        return Angle(cameraTransform->Forward(), target->Position() - cameraTransform->Position());
    };
    gun.LockTarget(target);
    Frames(1);
    EXPECT_NEAR(angleToTarget(), 0, 0.1);
    EXPECT_NEAR(gun._AngleSpeed, 13, 0.2) << "it must accelerate";
    DestroyNow(target->object);
    const Vector3 forwardBefore = cameraTransform->Forward();
    Frames(0.2);
    EXPECT_EQ(cameraTransform->Forward(), forwardBefore);
}

TEST_F(Rifle, APartShowsTheModelOfItsLevel) {
    Ref<GunPart> part = Create("sights")->Add<GunPart>();
    part->Update = {Create("plain"), Create("fine")};
    auto shownModel = [&] { return part->object->ChildCount() == 1 ? part->object->Child(0)->name : "?"; };
    part->Init(0);
    EXPECT_EQ(shownModel(), "plain");
    for (int level : {1, 7, -1}) { // there is no level 7
        part->SetLevel(level);
        Frames(0.1);
        EXPECT_EQ(shownModel(), "fine");
        EXPECT_EQ(part->Level(), 1);
    }
    part->SetLevel(0);
    Frames(0.1);
    EXPECT_EQ(shownModel(), "plain") << "the old part is still there";
}

TEST_F(Rifle, TakesAPartForEachMount) {
    GunView& gunView = *gun.gunView;
    Ref<GunPart> silencers = Create("silencers")->Add<GunPart>();
    silencers->EGunPart = E_GunPart::Silencer;
    silencers->Update = {Create("short"), Create("long")};
    Create("zidan", silencers->Update[1]);
    gunView.GunParts = {silencers};
    const struct {
        int level;
        const char *modelName, *firePointName;
    } levels[] = {
        {1, "short", "qiangKouRoot"}, {2, "long", "zidan"}, {9, "long", "zidan"}, {0, "", "qiangKouRoot"}};
    for (const auto& [level, modelName, firePointName] : levels) {
        gunView.LoadPart({{E_GunPart::Silencer, level}});
        Ref<SceneObject> part = gunView.qiangKouRoot->object->Child(0);
        EXPECT_EQ(part ? part->name : "", modelName);
        EXPECT_EQ(gunView.bulletFirePoint->object->name, firePointName);
    }
    // A new part slides into place.
    gunView.LoadPart({{E_GunPart::Silencer, 1}}, WeaponPartName::Muffler);
    Ref<SceneObject> part = gunView.qiangKouRoot->object->Child(0);
    EXPECT_EQ(part->transform->LocalPosition(), Vector3(0, 0, -0.5f));
    Frames(1.1);
    EXPECT_EQ(part->transform->LocalPosition(), Vector3(0));

    const GunView::Models customModels{{E_GunPart::Clip, {Create("drum")}}};
    gunView.LoadPart({{E_GunPart::Silencer, 1}, {E_GunPart::Clip, 1}}, WeaponPartName::None, &customModels);
    EXPECT_EQ(gunView.qiangKouRoot->object->ChildCount(), 0) << "only the given parts may be fitted";
    EXPECT_EQ(gunView.danJiaRoot->object->Child(0)->name, "drum");
}

} // namespace
