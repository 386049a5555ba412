// Aiming in campaign battles, on the shooting range.
#include "engine/assets/AddPackage.h"
#include "engine/input/Input.h"
#include "engine/input/Motion.h"
#include "engine/scene/Layers.h"
#include "game/campaign/aim/AimRuler.h"
#include "game/campaign/aim/BreakableTipIcon.h"
#include "game/campaign/aim/Crosshairs.h"
#include "game/campaign/aim/DragAim.h"
#include "game/campaign/aim/EyeStates.h"
#include "game/campaign/aim/GyroscopeController.h"
#include "game/core/WinName.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/ui/windows/UIController.h"
#include "tests/gun/Range.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

struct AimTest : Range {
    DragAim* aim = new DragAim;
    AimTest() {
        Hunt().Append(std::unique_ptr<IBattleCtrl>(aim));
        aim->canBeControl = true;
        aim->SetReferenceLine({2, 30, 0}, {-30, 30}, {-20, 10});
        aim->SertPlayerRotate();
    }
    Vector2 ViewAngles() const { // pitch and yaw
        const Vector3 angles = ToEuler(role->transform->LocalRotation());
        return {std::remainder(angles.x, 360.f), std::remainder(angles.y, 360.f)};
    }
};

TEST_F(AimTest, TheSameDragEndsAtTheSamePlace) {
    const float degreesPerPixel = 2 * role->camera->environCamera->cameraFov / 45 * 0.1975f;
    for (int steps : {1, 10}) {
        aim->SetReferenceLine({2, 30, 0}, {-30, 30}, {-20, 10});
        for (int i = 0; i < steps; ++i) {
            aim->RotateRole(Vector3(20.f / steps, 10.f / steps, 0));
            Frames(0.02);
        }
        Frames(1);
        EXPECT_NEAR(ViewAngles().y, 30 + 20 * degreesPerPixel, 0.1) << steps;
        EXPECT_NEAR(ViewAngles().x, 2 - 10 * degreesPerPixel, 0.1) << steps;
    }
    aim->RotateRole({1e4f, -1e4f, 0}); // never beyond the node's limits
    Frames(1);
    EXPECT_NEAR(ViewAngles().y, 60, 0.1);
    EXPECT_NEAR(ViewAngles().x, 12, 0.1);
    aim->RotateRoleNotdpi({-10, 0, 0}, 0.5f);
    Frames(1);
    constexpr float kHalfSensitivity = 1.975f, kFieldOfView60 = 0.125f; // factors that multiply the drag
    EXPECT_NEAR(ViewAngles().y, 60 - 2 * 10 * kHalfSensitivity * kFieldOfView60, 0.1);
    aim->RotateRole({1e4f, 0, 0});
    aim->SwitchCanBeControl(false);
    aim->RotateRole({-1e4f, 0, 0});
    Frames(1);
    EXPECT_NEAR(ViewAngles().y, 60, 0.1) << "a drag while aiming is off";
}

TEST_F(AimTest, TheViewReturnsToItsPlaceAfterItWasShaken) {
    const Vector2 initialAngles = ViewAngles();
    CameraShakeTools shake(role->transform);
    shake.PlayShake(1, 0.2f);
    Frames(3);
    EXPECT_GT(glm::distance(ViewAngles(), initialAngles), 0.1f);
    shake.StopPlayShake();
    EXPECT_LT(glm::distance(ViewAngles(), initialAngles), 0.01f);
    aim->ShakeRole(0.5f); // something exploded nearby
    Frames(0.2);
    EXPECT_GT(glm::distance(ViewAngles(), initialAngles), 0.1f);
    Frames(1);
    EXPECT_LT(glm::distance(ViewAngles(), initialAngles), 0.02f);
}

TEST_F(AimTest, AHunterWithoutHitPointsIsDeadUntilTheNodeRestarts) {
    std::vector<float> hpValues;
    role->onHpChanged.Add([&](float newHp, float) { hpValues.push_back(newHp); });
    for (float damage : {30, 100, 100}) role->ChangeHp(damage);
    EXPECT_EQ(hpValues, (std::vector<float>{70, 0, 0}));
    EXPECT_TRUE(role->isDead());
    role->AddBuff(BuffID::Death);
    aim->OnRestart({});
    EXPECT_FALSE(role->isDead() || role->ContainBuff(BuffID::Death));
    EXPECT_EQ(role->hp, 100);
}

