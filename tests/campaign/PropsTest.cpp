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
    Ref<SceneObject> Hidden(const char* name, Ref<SceneObject> parent = nullptr) {
        Ref<SceneObject> made = Create(name, parent);
        made->SetActive(false); // until it is complete
        return made;
    }
    // A solid body that physics doesn't move, such as a hand.
    Ref<SceneObject> Body(Vector3 place) {
        Ref<SceneObject> body = Hidden("body");
        body->transform->SetPosition(place);
        body->Add<SphereCollider>()->radius = 0.1f;
        body->Add<Rigidbody>()->kinematic = true;
        return body;
    }
};

TEST_F(SmallThings, APartIsFoundByItsNameOrItsNode) {
    const Ref<SceneObject> prop = Hidden("prop"), left = Hidden("left", prop), right = Hidden("right", prop);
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
    Ref<SceneObject> lamp = Hidden("lamp");
    Ref<MeshRenderer> glass = lamp->Add<MeshRenderer>();
    glass->SetMaterial(std::make_shared<Material>());
    lamp->Add<BBProp>()->StayTime = 5;
    lamp->SetActive(true);
    float last = 0;
    const std::pair<float, float> moments[] = {{1, 1}, {2, 0}, {3.5f, 0}, {5, 1}, {6.1f, 0}, {9, 0}};
    for (const auto& [second, glow] : moments) {
        runtime.Run(second - last);
        last = second;
        EXPECT_NEAR(glass->OwnMaterial()->ColorOf("_EmissionColor").r, glow, 0.1f) << second;
    }
}

TEST_F(SmallThings, ALampThatIsSwitchedOffStaysDark) {
    Ref<SceneObject> lamp = Hidden("lamp");
    Ref<MeshRenderer> glass = lamp->Add<MeshRenderer>();
    glass->SetMaterial(std::make_shared<Material>());
    Ref<BBProp> blinks = lamp->Add<BBProp>();
    lamp->SetActive(true);
    runtime.Run(0.5);
    blinks->SetEnabled(false);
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
    auto glows = [&] { return glass->OwnMaterial()->ColorOf("_EmissionColor").r; };
    for (const char* seconds : {"", "1"}) { // by default half a second, or the given time
        const double each = *seconds ? 1 : 0.5;
        signal->FlashLight(seconds);
        runtime.Run(each);
        EXPECT_NEAR(glows(), 1, 0.1f);
        runtime.Run(each + 0.1);
        EXPECT_EQ(glows(), 0);
    }
}

TEST_F(SmallThings, AnInstrumentShowsWhenOreIsNear) {
    Ref<SceneObject> ore = Hidden("ore");
    ore->Add<SphereCollider>()->trigger = true;
    ore->Add<Ore>()->Parameter1 = "3.5";
    Ref<SceneObject> hand = Body({0, 0, 9});
    Ref<ProspectingInstrument> instrument = hand->Add<ProspectingInstrument>();
    instrument->Eff = Hidden("signal", hand);
    ore->SetActive(true), hand->SetActive(true);
    const std::pair<float, bool> places[] = {{4, false}, {3.2f, true}, {5, false}, {1, true}};
    for (const auto& [away, isSignalled] : places) {
        hand->transform->SetPosition({0, 0, away});
        runtime.Run(0.1);
        EXPECT_EQ(instrument->Eff->ActiveSelf(), isSignalled) << away;
    }
}

struct Touches : Component {
    int inside = 0;
    void OnTriggerEnter(Collider&) override { ++inside; }
    void OnTriggerExit(Collider&) override { --inside; }
    REFLECT(Touches, Component)
};

