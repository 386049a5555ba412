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
    const Camera& eye = *role->camera->environCamera->camera;

    std::string States() const {
        std::string all;
        for (const auto& buff : role->Buffs().buff()) all += (all.empty() ? "" : " ") + ToText(buff->buffID);
        return all;
    }
    bool HandsAreSeen() const { return role->viewMode->FirstBelow<Renderer>()->Enabled(); }
    void FireAhead() {
        Hunt().BulletStartPos = eye.Size() / 2.f;
        gun.Fire(Hunt().BulletStartPos);
    }
};

TEST_F(Rifle, StatesAndSpeedsFollowAShot) {
    const float slow = 1 / gun.HunterWeaponInfo.hunterWeaponData->bulletTime;
    const float flight =
        glm::distance(wolf->aiView->transform->Position(), eye.transform->Position()) / gun.HuntBullet->Speed;
    const struct {
        const char* moment;
        std::function<void()> comes;
        const char* states;
        float speed;
        bool hands;
        float view;
    } moments[] = {
        {"pressed", [&] { gun.OpenScope(12); }, "GunOpenAim", 1, true, 60},
        {"the rifle rises, and nothing is close yet", [&] { Frames(0.15); }, "GunOpenAim", 1, true, 60},
        {"the scope is up", [&] { Frames(0.2); }, "GunAim", slow, false, 12},
        {"another zoom", [&] { gun.OpenScope(8, 0); }, "GunAim", slow, false, 8},
        {"the trigger", [&] { FireAhead(); }, "GunAim HuntGunFire GunInterval", flight, false, 8},
        {"a miss, seen long after it has passed the wolf",
         [&] { FramesUntil([&] { return result.has_value(); }); }, "GunAim HuntGunFire GunInterval", 1, false,
         8},
        {"taken", [&] { taken(); }, "GunAim GunInterval", 1, false, 8},
        {"closed", [&] { gun.CloseScope(); }, "GunInterval GunCloseAim", 1, true, 60},
        {"at rest", [&] { Frames(4); }, "", 1, true, 60},
    };
    for (const auto& [moment, comes, states, speed, hands, view] : moments) {
        SCOPED_TRACE(moment);
        comes();
        EXPECT_EQ(States(), states);
        EXPECT_NEAR(Time::scale, speed, 0.02f);
        EXPECT_EQ(HandsAreSeen(), hands);
        EXPECT_FLOAT_EQ(eye.fieldOfView, view);
    }
    EXPECT_FALSE(gun.IsBulletFly);
    EXPECT_EQ(gun.currentBulletCount, gun.maxCount - 1);
}

TEST_F(Rifle, OnlyTheRifleInUseReacts) {
    auto waiting = role->HuntRifle();
    role->gun = nullptr;
    waiting->IsActive = false;
    waiting->ActiveWeapon(false);
    role->ChangeToWeapon(Rifles().GetWeapon(659902)->weaponInfo);
    role->ChangeBullet(nullptr, 500); // a plain bullet
    ASSERT_TRUE(role->HuntRifle()->HuntBullet);
    role->gun->OpenScope(12);
    Frames(0.35);
    EXPECT_FLOAT_EQ(Time::scale, 1 / role->HuntRifle()->HunterWeaponInfo.hunterWeaponData->bulletTime);
    EXPECT_NE(Time::scale, 1 / waiting->HunterWeaponInfo.hunterWeaponData->bulletTime);
}

TEST_F(Rifle, ABulletFliesThreeHundredMetresAtMost) {
    rig->transform->SetEulerAngles({-60, 0, 0}); // into the sky
    FireAhead();
    ASSERT_TRUE(gun.HuntBullet->object->ActiveSelf());
    ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }));
    EXPECT_FALSE(result->Ai);
    EXPECT_NEAR(glm::distance(math.HitPoint, math.FirePoint), 300, 10);
    EXPECT_FALSE(gun.HuntBullet->object->ActiveSelf());

    taken();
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
    const Vector3 ahead = eye.transform->Forward();
    const auto ground = Physics::Ray(eye.transform->Position(), ahead, 300, Layers::Mask({"Ground"}));
    ASSERT_TRUE(ground);
    FireAhead();
    gun.HuntBullet->transform->SetPosition(ground->point - 0.2f * ahead); // hits the ground in the next frame
    role->gun = nullptr;
    Frames(0.5);
    EXPECT_FALSE(result);
}

TEST_F(Rifle, AMissShowsDustWhereItHitsTheGround) {
    Hunt().Append(std::make_unique<BattleEffectCtrl>());
    rig->transform->SetEulerAngles({12, 0, 0});
    for (bool isRecorded : {false, true}) {
        const auto ground =
            Physics::Ray(eye.transform->Position(), eye.transform->Forward(), 300, Layers::Mask({"Ground"}));
        ASSERT_TRUE(ground);
        if (isRecorded) gun.AiFire({.AIID = -1}, {.IsShoot = true, .HitPoint = {0, 0, ground->distance - 1}});
        result.reset();
        FireAhead();
        Ref<EffectAbstract> dust;
        ASSERT_TRUE(FramesUntil([&] {
            dust = BattleController::Instance().effectTransform()->FirstBelow<EffectAbstract>();
            return bool(dust);
        }));
        EXPECT_EQ(dust->name, EffectName::Hit_Grass);
        EXPECT_LT(glm::distance(dust->transform->Position(), ground->point), 0.5f);
        EXPECT_FALSE(result) << "the scope would close before the dust is seen";
        ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }));
        EXPECT_FALSE(result->Ai);
        taken();
        Frames(4); // until the rifle is ready again and the dust is gone
    }
}