TEST_F(AimTest, TheFieldOfViewFollowsTheStatesOfABow) {
    const auto fov = [this] { return role->camera->environCamera->camera->fieldOfView; };
    {
        EyeStates eyeStates(*role, {.targetFov = 30, .fovBackTime = 0.2f, .backDelay = 0});
        role->AddBuff(BuffID::HoldBreath);
        Frames(0.2);
        EXPECT_EQ(fov(), 30);
        role->RemoveBuff(BuffID::HoldBreath);
        Frames(0.1);
        eyeStates.FovBackwardPause();
        const float pausedFov = fov();
        Frames(0.3);
        EXPECT_EQ(fov(), pausedFov);
        eyeStates.FovBackwardToPlay();
        Frames(0.3);
        EXPECT_EQ(fov(), 60);
        role->AddBuff(BuffID::LastArrow);
        EXPECT_FALSE(role->camera->environCamera->object->ActiveSelf()) << "the camera follows the arrow";
        role->RemoveBuff(BuffID::LastArrow);
        EXPECT_TRUE(role->camera->environCamera->object->ActiveSelf());
        role->AddBuff(BuffID::HurtShake);
        Frames(0.1);
        EXPECT_NE(role->camera->environCamera->transform->LocalRotation(), kIdentity);
        Frames(0.5);
        EXPECT_FALSE(role->ContainBuff(BuffID::HurtShake));
        eyeStates.StartMoveFireAnim();
        eyeStates.FovForward(0, 20);
        Frames(0.3);
    }
    EXPECT_EQ(fov(), 60);
    EXPECT_EQ(role->camera->environCamera->transform->LocalRotation(), kIdentity);
}

TEST_F(AimTest, TheGyroscopeAngleIsMeasuredInBothDirections) {
    Motion::Feed({30, -60, 0});
    auto gyroscope = GyroscopeController::Instance();
    Frames(0.5);
    const Vector3 angles = gyroscope->GetCurrentAngle();
    EXPECT_NEAR(angles.x, -15, 1);
    EXPECT_NEAR(angles.y, 30, 1);
    Motion::Feed(Vector3(0));
    Frames(0.1);
    EXPECT_LT(glm::length(gyroscope->GetCurrentAngle()), 2);
    for (auto [degrees, wrappedDegrees] : {std::pair(190.f, -170.f), {-190, 170}, {720, 0}})
        EXPECT_EQ(GyroscopeController::SetAngle(degrees), wrappedDegrees);
}

TEST_F(AimTest, AMarkerStandsOverItsTargetOrPointsToIt) {
    AddPackage("build/proving");
    const Ref<SceneObject> canvas = TakeAim()->object->Parent();
    auto lamp = Create("Lamp");
    const Transform& cameraTransform = *role->camera->environCamera->transform;
    // Targets can be registered before the controller exists.
    BreakableTipIconController::RegistTipIcon(lamp->transform, {0, 0.5f, 0});
    {
        auto markerTree = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/BreakableTip");
        BreakableTipIconController markers(Instantiate(markerTree->Original()), canvas);
        auto icon = canvas->FirstBelow<BreakableTipIcon>();
        ASSERT_TRUE(icon);
        role->AddBuff(BuffID::GunAim);
        struct Case {
            Vector3 offset; // relative to the hunter's eyes
            bool isSeen, hasArrow;
            float arrowX; // of the marker's arrow, from the centre of the screen
        };
        for (const Case& testCase : {Case{{0, -0.5f, 10}, true, false, 0},
                                     {{9, -0.5f, 10}, true, true, 430},
                                     {{60, -0.5f, 10}, false, true, 430},
                                     {{-60, -0.5f, 10}, false, true, -430},
                                     {{5, -0.5f, -1}, false, true, 430}}) {
            lamp->transform->SetPosition(cameraTransform.TransformPoint(testCase.offset));
            lamp->transform->SetRotation(cameraTransform.Rotation());
            icon->SetPos();
            EXPECT_EQ(icon->transform->LocalPosition().y < 5000, testCase.isSeen) << testCase.offset.x;
            EXPECT_EQ(icon->arrow->object->ActiveSelf(), testCase.hasArrow) << testCase.offset.x;
            if (testCase.hasArrow)
                EXPECT_NEAR(icon->arrow->transform->Position().x, testCase.arrowX, 30) << testCase.offset.x;
        }
        role->RemoveBuff(BuffID::GunAim);
        icon->SetPos();
        EXPECT_FALSE(icon->arrow->object->ActiveSelf());
        BreakableTipIconController::UnRegistAll();
        EXPECT_FALSE(icon->object->ActiveInScene());
    }
    auto eagleTree = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/EagleIcon");
    auto eagleIcon = Instantiate(eagleTree->Original(), canvas)->Get<EagleIcon>();
    lamp->transform->SetPosition(cameraTransform.TransformPoint({0, 0, 10}));
    eagleIcon->Show(lamp->transform);
    eagleIcon->OnLateUpdate();
    EXPECT_GT(eagleIcon->transform->LocalPosition().y, 5) << "above the lamp";
    EXPECT_LT(eagleIcon->transform->LocalPosition().y, 100);
    lamp->transform->SetPosition(cameraTransform.TransformPoint({0, 0, -10}));
    eagleIcon->OnLateUpdate();
    EXPECT_LT(eagleIcon->transform->LocalPosition().y, -5000);
}