TEST_F(SmallThings, AConeColliderTouchesWhatIsInFrontOfIt) {
    Ref<SceneObject> parent = Create("parent"), eye = Hidden("eye", parent);
    parent->transform->SetLocalScale(Vector3(2));
    Ref<ConeCollider> cone = eye->Add<ConeCollider>();
    cone->m_distance = 2;
    cone->m_isTrigger = true;
    Ref<Touches> touches = eye->Add<Touches>();
    eye->SetActive(true);
    EXPECT_EQ(eye->transform->LocalScale(), Vector3(0.5f));
    EXPECT_NEAR(cone->mesh()->boundsMax.x, 2, 1e-4f);
    Ref<SceneObject> body = Body({0, 0, 1.5f});
    body->SetActive(true);
    const std::pair<Vector3, int> places[] = {
        {{0, 0, 1.5f}, 1}, {{1.5f, 0, 1}, 0}, {{0.5f, 0, 1}, 1}, {{0, 0, -1}, 0}};
    for (const auto& [place, isInside] : places) {
        body->transform->SetPosition(place);
        runtime.Run(0.1);
        EXPECT_EQ(touches->inside, isInside) << place.x << " " << place.z;
    }
}

TEST_F(SmallThings, OnlyALongPressShowsTheDetails) {
    Ref<SceneObject> card = Hidden("card");
    Ref<LongClick> press = card->Add<LongClick>();
    press->Ping = 0.5f;
    press->Info = Hidden("info"), press->AiInfo = Hidden("animal");
    card->SetActive(true);
    for (float held : {0.3f, 0.7f}) {
        press->LongPress(true);
        runtime.Run(held);
        press->LongPress(false);
        runtime.Run(0.5);
        EXPECT_EQ(press->Info->ActiveSelf(), held > press->Ping);
    }
    press->UPClick();
    EXPECT_FALSE(press->Info->ActiveSelf());

    press->LongPress(true);
    card->SetActive(false); // the window closes during the press
    card->SetActive(true);
    runtime.Run(1);
    EXPECT_FALSE(press->Info->ActiveSelf());
}

TEST_F(SmallThings, ABarrelLooksDifferentOnEachGround) {
    GameScene here(SceneName::Hunt02);
    SceneController::Instance().CurrentScene = &here;
    Ref<SceneObject> barrel = Hidden("barrel"), lake = Hidden("Hunt02", barrel),
                     snow = Hidden("Hunt02_Winter", barrel);
    Ref<MeshRenderer> wood = barrel->Add<MeshRenderer>();
    auto look = [] { return std::make_shared<Material>(); };
    const auto dry = look(), wet = look(), white = look();
    wood->SetMaterial(dry);
    barrel->Add<ScenesMaterialModifier>()->config = {{SceneName::Hunt02, wet},
                                                     {SceneName::Hunt02_Winter, white}};
    barrel->Add<ScenesModelModifier>()->config = {lake, snow};
    barrel->SetActive(true);
    runtime.Step();
    EXPECT_EQ(wood->SharedMaterial(), wet);
    EXPECT_TRUE(lake->ActiveSelf() && !snow->ActiveSelf());
}

TEST_F(SmallThings, TheHideToolHidesANodeByItsPath) {
    Ref<SceneObject> yard = Create("yard"), lamp = Create("lamp", yard), tool = Hidden("tool");
    Ref<HideTool> hides = tool->Add<HideTool>();
    hides->root = yard->transform;
    hides->inputFiled = Create("field", tool)->Add<InputField>();
    hides->button = Create("button", tool)->Add<UIBtnBase>();
    hides->buttonText = Create("words", tool)->Add<Text>();
    tool->SetActive(true);
    hides->OnClick();
    EXPECT_EQ(hides->buttonText->text, "错误");
    hides->OnEndEdit("lamp");
    EXPECT_EQ(hides->buttonText->text, "隐藏");
    hides->OnClick();
    EXPECT_EQ(hides->buttonText->text, "显示");
    EXPECT_FALSE(lamp->ActiveSelf());
    hides->OnEndEdit("nowhere");
    hides->OnClick();
    EXPECT_EQ(hides->buttonText->text, "错误");
}