TEST_F(Rifle, ARecordedShotTakesItsRecordedTimeDespiteObstacles) {
    gun.AiFire({.AIID = 128, .Ring = 7, .ScoreP = 140, .Damage = 30, .HuntPartType = E_BodyPort::Lung},
               {.AIID = 128, .IsShoot = true, .HitPoint = {0, 2, 90}, .FirePoint = {0, 2, 0}});
    rig->transform->SetEulerAngles({60, 0, 0}); // into the ground
    FireAhead();
    const double fired = Time::time;
    ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }));
    EXPECT_NEAR(Time::time - fired, 90 / gun.HuntBullet->Speed, 0.02);
    EXPECT_EQ(result->ScorePrecision, 140);
    EXPECT_EQ(wolf->hp, wolf->MaxHp - 30);
}

TEST_F(Rifle, TurnsTheHunterTowardsAPoint) {
    const Vector3 point(30, 8, 30);
    auto aside = [&] {
        return Angle(role->transform->Forward(), point - role->camera->transform->Position());
    };
    const float before = aside();
    gun.AimToPoint(point, 1);
    Frames(0.5);
    EXPECT_NEAR(aside(), before / 2, 2);
    Frames(0.6);
    EXPECT_NEAR(aside(), 0, 0.01);
    gun.AimToPoint({0, 2, 50}, 0);
    EXPECT_GT(aside(), 20) << "at once";
}

TEST_F(Rifle, FollowsATargetUntilItGoes) {
    const Ref<Transform> target = Create("target")->transform, view = eye.object->transform;
    target->SetPosition({20, 5, 40});
    auto aside = [&] { return Angle(view->Forward(), target->Position() - view->Position()); };
    gun.LockTarget(target);
    Frames(1);
    EXPECT_NEAR(aside(), 0, 0.1);
    EXPECT_NEAR(gun._AngleSpeed, 13, 0.2) << "it must accelerate";
    DestroyNow(target->object);
    const Vector3 last = view->Forward();
    Frames(0.2);
    EXPECT_EQ(view->Forward(), last);
}

TEST_F(Rifle, APartShowsTheModelOfItsLevel) {
    Ref<GunPart> part = Create("sights")->Add<GunPart>();
    part->Update = {Create("plain"), Create("fine")};
    auto shown = [&] { return part->object->ChildCount() == 1 ? part->object->Child(0)->name : "?"; };
    part->Init(0);
    EXPECT_EQ(shown(), "plain");
    for (int level : {1, 7, -1}) { // there is no level 7
        part->SetLevel(level);
        Frames(0.1);
        EXPECT_EQ(shown(), "fine");
        EXPECT_EQ(part->Level(), 1);
    }
    part->SetLevel(0);
    Frames(0.1);
    EXPECT_EQ(shown(), "plain") << "the old part is still there";
}

TEST_F(Rifle, TakesAPartForEachMount) {
    GunView& view = *gun.gunView;
    Ref<GunPart> silencers = Create("silencers")->Add<GunPart>();
    silencers->EGunPart = E_GunPart::Silencer;
    silencers->Update = {Create("short"), Create("long")};
    Create("zidan", silencers->Update[1]);
    view.GunParts = {silencers};
    const struct {
        int level;
        const char *shown, *firesFrom;
    } levels[] = {
        {1, "short", "qiangKouRoot"}, {2, "long", "zidan"}, {9, "long", "zidan"}, {0, "", "qiangKouRoot"}};
    for (const auto& [level, shown, firesFrom] : levels) {
        view.LoadPart({{E_GunPart::Silencer, level}});
        Ref<SceneObject> part = view.qiangKouRoot->object->Child(0);
        EXPECT_EQ(part ? part->name : "", shown);
        EXPECT_EQ(view.bulletFirePoint->object->name, firesFrom);
    }
    // A new part slides into place.
    view.LoadPart({{E_GunPart::Silencer, 1}}, WeaponPartName::Muffler);
    Ref<SceneObject> part = view.qiangKouRoot->object->Child(0);
    EXPECT_EQ(part->transform->LocalPosition(), Vector3(0, 0, -0.5f));
    Frames(1.1);
    EXPECT_EQ(part->transform->LocalPosition(), Vector3(0));

    const GunView::Models given{{E_GunPart::Clip, {Create("drum")}}};
    view.LoadPart({{E_GunPart::Silencer, 1}, {E_GunPart::Clip, 1}}, WeaponPartName::None, &given);
    EXPECT_EQ(view.qiangKouRoot->object->ChildCount(), 0) << "only the given parts may be fitted";
    EXPECT_EQ(view.danJiaRoot->object->Child(0)->name, "drum");
}

} // namespace
