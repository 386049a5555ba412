// The rifle in the hunter's hands, from the first touch to the result of the shot.
#include "tests/gun/Range.h"

using namespace game;

namespace {

struct Rifle : Range {
    SniperGunHunt& gun = *role->gun;
};

TEST_F(Rifle, AShotFindsTheWolf) {
    ASSERT_TRUE(wolf);
    gun.ChangeAimFOV(12, 0.1f);
    ASSERT_TRUE(FramesUntil([&] { return role->ContainBuff(BuffID::GunAim); }));
    Frames(1);
    const Camera& eye = *role->camera->environCamera->camera;
    role->camera->environCamera->transform->LookAt(Part(E_BodyPort::Heart)->transform->Position());
    Hunt().BulletStartPos = Vector2(eye.WorldToScreen(Part(E_BodyPort::Heart)->transform->Position()));
    gun.Fire(Hunt().BulletStartPos);
    ASSERT_TRUE(FramesUntil([&] { return result.has_value(); }));
    EXPECT_EQ(result->Ai, wolf.get());
}

} // namespace
