// The last shot of a battle, and the hunter's arrival at its beginning.
#include "engine/assets/AddPackage.h"
#include "game/campaign/arms/LastBullet.h"
#include "game/campaign/arms/PlayerEnter.h"
#include "game/campaign/arms/RifleGun.h"
#include "tests/gun/Range.h"

using namespace game;

namespace {

struct HitCounter : Component, IHitObject {
    void OnHit(Bullet&, const RayHit&) override { ++hits; }
    int hits = 0;
    REFLECT(HitCounter, Component)
};
REGISTER_COMPONENT(HitCounter)

TEST_F(Range, TheLastBulletHitsEachTargetOnItsPathOnce) {
    BulletInfo shot{.endPoint = {0, 0, 100}};
    shot.bullet = std::make_shared<FieldBullet>(role, 1, kForward, WeaponType::Rifle);
    Ref<HitCounter> nearTarget = Create("near")->Add<HitCounter>(),
                    farTarget = Create("far")->Add<HitCounter>();
    shot.targets = {nearTarget, farTarget};
    shot.raycastHits = {{.point = {0, 0, 5}}, {.point = {0, 0, 50}}};
    Ref<LastBullet> bullet = Create("bullet")->Add<LastBullet>();
    bullet->Fire(shot, nullptr);
    Frames(0.2);
    EXPECT_EQ(nearTarget->hits, 0); // the bullet waits for `SetMove`
    bullet->SetMove(20);
    Frames(1);
    EXPECT_EQ(nearTarget->hits, 1);
    EXPECT_EQ(farTarget->hits, 0);
    Frames(2);
    EXPECT_EQ(nearTarget->hits, 1);
    EXPECT_EQ(farTarget->hits, 1);
}

TEST_F(Range, TheHunterArrivesAndThenHoldsTheGun) {
    ASSERT_TRUE(AddPackage("build/proving")) << "run tools/pack first";
    const Ref<SceneObject> rig = role->viewMode->Child("Rig");
    auto playingClip = [this] { return role->gun->roleClipPlayer->Current()->Clip()->name; };
    for (PlayerEnterAnim kind : {PlayerEnterAnim::Run, PlayerEnterAnim::Jump, PlayerEnterAnim::WallEnter,
                                 PlayerEnterAnim::Rope, PlayerEnterAnim::CrawlEnter}) {
        SCOPED_TRACE(ToText(kind));
        auto arrival = PlayerEnter::Create(kind);
        arrival->Run({});
        Frames(0.5);
        EXPECT_FALSE(arrival->IsDone);
        EXPECT_EQ(playingClip(), ToText(kind));
        EXPECT_EQ(bool(rig->Child("sheng_zi")), kind == PlayerEnterAnim::Rope);
        ASSERT_TRUE(FramesUntil([&] { return arrival->IsDone; }, 3));
        Frames(0.1);
        EXPECT_EQ(playingClip(), "FP_Idle");
        EXPECT_FALSE(rig->Child("sheng_zi"));
    }
}

TEST_F(Range, AnotherAnimationEndsTheArrival) {
    ASSERT_TRUE(AddPackage("build/proving")) << "run tools/pack first";
    auto arrival = PlayerEnter::Create(PlayerEnterAnim::Run);
    arrival->Run({});
    Frames(0.2);
    role->gun->Play(&FirstGunAnim::FP_Idle);
    EXPECT_TRUE(FramesUntil([&] { return arrival->IsDone; }, 0.2));
}

TEST_F(Range, TheArrivalEndsAtOnceWithoutAClip) {
    EXPECT_FALSE(PlayerEnter::Create(PlayerEnterAnim::None));
    for (PlayerEnterAnim kind : {PlayerEnterAnim::Run, PlayerEnterAnim::Rope}) {
        bool hasArrived = false;
        auto arrival = PlayerEnter::Create(kind);
        arrival->Run([&hasArrived] { hasArrived = true; });
        EXPECT_TRUE(FramesUntil([&hasArrived] { return hasArrived; }, 1));
        EXPECT_TRUE(arrival->IsDone);
    }
}

} // namespace