TEST_F(SmallThings, CartsMillsAndBirdsMoveByThemselves) {
    Ref<SceneObject> cart = Hidden("cart"), mill = Create("mill"), bird = Create("bird");
    Ref<HuoChe> way = cart->Add<HuoChe>();
    way->preDelay = 1, way->duration = 3, way->afterDelay = 2;
    way->toPos = {6, 0, 0};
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
    const Ref<TestMaxDisMinDis> measures = Create("tool")->Add<TestMaxDisMinDis>();
    const Vector3 eye = role->camera->environCamera->transform->Position();
    const Ref<SceneObject> prey = Create("prey");
    for (float metres : {30, 12, 45, 20}) {
        prey->transform->SetPosition(eye + metres * kForward);
        if (!measures->IsStart) measures->Init(prey->transform, "1280001");
        Frames(0.05);
    }
    EXPECT_NEAR(measures->min, 12, 0.1f);
    EXPECT_NEAR(measures->max, 45, 0.1f);
    measures->isShowLoge = true;
    LogCapture log;
    Frames(0.1);
    EXPECT_EQ(log.Errors(), 1) << log.Text();
    EXPECT_TRUE(log.Has("路线：1280001  最小距离：")) << log.Text();
}

TEST_F(Range, AnObjectFollowsTheFingerAtItsOwnDistance) {
    const Ref<test> follows = Create("tool")->Add<test>();
    follows->mainCamera = role->camera->environCamera->camera;
    follows->m_obj = Create("thing");
    follows->m_obj->transform->SetPosition(follows->mainCamera->ScreenToWorld({100, 100, 7}));
    PointerEvent finger;
    finger.position = {640, 300};
    follows->OnPointerDown(finger);
    LogCapture log;
    Frames(0.02);
    const Vector3 seen = follows->mainCamera->WorldToScreen(follows->m_obj->transform->Position());
    EXPECT_LT(glm::distance(seen, Vector3(640, 300, 7)), 0.5f);
    EXPECT_TRUE(log.Has("640, 300")) << log.Text();
}

TEST_F(Range, TheSoundOfADeathPlaysAfterADelay) {
    AudioManager::Instance().Init({});
    const auto isHeard = [] {
        return std::ranges::any_of(Sounds::Current().Heard(), [](const HeardSound& sound) {
            return sound.clip && sound.clip->name.find("Death_Wolf") != std::string::npos;
        });
    };
    StartOnRoot(WaitPlayDeathMusic(*wolf->aiView));
    Frames(0.3);
    EXPECT_FALSE(isHeard());
    EXPECT_TRUE(FramesUntil(isHeard, 1));
}

TEST_F(Range, AWallHidesTheHunterAndStopsAThrownObject) {
    Ref<SceneObject> sign = Create("sign"), wall = Create("wall");
    const Vector3 eye = role->transform->Position(), way = role->camera->transform->Forward();
    sign->transform->SetPosition(eye + way * 20.0f);
    Ref<VisibleOrInvisible> sees = sign->Add<VisibleOrInvisible>();
    Frames(0.1);
    EXPECT_TRUE(sees->canSee);
    wall->transform->SetPosition(eye + way * 10.0f);
    wall->Add<BoxCollider>()->size = {20, 20, 0.1f};
    Frames(0.1);
    EXPECT_FALSE(sees->canSee);
    wall->tag = "Glass";
    Frames(0.1);
    EXPECT_TRUE(sees->canSee);

    Ref<SightLine> throws = Create("hand")->Add<SightLine>();
    throws->transform->SetPosition(eye + way);
    throws->strength = 20;
    throws->ToggleDisplay(true);
    Frames(0.1);
    ASSERT_TRUE(throws->groundDetected);
    EXPECT_TRUE(throws->hitInfo.collider->object == wall);
    EXPECT_LT(throws->vertexList.back().y, throws->vertexList.front().y + 9 * way.y);
    throws->OnActive(false);
    EXPECT_EQ(throws->strength, 0);
}

} // namespace
