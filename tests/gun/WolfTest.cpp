// The whole path of a shot in the real valley: touch, rifle, bullet, wolf.
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "game/gun/hit/ShotScore.h"
#include "game/hud/panels/HudUI_Hunt_LessonPanel.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "tests/gun/Range.h"

using namespace game;

namespace {

struct Wolf : Range {
    Ref<SniperGunInputPart> aimInput = TakeAim();

    Ref<HudUI_Hunt_LessonPanel> CreateLesson() {
        auto hud = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/HudUI_Hunt")->Original();
        return Instantiate(hud->FirstBelow<HudUI_Hunt_LessonPanel>(true)->object, aimInput->object->Parent())
            ->Get<HudUI_Hunt_LessonPanel>();
    }
    void TouchScreen(TouchPhase phase, Vector2 position) {
        Input::Touch(0, phase, position, PointSpace::Screen);
        device.runtime->Step();
    }
    // Returns where the part will be on the screen when the bullet arrives.
    Vector2 PredictPosition(E_BodyPort type) {
        const Transform& part = *Part(type)->transform;
        const Vector3 positionBefore = part.Position();
        const double timeBefore = Time::time;
        device.runtime->Step();
        const Vector3 velocity =
            (part.Position() - positionBefore) / static_cast<float>(Time::time - timeBefore);
        const Camera& camera = *role->camera->environCamera->camera;
        const float flightSeconds = glm::distance(part.Position(), camera.transform->Position()) /
                                    role->HuntRifle()->HuntBullet->Speed;
        return Vector2(camera.WorldToScreen(part.Position() + velocity * flightSeconds));
    }
};

TEST_F(Wolf, ShowsTheNoticeToAimAheadWhileItMovesUntilItIsHit) {
    auto lesson = CreateLesson();
    lesson->Begin(false);
    for (const char* gait : {"Stand_Idle", "Trot"}) {
        role->gun->CloseScope();
        ASSERT_TRUE(FramesUntil([&] { return wolf->aiView->CurPlayAnimName == gait; }, 60));
        role->gun->OpenScope(12);
        Frames(1);
        EXPECT_EQ(lesson->Sign->ActiveSelf(), gait == std::string("Trot"));
    }
    ASSERT_TRUE(role->AddBuff(BuffID::HuntGunFire));
    Frames(0.1);
    lesson->OnAnimalHit(true);
    role->RemoveBuff(BuffID::HuntGunFire);
    Frames(0.1);
    EXPECT_FALSE(lesson->Sign->ActiveSelf());
}

TEST_F(Wolf, HasNoNoticeWhileThePlayerWritesAMessage) {
    auto lesson = CreateLesson();
    lesson->Chat = Create("Chat");
    lesson->Begin(true);
    for (bool isOpen : {false, true, false}) {
        lesson->Chat->SetActive(isOpen);
        Frames(1);
        EXPECT_NE(lesson->Sign->ActiveSelf(), isOpen);
        EXPECT_NE(lesson->Press->ActiveSelf(), isOpen);
    }
}

TEST_F(Wolf, DiesOfAShotThroughTheHeartThatWasAimedByTouch) {
    using enum TouchPhase;
    HunterWeaponUpgrade& upgrade = *role->HuntRifle()->HunterWeaponInfo.HunterWeaponUpgrade;
    upgrade.damage += 100, upgrade.scoreAdd = 0.5f;
    const HunterBulletInfo& boughtBullet = *Bullets().GetBullet(220401);
    role->ChangeBullet(&boughtBullet, role->HuntRifle()->HuntBullet->Speed);
    const Vector2 screenCentre{640, 360};
    TouchScreen(Began, screenCentre);
    ASSERT_TRUE(FramesUntil([&] { return role->ContainBuff(BuffID::GunAim); }));
    Frames(2); // the view zooms in on the wolf
    Vector2 fingerPosition = screenCentre;
    for (int i = 0; i < 3; ++i) {
        // The crosshair moves further than the finger.
        fingerPosition = screenCentre + (PredictPosition(E_BodyPort::Heart) - screenCentre) / 1.5f;
        TouchScreen(Moved, fingerPosition);
    }
    TouchScreen(Ended, fingerPosition);
    ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }));
    EXPECT_EQ(result->BodyPart, E_BodyPort::Heart);
    EXPECT_TRUE(result->IsKilled);
    EXPECT_GT(result->Ring, 5);
    EXPECT_TRUE(wolf->isDead());
    // What the cards of the rifle and the bullet promise.
    const HunterBullet& bullet = *boughtBullet.hunterBullet;
    const HuntingPrey& prey = *Row<HuntingPrey>(128);
    EXPECT_EQ(role->gun->maxCount, bullet.bulletNum);
    EXPECT_FLOAT_EQ(result->Damage, result->Ring * upgrade.damage / 10 * (1 + bullet.DamageBonus));
    EXPECT_EQ(result->ScorePrecision, ToScore(result->Ring * prey.UnitScore * (1 + upgrade.scoreAdd)));
    EXPECT_EQ(result->Score, std::lround(prey.KillScore * (1 + bullet.killBonus)));
}

} // namespace
