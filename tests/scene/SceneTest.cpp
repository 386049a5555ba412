#include "engine/frame/Runtime.h"

#include <thread>

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"

using namespace engine;

namespace {

std::vector<std::string> recordedCalls;

class Recorder : public Component {
  public:
    Ref<SceneObject> friendObject;
    Ref<Recorder> friendRecorder;
    std::vector<Ref<SceneObject>> others;
    Event<int> onHit;
    int hits = 0;

    void OnCreated() override { RecordCall("created"); }
    void OnEnabled() override { RecordCall("enabled"); }
    void OnStarted() override { RecordCall("started"); }
    void OnUpdate() override { RecordCall("update"); }
    void OnDisabled() override { RecordCall("disabled"); }
    void OnDestroyed() override { RecordCall("destroyed"); }
    void TakeHit(int count) { hits += count; }
    void Greet(const std::string& name) { recordedCalls.push_back("hello " + name); }

    REFLECT(Recorder, Component, friendObject, friendRecorder, others, onHit, TakeHit, Greet)

  private:
    void RecordCall(const char* callbackName) { recordedCalls.push_back(object->name + " " + callbackName); }
};
REGISTER_COMPONENT(Recorder)

struct SceneTest : testing::Test {
    SceneTest() { recordedCalls.clear(); }
    Runtime runtime;
};

std::string TakeCalls() {
    std::string text;
    for (const std::string& call : recordedCalls) text += call + "; ";
    recordedCalls.clear();
    return text;
}

TEST_F(SceneTest, CallbacksRunInOrder) {
    auto parent = World::Current().CreateOriginal("parent");
    parent->Add<Recorder>();
    World::Current().CreateOriginal("child", parent)->Add<Recorder>();
    EXPECT_EQ(TakeCalls(), "");

    auto copy = Instantiate(parent);
    EXPECT_EQ(TakeCalls(), "parent created; parent enabled; child created; child enabled; ");
    runtime.Step();
    EXPECT_EQ(TakeCalls(), "parent started; child started; parent update; child update; ");

    copy->SetActive(false);
    copy->SetActive(true);
    EXPECT_EQ(TakeCalls(), "parent disabled; child disabled; parent enabled; child enabled; ");

    Destroy(copy);
    EXPECT_TRUE(copy);
    runtime.Step();
    EXPECT_EQ(
        TakeCalls(),
        "parent update; child update; parent disabled; child disabled; parent destroyed; child destroyed; ");
    EXPECT_FALSE(copy);
}

TEST_F(SceneTest, InactiveObjectsWaitForTheirFirstActivation) {
    auto original = World::Current().CreateOriginal("late");
    original->Add<Recorder>();
    original->SetActive(false);
    auto copy = Instantiate(original);
    runtime.Step();
    EXPECT_EQ(TakeCalls(), "");
    copy->SetActive(true);
    EXPECT_EQ(TakeCalls(), "late created; late enabled; ");
}

TEST_F(SceneTest, ReferencesToDestroyedObjectsAreNull) {
    auto object = Create("prey");
    Ref<Recorder> recorder = object->Add<Recorder>();
    std::vector<Ref<SceneObject>> list{object};
    auto closure = [recorder] { return static_cast<bool>(recorder); };
    bool isSeenByRoutine = true;
    StartRoutine(Create("watcher"), [](Ref<Recorder> preyRecorder, bool* isSeen) -> Routine {
        co_await NextFrame();
        *isSeen = static_cast<bool>(preyRecorder);
    }(recorder, &isSeenByRoutine));

    DestroyNow(object);
    EXPECT_FALSE(list[0]);
    EXPECT_FALSE(closure());
    EXPECT_THROW(recorder->TakeHit(1), MissingReference);
    for (int i = 0; i < 100; ++i) Create("newcomer"); // may reuse the memory of the destroyed one
    runtime.Step();
    EXPECT_FALSE(isSeenByRoutine);
    EXPECT_FALSE(recorder);
    EXPECT_EQ(recorder, nullptr);
}

TEST_F(SceneTest, ACopyRefersToItsOwnNodesAndToTheSameOutsideOnes) {
    auto outside = Create("outside");
    auto original = World::Current().CreateOriginal("original");
    auto child = World::Current().CreateOriginal("child", original);
    child->transform->SetLocalPosition({1, 2, 3});
    auto first = original->Add<Recorder>();
    auto second = child->Add<Recorder>();
    first->friendObject = child;
    first->friendRecorder = second;
    first->others = {outside, child};
    auto bind = TypeOf<Event<int>>().bind;
    const Method* takeHit = RecordOf<Recorder>().FindMethod("TakeHit");
    ASSERT_TRUE(bind(&first->onHit, second.Get(), *takeHit, nullptr));
    ASSERT_TRUE(bind(&first->onHit, second.Get(), *takeHit, std::make_shared<int>(10)));
    EXPECT_FALSE(bind(&first->onHit, second.Get(), *RecordOf<Recorder>().FindMethod("Greet"), nullptr));

    auto parent = Create("parent");
    parent->transform->SetPosition({10, 0, 0});
    auto copy = Instantiate(original, parent);
    auto copiedRecorder = copy->Get<Recorder>();
    EXPECT_EQ(copiedRecorder->friendObject, copy->Child(0));
    EXPECT_EQ(copiedRecorder->friendRecorder->object, copy->Child(0).Get());
    EXPECT_EQ(copiedRecorder->others[0], outside);
    EXPECT_EQ(copiedRecorder->others[1], copy->Child("child"));
    EXPECT_EQ(copy->Child(0)->transform->Position(), Vector3(11, 2, 3));
    copiedRecorder->onHit.Raise(5);
    EXPECT_EQ(copiedRecorder->friendRecorder->hits, 15);
    EXPECT_EQ(second->hits, 0);
}

TEST_F(SceneTest, FindSkipsHiddenObjects) {
    auto root = Create("HUD");
    Create("panel", root)->SetActive(false);
    auto visiblePanel = Create("panel", root);
    auto button = Create("fire", visiblePanel);
    EXPECT_EQ(Find("HUD/panel/fire"), button);
    EXPECT_EQ(Find("fire"), button);
    visiblePanel->SetActive(false);
    EXPECT_FALSE(Find("HUD/panel"));
}

class Thrower : public Component {
  public:
    void OnUpdate() override { throw std::runtime_error("bad luck"); }
};

TEST_F(SceneTest, AnErrorEndsOnlyItsOwnCallback) {
    LogCapture log;
    auto object = Create("unlucky");
    object->Add<Thrower>();
    object->Add<Recorder>();
    runtime.Step();
    EXPECT_NE(TakeCalls().find("unlucky update"), std::string::npos);
    EXPECT_TRUE(log.Has("unlucky (Thrower): error in OnUpdate: bad luck"));
}

TEST_F(SceneTest, TransformsFollowTheirParents) {
    auto parent = Create("parent");
    auto child = Create("child", parent);
    child->transform->SetLocalPosition({0, 0, 2});
    parent->transform->SetEulerAngles({0, 90, 0});
    parent->transform->SetLocalScale({3, 3, 3});
    EXPECT_NEAR(glm::length(child->transform->Position() - Vector3(6, 0, 0)), 0, 1e-5) << "yaw turns right";
    child->SetParent(nullptr);
    EXPECT_NEAR(glm::length(child->transform->Position() - Vector3(6, 0, 0)), 0, 1e-5);
    EXPECT_NEAR(child->transform->LocalScale().x, 3, 1e-5);

    for (Vector3 angles : {Vector3(10, 20, 30), Vector3(300, 350, 5), Vector3(90, 40, 0), Vector3(0, 180, 0)})
        EXPECT_NEAR(Angle(FromEuler(ToEuler(FromEuler(angles))), FromEuler(angles)), 0, 0.05) << angles.x;
    EXPECT_LT((FromEuler({30, 0, 0}) * kForward).y, 0); // positive pitch looks down
    EXPECT_EQ(Normalized(Quaternion(0, 0, 0, 0)), kIdentity);
}

TEST_F(SceneTest, MessagesReachHandlersByName) {
    auto object = Create("receiver");
    object->Add<Recorder>();
    recordedCalls.clear();
    std::thread([&] {
        runtime.Post([object] { World::Current().CallByName(object, "Greet", "Wren"); });
    }).join();
    EXPECT_EQ(TakeCalls(), "");
    runtime.Step();
    EXPECT_EQ(recordedCalls.at(0), "hello Wren");
    EXPECT_FALSE(World::Current().CallByName(object, "Missing"));
}

namespace elsewhere {
class Recorder : public Component {
    REFLECT(Recorder, Component)
};
} // namespace elsewhere

TEST_F(SceneTest, ASecondComponentOfTheSameNameIsRefused) {
    EXPECT_THROW(ComponentType::Register(ComponentType::Of<elsewhere::Recorder>()), std::logic_error);
    EXPECT_EQ(ComponentType::Find("Recorder"), &ComponentType::Of<Recorder>());
    ComponentType::Register(ComponentType::Of<Recorder>()); // registering the same class again is allowed
}

} // namespace
