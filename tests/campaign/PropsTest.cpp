// Small components of battle scenes, each by itself.
#include <algorithm>

#include <gtest/gtest.h>

#include "engine/audio/SoundClip.h"
#include "engine/audio/Sounds.h"
#include "engine/base/Log.h"
#include "engine/physics/HullCollider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/models/MeshRenderer.h"
#include "game/campaign/scenery/BBProp.h"
#include "game/campaign/scenery/ConeCollider.h"
#include "game/campaign/scenery/PropObject.h"
#include "game/campaign/scenery/PropsModel.h"
#include "game/campaign/scenery/SceneVariants.h"
#include "game/campaign/scenery/SightLine.h"
#include "game/campaign/scenery/SmallTools.h"
#include "game/campaign/scenery/VisibleOrInvisible.h"
#include "game/spare/gun/DeathMusic.h"
#include "game/spare/world/TestComponents.h"
#include "game/world/Movers.h"
#include "game/world/SceneController.h"
#include "tests/gun/Range.h"

using namespace game;

namespace {

struct SmallThings : testing::Test {
    Runtime runtime;
    Ref<SceneObject> CreateHidden(const char* name, Ref<SceneObject> parent = nullptr) {
        Ref<SceneObject> newObject = Create(name, parent);
        newObject->SetActive(false); // until it is complete
        return newObject;
    }
    // A solid body that physics doesn't move, such as a hand.
    Ref<SceneObject> CreateBody(Vector3 position) {
        Ref<SceneObject> body = CreateHidden("body");
        body->transform->SetPosition(position);
        body->Add<SphereCollider>()->radius = 0.1f;
        body->Add<Rigidbody>()->kinematic = true;
        return body;
    }
};

TEST_F(SmallThings, APartIsFoundByItsNameOrItsNode) {
    const Ref<SceneObject> prop = CreateHidden("prop"), left = CreateHidden("left", prop),
                           right = CreateHidden("right", prop);
    const Ref<BBProp> lamp = left->Add<BBProp>();
    right->Add<BBProp>();
    const Ref<PropsView> view = prop->Add<PropsView>();
    view->views = {{"lamp", left->transform}, {"right", left->transform}};
    EXPECT_EQ(view->GetComponent<BBProp>("lamp"), lamp);
    EXPECT_EQ(view->GetComponent<BBProp>("left"), lamp);
    EXPECT_EQ(view->GetComponent<BBProp>("right"), lamp) << "the view's own names go first";
    EXPECT_FALSE(view->GetComponent<BBProp>("bulb"));
}

TEST_F(SmallThings, ALampBlinksForTheGivenTime) {
    Ref<SceneObject> lamp = CreateHidden("lamp");
    Ref<MeshRenderer> glass = lamp->Add<MeshRenderer>();
    glass->SetMaterial(std::make_shared<Material>());
    lamp->Add<BBProp>()->StayTime = 5;
    lamp->SetActive(true);
    float previousSecond = 0;
    const std::pair<float, float> moments[] = {{1, 1}, {2, 0}, {3.5f, 0}, {5, 1}, {6.1f, 0}, {9, 0}};
    for (const auto& [second, glow] : moments) {
        runtime.Run(second - previousSecond);
        previousSecond = second;
        EXPECT_NEAR(glass->OwnMaterial()->ColorOf("_EmissionColor").r, glow, 0.1f) << second;
    }
}

TEST_F(SmallThings, ALampThatIsSwitchedOffStaysDark) {
    Ref<SceneObject> lamp = CreateHidden("lamp");
    Ref<MeshRenderer> glass = lamp->Add<MeshRenderer>();
    glass->SetMaterial(std::make_shared<Material>());
    Ref<BBProp> blinker = lamp->Add<BBProp>();
    lamp->SetActive(true);
    runtime.Run(0.5);
    blinker->SetEnabled(false);
    for (int tenth = 0; tenth < 50; ++tenth) {
        runtime.Run(0.1);
        ASSERT_EQ(glass->OwnMaterial()->ColorOf("_EmissionColor").r, 0);
    }
}

TEST_F(SmallThings, ASignalLampFlashesOnRequest) {
    Ref<SceneObject> lamp = Create("lamp");
    Ref<MeshRenderer> glass = lamp->Add<MeshRenderer>();
    glass->SetMaterial(std::make_shared<Material>());
    Ref<BBPropCtrl> signal = lamp->Add<BBPropCtrl>();
    auto brightness = [&] { return glass->OwnMaterial()->ColorOf("_EmissionColor").r; };
    for (const char* seconds : {"", "1"}) { // by default half a second, or the given time
        const double fadeSeconds = *seconds ? 1 : 0.5;
        signal->FlashLight(seconds);
        runtime.Run(fadeSeconds);
        EXPECT_NEAR(brightness(), 1, 0.1f);
        runtime.Run(fadeSeconds + 0.1);
        EXPECT_EQ(brightness(), 0);
    }
}

TEST_F(SmallThings, AnInstrumentShowsWhenOreIsNear) {
    Ref<SceneObject> ore = CreateHidden("ore");
    ore->Add<SphereCollider>()->trigger = true;
    ore->Add<Ore>()->Parameter1 = "3.5";
    Ref<SceneObject> hand = CreateBody({0, 0, 9});
    Ref<ProspectingInstrument> instrument = hand->Add<ProspectingInstrument>();
    instrument->Eff = CreateHidden("signal", hand);
    ore->SetActive(true), hand->SetActive(true);
    const std::pair<float, bool> cases[] = {{4, false}, {3.2f, true}, {5, false}, {1, true}};
    for (const auto& [distance, isSignalled] : cases) {
        hand->transform->SetPosition({0, 0, distance});
        runtime.Run(0.1);
        EXPECT_EQ(instrument->Eff->ActiveSelf(), isSignalled) << distance;
    }
}

struct TouchCounter : Component {
    int insideCount = 0;
    void OnTriggerEnter(Collider&) override { ++insideCount; }
    void OnTriggerExit(Collider&) override { --insideCount; }
    REFLECT(TouchCounter, Component)
};

TEST_F(SmallThings, AConeColliderTouchesWhatIsInFrontOfIt) {
    Ref<SceneObject> parent = Create("parent"), coneObject = CreateHidden("eye", parent);
    parent->transform->SetLocalScale(Vector3(2));
    Ref<ConeCollider> cone = coneObject->Add<ConeCollider>();
    cone->m_distance = 2;
    cone->m_isTrigger = true;
    Ref<TouchCounter> touchCounter = coneObject->Add<TouchCounter>();
    coneObject->SetActive(true);
    EXPECT_EQ(coneObject->transform->LocalScale(), Vector3(0.5f));
    EXPECT_NEAR(cone->mesh()->boundsMax.x, 2, 1e-4f);
    Ref<SceneObject> body = CreateBody({0, 0, 1.5f});
    body->SetActive(true);
    const std::pair<Vector3, int> cases[] = {
        {{0, 0, 1.5f}, 1}, {{1.5f, 0, 1}, 0}, {{0.5f, 0, 1}, 1}, {{0, 0, -1}, 0}};
    for (const auto& [position, insideCount] : cases) {
        body->transform->SetPosition(position);
        runtime.Run(0.1);
        EXPECT_EQ(touchCounter->insideCount, insideCount) << position.x << " " << position.z;
    }
}

TEST_F(SmallThings, OnlyALongPressShowsTheDetails) {
    Ref<SceneObject> card = CreateHidden("card");
    Ref<LongClick> longClick = card->Add<LongClick>();
    longClick->Ping = 0.5f;
    longClick->Info = CreateHidden("info"), longClick->AiInfo = CreateHidden("animal");
    card->SetActive(true);
    for (float pressSeconds : {0.3f, 0.7f}) {
        longClick->LongPress(true);
        runtime.Run(pressSeconds);
        longClick->LongPress(false);
        runtime.Run(0.5);
        EXPECT_EQ(longClick->Info->ActiveSelf(), pressSeconds > longClick->Ping);
    }
    longClick->UPClick();
    EXPECT_FALSE(longClick->Info->ActiveSelf());

    longClick->LongPress(true);
    card->SetActive(false); // the window closes during the press
    card->SetActive(true);
    runtime.Run(1);
    EXPECT_FALSE(longClick->Info->ActiveSelf());
}

TEST_F(SmallThings, ABarrelLooksDifferentOnEachGround) {
    GameScene currentScene(SceneName::Hunt02);
    SceneController::Instance().CurrentScene = &currentScene;
    Ref<SceneObject> barrel = CreateHidden("barrel"), lakeModel = CreateHidden("Hunt02", barrel),
                     snowModel = CreateHidden("Hunt02_Winter", barrel);
    Ref<MeshRenderer> renderer = barrel->Add<MeshRenderer>();
    auto makeMaterial = [] { return std::make_shared<Material>(); };
    const auto defaultMaterial = makeMaterial(), lakeMaterial = makeMaterial(), snowMaterial = makeMaterial();
    renderer->SetMaterial(defaultMaterial);
    barrel->Add<ScenesMaterialModifier>()->config = {{SceneName::Hunt02, lakeMaterial},
                                                     {SceneName::Hunt02_Winter, snowMaterial}};
    barrel->Add<ScenesModelModifier>()->config = {lakeModel, snowModel};
    barrel->SetActive(true);
    runtime.Step();
    EXPECT_EQ(renderer->SharedMaterial(), lakeMaterial);
    EXPECT_TRUE(lakeModel->ActiveSelf() && !snowModel->ActiveSelf());
}

TEST_F(SmallThings, TheHideToolHidesANodeByItsPath) {
    Ref<SceneObject> yard = Create("yard"), lamp = Create("lamp", yard), tool = CreateHidden("tool");
    Ref<HideTool> hideTool = tool->Add<HideTool>();
    hideTool->root = yard->transform;
    hideTool->inputFiled = Create("field", tool)->Add<InputField>();
    hideTool->button = Create("button", tool)->Add<UIBtnBase>();
    hideTool->buttonText = Create("words", tool)->Add<Text>();
    tool->SetActive(true);
    hideTool->OnClick();
    EXPECT_EQ(hideTool->buttonText->text, "错误");
    hideTool->OnEndEdit("lamp");
    EXPECT_EQ(hideTool->buttonText->text, "隐藏");
    hideTool->OnClick();
    EXPECT_EQ(hideTool->buttonText->text, "显示");
    EXPECT_FALSE(lamp->ActiveSelf());
    hideTool->OnEndEdit("nowhere");
    hideTool->OnClick();
    EXPECT_EQ(hideTool->buttonText->text, "错误");
}

TEST_F(SmallThings, CartsMillsAndBirdsMoveByThemselves) {
    Ref<SceneObject> cart = CreateHidden("cart"), mill = Create("mill"), bird = Create("bird");
    Ref<HuoChe> cartMotion = cart->Add<HuoChe>();
    cartMotion->preDelay = 1, cartMotion->duration = 3, cartMotion->afterDelay = 2;
    cartMotion->toPos = {6, 0, 0};
    cart->SetActive(true);
    mill->Add<FengChe>()->dir = {0, 0, 1};
    bird->Add<MoveForward>()->MoveSpeed = 10;
    runtime.Run(0.9);
    EXPECT_NEAR(bird->transform->Position().z, 9, 0.5f);
    EXPECT_EQ(cart->transform->LocalPosition().x, 0);
    Time::scale = 0;
    runtime.Run(1);
    EXPECT_NEAR(mill->transform->EulerAngles().z, 19, 1);
    Time::scale = 1;
    runtime.Run(4);
    EXPECT_FALSE(bird);
    EXPECT_EQ(cart->transform->LocalPosition().x, 6);
    runtime.Run(1.5);
    EXPECT_EQ(cart->transform->LocalPosition().x, 0);
}

TEST_F(Range, MeasuresHowCloseAnAnimalComes) {
    const Ref<TestMaxDisMinDis> distanceMeter = Create("tool")->Add<TestMaxDisMinDis>();
    const Vector3 cameraPosition = role->camera->environCamera->transform->Position();
    const Ref<SceneObject> prey = Create("prey");
    for (float metres : {30, 12, 45, 20}) {
        prey->transform->SetPosition(cameraPosition + metres * kForward);
        if (!distanceMeter->IsStart) distanceMeter->Init(prey->transform, "1280001");
        Frames(0.05);
    }
    EXPECT_NEAR(distanceMeter->min, 12, 0.1f);
    EXPECT_NEAR(distanceMeter->max, 45, 0.1f);
    distanceMeter->isShowLoge = true;
    LogCapture log;
    Frames(0.1);
    EXPECT_EQ(log.Errors(), 1) << log.Text();
    EXPECT_TRUE(log.Has("路线：1280001  最小距离：")) << log.Text();
}

TEST_F(Range, AnObjectFollowsTheFingerAtItsOwnDistance) {
    const Ref<test> follower = Create("tool")->Add<test>();
    follower->mainCamera = role->camera->environCamera->camera;
    follower->m_obj = Create("thing");
    follower->m_obj->transform->SetPosition(follower->mainCamera->ScreenToWorld({100, 100, 7}));
    PointerEvent finger;
    finger.position = {640, 300};
    follower->OnPointerDown(finger);
    LogCapture log;
    Frames(0.02);
    const Vector3 screenPosition =
        follower->mainCamera->WorldToScreen(follower->m_obj->transform->Position());
    EXPECT_LT(glm::distance(screenPosition, Vector3(640, 300, 7)), 0.5f);
    EXPECT_TRUE(log.Has("640, 300")) << log.Text();
}

TEST_F(Range, TheSoundOfADeathPlaysAfterADelay) {
    AudioManager::Instance().Init({});
    const auto isDeathHeard = [] {
        return std::ranges::any_of(Sounds::Current().Heard(), [](const HeardSound& sound) {
            return sound.clip && sound.clip->name.find("Death_Wolf") != std::string::npos;
        });
    };
    StartOnRoot(WaitPlayDeathMusic(*wolf->aiView));
    Frames(0.3);
    EXPECT_FALSE(isDeathHeard());
    EXPECT_TRUE(FramesUntil(isDeathHeard, 1));
}

TEST_F(Range, AWallHidesTheHunterAndStopsAThrownObject) {
    Ref<SceneObject> sign = Create("sign"), wall = Create("wall");
    const Vector3 hunterPosition = role->transform->Position(),
                  viewDirection = role->camera->transform->Forward();
    sign->transform->SetPosition(hunterPosition + viewDirection * 20.0f);
    Ref<VisibleOrInvisible> visibility = sign->Add<VisibleOrInvisible>();
    Frames(0.1);
    EXPECT_TRUE(visibility->canSee);
    wall->transform->SetPosition(hunterPosition + viewDirection * 10.0f);
    wall->Add<BoxCollider>()->size = {20, 20, 0.1f};
    Frames(0.1);
    EXPECT_FALSE(visibility->canSee);
    wall->tag = "Glass";
    Frames(0.1);
    EXPECT_TRUE(visibility->canSee);

    Ref<SightLine> sightLine = Create("hand")->Add<SightLine>();
    sightLine->transform->SetPosition(hunterPosition + viewDirection);
    sightLine->strength = 20;
    sightLine->ToggleDisplay(true);
    Frames(0.1);
    ASSERT_TRUE(sightLine->groundDetected);
    EXPECT_TRUE(sightLine->hitInfo.collider->object == wall);
    EXPECT_LT(sightLine->vertexList.back().y, sightLine->vertexList.front().y + 9 * viewDirection.y);
    sightLine->OnActive(false);
    EXPECT_EQ(sightLine->strength, 0);
}

} // namespace