TEST_F(AimTest, TheRulerShowsTheDistanceAndWhereToAim) {
    AddPackage("build/proving");
    const Ref<SceneObject> canvas = TakeAim()->object->Parent();
    auto controlsTree = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/FireControls");
    auto ruler = Instantiate(controlsTree->Original(), canvas)->FirstBelow<AimRuler>(true);
    ruler->Init();
    EXPECT_EQ(ruler->GetOffset(), Vector2(0));
    ruler->activeDistance = true;
    ruler->magnification = 1;
    role->camera->environCamera->transform->SetRotation(FromEuler({-80, 0, 0})); // at the sky
    auto wall = Create("Wall")->Add<BoxCollider>();
    wall->object->layer = Layers::Index("Building");
    wall->size = {40, 40, 2};
    const Transform& cameraTransform = *role->camera->environCamera->transform;
    wall->transform->SetRotation(cameraTransform.Rotation());
    for (auto [metres, shownMetres] : {std::pair(180.f, 200.f), {10, 100}, {130, 150}, {2000, -1}}) {
        wall->transform->SetPosition(cameraTransform.TransformPoint({0, 0, metres + 1}));
        ruler->OnPhysicsStep();
        EXPECT_EQ(ruler->curDistance, shownMetres);
        EXPECT_EQ(ruler->currentDistanceText->text, shownMetres < 0 ? "∞" : ToText(shownMetres));
        EXPECT_EQ(ruler->GetOffset().y < 0, shownMetres > 0) << "the bullet falls";
        EXPECT_FALSE(ruler->isGreen);
    }
    ruler->activeWind = true;
    ruler->windValue = -20;
    ruler->OnPhysicsStep();
    EXPECT_LT(ruler->GetOffset().x, 0);

    ruler->windValue = 0;
    ruler->isGuideGravity = true; // a tutorial only shows the aim point if the ruler has a mark for it
    ruler->magnification = 10;
    const int markedMetres = ruler->distanceRuler->rulerScale.at(0);
    for (auto [metres, isMarked] :
         {std::pair(markedMetres, true), {markedMetres + 150, false}, {markedMetres + 50, true}}) {
        wall->transform->SetPosition(
            cameraTransform.TransformPoint({0, 0, 1 + static_cast<float>(metres - 20) / 10}));
        ruler->OnPhysicsStep();
        EXPECT_EQ(ruler->curDistance, metres);
        EXPECT_EQ(ruler->GravityAndWindAimPoint->object->ActiveSelf(), isMarked) << metres;
        EXPECT_EQ(ruler->disJinatou->ActiveSelf(), !isMarked) << metres;
    }
}

TEST_F(AimTest, ACrosshairSpreadsWithEachShotUpToItsLimit) {
    auto crosshairObject = Create("Crosshair");
    crosshairObject->SetActive(false);
    auto crosshair = crosshairObject->Add<HandCrosshair>();
    for (Vector3 direction : {Vector3(1, 1, 0), {-1, 1, 0}}) {
        auto starObject = Create("mark", crosshairObject);
        Create("line", starObject)->transform->SetLocalPosition(direction);
        crosshair->star.push_back(starObject->transform);
    }
    crosshairObject->SetActive(true);
    for (int shot = 0; shot < 12; ++shot) crosshair->OnFirePointUp();
    EXPECT_EQ(crosshair->diffuseValue, 8);
    Frames(2);
    EXPECT_NEAR(crosshair->diffuseValue, 7, 0.1);
    EXPECT_NEAR(crosshair->star[1]->LocalPosition().x, -7, 0.1);
    crosshair->Restart();
    EXPECT_EQ(crosshair->star[1]->LocalPosition(), Vector3(0));
}

