// What campaign battles do to the hunter, on the shooting range.
#include "engine/assets/AddPackage.h"
#include "engine/input/Motion.h"
#include "engine/navigation/NavAgent.h"
#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/aim/BirthElement.h"
#include "game/campaign/aim/CentreRay.h"
#include "game/campaign/aim/MoveFadeAimItem.h"
#include "game/campaign/aim/SeeThrough.h"
#include "game/player/RoleSystem.h"
#include "game/spare/core/DeviceInfo.h"
#include "tests/gun/Range.h"

using namespace game;

namespace {

struct Bottle : Component, IHitObject {
    void OnHit(Bullet&, const RayHit&) override {}
    REFLECT(Bottle, Component)
};

using HunterTest = Range;

TEST_F(HunterTest, IsRevivedAtTheBirthPoint) {
    int reborn = 0;
    EventCenter::GetEvent(ConstKey::Event_PVP_OnRoleRebirth)->Register([&](Ref<IRole>) { ++reborn; });
    role->elements.push_back(std::make_unique<BirthElement>(*role));
    auto* birth = role->GetElement<BirthElement>();
    ASSERT_TRUE(birth);
    const Vector3 before = role->transform->Position();
    birth->Rebirth(); // without a birth point, the hunter stays in place
    EXPECT_EQ(role->transform->Position(), before);
    const PVPPointItem point{.point = {3, 1, -4}, .rotate = {0, 90, 0}};
    birth->currentPoint = &point;
    birth->Teleporting();
    EXPECT_LT(glm::distance(role->transform->Position(), point.point), 1e-3f);
    EXPECT_NEAR(role->transform->EulerAngles().y, 90, 1e-2);
    birth->Rebirth();
    EXPECT_EQ(reborn, 2);
}

TEST_F(HunterTest, OptionalPartsAreHiddenUntilTheyAreUsed) {
    RoleInfo::LoadPVPPrefab("Role/DefaultRole", [this](std::shared_ptr<ObjectTree> tree) {
        ASSERT_TRUE(tree);
        auto other = Instantiate(tree, rig)->Get<Role>();
        EXPECT_FALSE(other->eagle || other->guideMask || other->MoveAgent()) << "the hunt's hunter has none";
        other->SetGuideMask(true);
        other->guideMask = Create("Mask", other->object);
        other->SetGuideMask(false);
        EXPECT_FALSE(other->guideMask->ActiveSelf());
        other->object->Add<NavAgent>();
        EXPECT_TRUE(other->MoveAgent());
    });
    Frames(0.2);
    const Transform& eyes = *role->camera->transform;
    EXPECT_LT(glm::distance(role->shotPoint(), eyes.TransformPoint({0, 0, 1})), 1e-3f);
}

TEST_F(HunterTest, BecomesTransparentAndGetsTheOldMaterialsBack) {
    AddPackage("build/proving");
    std::vector<std::shared_ptr<Material>> before;
    const auto shapes = role->viewMode->AllBelow<Renderer>(true);
    for (const auto& shape : shapes) before.push_back(shape->SharedMaterial());
    ASSERT_GT(before.size(), 1u);
    SeeThrough looks;
    looks.SetPlayerMaterial(*role->object, true);
    looks.SetPlayerMaterial(*role->viewMode, true); // already transparent
    for (const auto& shape : shapes) EXPECT_EQ(shape->SharedMaterial(), shapes[0]->SharedMaterial());
    EXPECT_NE(shapes[0]->SharedMaterial(), before[0]);
    looks.SetPlayerMaterial(*role->object, false);
    for (size_t i = 0; i < shapes.size(); ++i) EXPECT_EQ(shapes[i]->SharedMaterial(), before[i]) << i;
}

TEST_F(HunterTest, ReportsOnceWhatTheCrosshairPointsAt) {
    std::vector<Ref<IHitObject>> told;
    EventCenter::GetEvent(ConstKey::OnRoleTargetChanged)->Register([&](Ref<IHitObject> who, float seconds) {
        told.push_back(who);
        EXPECT_GT(seconds, 0.5f);
    });
    auto bottle = Create("Bottle")->Add<BoxCollider>();
    bottle->object->Add<Bottle>();
    bottle->transform->SetPosition(role->camera->playerCamera->transform->TransformPoint({0, 0, 5}));
    CentreRay ray;
    Frames(0.4);
    EXPECT_TRUE(told.empty());
    Frames(1);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_TRUE(told[0] && told[0] == ray.target);
}

TEST_F(HunterTest, TheGyroscopeIsReadOnlyWhileItIsActive) {
    GameGyroscope& sense = DeviceInfo::Instance().gyroscope;
    Motion::Feed({10, -40, 0});
    DeviceInfo::Instance().ChangeGyroscopeValue(0.5f);
    DeviceInfo::Instance().ChangeGyroscopeInertia(0.1f);
    DeviceInfo::Instance().ChangeGyroscopeActive(true);
    Frames(1);
    EXPECT_LT(glm::distance(sense.temp, Vector2(-20, 5)), 0.5f);
    DeviceInfo::Instance().ChangeGyroscopeActive(false);
    Motion::Feed(Vector3(0));
    Frames(0.5);
    EXPECT_LT(glm::distance(sense.temp, Vector2(-20, 5)), 0.5f) << "the gyroscope must not be read any more";
}

TEST_F(HunterTest, AnAnimationCanVibrateTheDevice) {
    auto hand = Create("Hand");
    hand->Add(*ComponentType::Find("AnimationControlVibrate"));
    GameDebug::ActiveLog(true);
    LogCapture log;
    EXPECT_TRUE(World::Current().CallByName(hand, "Vibrate", "70"));
    EXPECT_TRUE(log.Has("设备震动   70"));
    GameDebug::ActiveLog(false);
}

TEST_F(HunterTest, AScopeNoticeFadesInWhileItMovesToItsPlace) {
    const Ref<SceneObject> canvas = TakeAim()->object->Parent();
    auto sign = Create("Sign", canvas);
    auto* place = sign->GetOrAdd<RectTransform>().Get();
    place->SetAnchoredPosition({100, 20});
    auto motion = sign->Add<MoveFadeAimItem>();
    motion->ToPrePlayAnim();
    EXPECT_EQ(place->AnchoredPosition(), Vector2(100, 60));
    motion->PlayAnim();
    Frames(0.1);
    EXPECT_GT(sign->Get<CanvasGroup>()->alpha, 0.1f);
    EXPECT_LT(sign->Get<CanvasGroup>()->alpha, 0.9f);
    Frames(0.3);
    EXPECT_EQ(place->AnchoredPosition(), Vector2(100, 20));
    EXPECT_EQ(sign->Get<CanvasGroup>()->alpha, 1);
}

} // namespace
