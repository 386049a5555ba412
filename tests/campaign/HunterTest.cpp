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
    int rebirthCount = 0;
    EventCenter::GetEvent(ConstKey::Event_PVP_OnRoleRebirth)->Register([&](Ref<IRole>) { ++rebirthCount; });
    role->elements.push_back(std::make_unique<BirthElement>(*role));
    auto* birthElement = role->GetElement<BirthElement>();
    ASSERT_TRUE(birthElement);
    const Vector3 initialPosition = role->transform->Position();
    birthElement->Rebirth(); // without a birth point, the hunter stays in place
    EXPECT_EQ(role->transform->Position(), initialPosition);
    const PVPPointItem point{.point = {3, 1, -4}, .rotate = {0, 90, 0}};
    birthElement->currentPoint = &point;
    birthElement->Teleporting();
    EXPECT_LT(glm::distance(role->transform->Position(), point.point), 1e-3f);
    EXPECT_NEAR(role->transform->EulerAngles().y, 90, 1e-2);
    birthElement->Rebirth();
    EXPECT_EQ(rebirthCount, 2);
}

TEST_F(HunterTest, OptionalPartsAreHiddenUntilTheyAreUsed) {
    RoleInfo::LoadPVPPrefab("Role/DefaultRole", [this](std::shared_ptr<ObjectTree> tree) {
        ASSERT_TRUE(tree);
        auto newRole = Instantiate(tree, rig)->Get<Role>();
        EXPECT_FALSE(newRole->eagle || newRole->guideMask || newRole->MoveAgent())
            << "the hunt's hunter has none";
        newRole->SetGuideMask(true);
        newRole->guideMask = Create("Mask", newRole->object);
        newRole->SetGuideMask(false);
        EXPECT_FALSE(newRole->guideMask->ActiveSelf());
        newRole->object->Add<NavAgent>();
        EXPECT_TRUE(newRole->MoveAgent());
    });
    Frames(0.2);
    const Transform& cameraTransform = *role->camera->transform;
    EXPECT_LT(glm::distance(role->shotPoint(), cameraTransform.TransformPoint({0, 0, 1})), 1e-3f);
}

TEST_F(HunterTest, BecomesTransparentAndGetsTheOldMaterialsBack) {
    AddPackage("build/proving");
    std::vector<std::shared_ptr<Material>> originalMaterials;
    const auto renderers = role->viewMode->AllBelow<Renderer>(true);
    for (const auto& renderer : renderers) originalMaterials.push_back(renderer->SharedMaterial());
    ASSERT_GT(originalMaterials.size(), 1u);
    SeeThrough seeThrough;
    seeThrough.SetPlayerMaterial(*role->object, true);
    seeThrough.SetPlayerMaterial(*role->viewMode, true); // already transparent
    for (const auto& renderer : renderers)
        EXPECT_EQ(renderer->SharedMaterial(), renderers[0]->SharedMaterial());
    EXPECT_NE(renderers[0]->SharedMaterial(), originalMaterials[0]);
    seeThrough.SetPlayerMaterial(*role->object, false);
    for (size_t i = 0; i < renderers.size(); ++i)
        EXPECT_EQ(renderers[i]->SharedMaterial(), originalMaterials[i]) << i;
}

TEST_F(HunterTest, ReportsOnceWhatTheCrosshairPointsAt) {
    std::vector<Ref<IHitObject>> reportedTargets;
    EventCenter::GetEvent(ConstKey::OnRoleTargetChanged)
        ->Register([&](Ref<IHitObject> target, float seconds) {
            reportedTargets.push_back(target);
            EXPECT_GT(seconds, 0.5f);
        });
    auto bottle = Create("Bottle")->Add<BoxCollider>();
    bottle->object->Add<Bottle>();
    bottle->transform->SetPosition(role->camera->playerCamera->transform->TransformPoint({0, 0, 5}));
    CentreRay ray;
    Frames(0.4);
    EXPECT_TRUE(reportedTargets.empty());
    Frames(1);
    ASSERT_EQ(reportedTargets.size(), 1u);
    EXPECT_TRUE(reportedTargets[0] && reportedTargets[0] == ray.target);
}

TEST_F(HunterTest, TheGyroscopeIsReadOnlyWhileItIsActive) {
    GameGyroscope& gyroscope = DeviceInfo::Instance().gyroscope;
    Motion::Feed({10, -40, 0});
    DeviceInfo::Instance().ChangeGyroscopeValue(0.5f);
    DeviceInfo::Instance().ChangeGyroscopeInertia(0.1f);
    DeviceInfo::Instance().ChangeGyroscopeActive(true);
    Frames(1);
    EXPECT_LT(glm::distance(gyroscope.temp, Vector2(-20, 5)), 0.5f);
    DeviceInfo::Instance().ChangeGyroscopeActive(false);
    Motion::Feed(Vector3(0));
    Frames(0.5);
    EXPECT_LT(glm::distance(gyroscope.temp, Vector2(-20, 5)), 0.5f)
        << "the gyroscope must not be read any more";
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
    auto notice = Create("Sign", canvas);
    auto* rect = notice->GetOrAdd<RectTransform>().Get();
    rect->SetAnchoredPosition({100, 20});
    auto motion = notice->Add<MoveFadeAimItem>();
    motion->ToPrePlayAnim();
    EXPECT_EQ(rect->AnchoredPosition(), Vector2(100, 60));
    motion->PlayAnim();
    Frames(0.1);
    EXPECT_GT(notice->Get<CanvasGroup>()->alpha, 0.1f);
    EXPECT_LT(notice->Get<CanvasGroup>()->alpha, 0.9f);
    Frames(0.3);
    EXPECT_EQ(rect->AnchoredPosition(), Vector2(100, 20));
    EXPECT_EQ(notice->Get<CanvasGroup>()->alpha, 1);
}

} // namespace