TEST_F(AimTest, ABowsCrosshairNarrowsWhileItIsDrawn) {
    AddPackage("build/proving");
    WeaponData& bow = *role->gun->WeaponInfo.weaponData;
    bow.drawMaxLength = bow.drawSpeed_V = 1; // the bow is fully drawn after a second
    bow.drawLengthPercent = 0.4f;            // letting go in the first 0.4 seconds cancels the shot
    const Ref<SceneObject> canvas = TakeAim()->object->Parent();
    auto crosshairTree = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/BowCrosshair");
    auto crosshair = Instantiate(crosshairTree->Original(), canvas)->Get<CompositeCrosshair>();
    const auto width = [&] { return crosshair->Content->Width(); };
    role->AddBuff(BuffID::Draw);
    Frames(0.4);
    EXPECT_NEAR(width(), 70, 3);
    Frames(0.65);
    EXPECT_NEAR(width(), 25, 0.1);
    role->AddBuff(BuffID::PreDrawBreak);
    Frames(0.5);
    EXPECT_NEAR(crosshair->Quxiao_go->LocalScale().x, 1, 0.01);
    role->RemoveBuff(BuffID::PreDrawBreak);
    crosshair->Close(1);
    Frames(0.6);
    EXPECT_NEAR(width(), 0, 0.1);
    EXPECT_NEAR(crosshair->CancelFireContent->LocalScale().x, 1, 0.01);
    crosshair->ShowHitEnemy({1, 0, 0, 1});
    EXPECT_TRUE(crosshair->HitEnemy->ActiveSelf());
    Frames(1);
    EXPECT_FALSE(crosshair->HitEnemy->ActiveSelf());

    auto knifeObject = Create("Knife", canvas);
    auto knifeCrosshair = knifeObject->Add<HiddenCrosshair>();
    knifeCrosshair->ContentRect = knifeObject->GetOrAdd<RectTransform>();
    knifeCrosshair->OnDrawFull();
    Frames(0.3);
    EXPECT_NEAR(knifeCrosshair->ContentRect->Width(), 48, 4);
    role->AddBuff(BuffID::Shot);
    const float widthAtShot = knifeCrosshair->ContentRect->Width();
    Frames(0.2);
    EXPECT_EQ(knifeCrosshair->ContentRect->Width(), widthAtShot);
}

// For a gun of campaign battles, the HUD gets additional controls.
TEST(AimInABattle, ButtonsAndDragsControlAFieldGun) {
    RealGame game{{.proving = true}};
    game.Play("battle 1\ngun 140401\nwait 1");
    auto* aim = BattleController::Instance().GetCtrl<DragAim>();
    aim->SetReferenceLine(Vector3(0), {-60, 60}, {-20, 20});
    const Ref<Role> role = Player::player->role;
    UIController::Instance().Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
    UIController::Instance().OpenWin(WinName::HudUI);
    game.Play("wait-window HudUI_Hunt\nwait 1");
    aim->SwitchCanBeControl(true);
    game.Play("wait-window FireControls\nwait 0.5\ndrag -300 0 300 0 0.3\nwait 0.5");
    EXPECT_GT(role->transform->LocalEulerAngles().y, 5);
    EXPECT_LT(role->transform->LocalEulerAngles().y, 61);
    const int magazineSize = role->gun->maxCount;
    // The marks over the targets are large at first, but let touches through.
    game.Play("mark\ntap Hud_fireBtn\nwait 0.5");
    EXPECT_TRUE(Find("BreakableTip") && Find("EagleIcon"));
    EXPECT_EQ(role->gun->currentBulletCount, magazineSize - 1);
    game.Play("tap reloadBtn");
    EXPECT_TRUE(game.Until([&] { return role->gun->currentBulletCount == magazineSize; }, 5));
    game.Play("drag -190 -505 0 -505 0.3\nwait 1"); // on the area that zooms
    EXPECT_TRUE(role->ContainBuff(BuffID::GunAim));
    EXPECT_FALSE(Find("Zoomed")) << "the zoom of the hunt's rifle";

    game.Play("gun 130101\nwait 0.5\npress 920 -60\nwait 3.5"); // longer than the hunter can hold the breath
    EXPECT_EQ(role->gun->currentBulletCount, role->gun->maxCount);
    game.Play("lift\nwait 0.1");
    EXPECT_EQ(role->gun->currentBulletCount, role->gun->maxCount - 1);
}

TEST(AimInABattle, ATouchThatBeginsDuringTheBannerAimsOnceTheBannerIsGone) {
    RealGame game{{.proving = true}};
    game.Play("ground 1");
    Hunt().Restart();
    ASSERT_TRUE(game.Until([] { return Find("ShootMask") && Find("RoundPanel"); }));
    Input::Touch(0, TouchPhase::Began, {600, -200});
    auto isAiming = [] {
        const Ref<Role> role = Player::player->role;
        return role && role->ContainBuff(BuffID::GunAim);
    };
    game.Play("wait 0.1");
    EXPECT_FALSE(Hunt().player->canBeControl);
    EXPECT_TRUE(game.Until(isAiming, 5));
    Input::Touch(0, TouchPhase::Ended, {600, -200});
    EXPECT_TRUE(game.Until([] { return Player::player->role->ContainBuff(BuffID::HuntGunFire); }, 1));
}

} // namespace
