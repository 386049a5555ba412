// Tests how the hunter's view follows the animals. Recorded turns rely on its direction at each moment.
#include <gtest/gtest.h>

#include "engine/frame/Time.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/hud/aim/LockOn.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/role/PlayerCameraCtrl.h"

using namespace game;

namespace {

struct LockOnTest : testing::Test {
    Runtime runtime;
    BattleAICtrl* animals = nullptr;
    std::vector<std::unique_ptr<NoneAI>> made;
    Ref<Transform> eye;
    LockOn lock;

    LockOnTest() {
        auto& battle = BattleController::Instance();
        battle.CurrentController = battle.battleHuntController.get();
        auto ctrl = std::make_unique<BattleAICtrl>();
        animals = ctrl.get();
        Hunt().Append(std::move(ctrl));
        auto cameras = Create("cameras")->Add<PlayerCameraCtrl>();
        auto looks = Create("eye", cameras->object);
        looks->SetActive(false);
        cameras->environCamera = looks->Add<EnvironCamera>();
        cameras->environCamera->camera = looks->Add<Camera>();
        looks->SetActive(true);
        eye = looks->transform;
        Hunt().HitLockPoint = Create("wound")->transform;
        Hunt().HitLockPoint->SetPosition({0, 0, -9});
        Time::dt = 0.1f;
    }
    // Adds an animal, `degrees` to the right of straight ahead.
    AIBase& Animal(float degrees, float hp = 100) {
        auto& animal = made.emplace_back(std::make_unique<NoneAI>(AIInfo(), nullptr));
        animal->hp = hp;
        animal->aiView = Create("animal")->Add<HuntAITransform>();
        animal->aiView->AimPointTrans = animal->aiView->transform;
        animal->aiView->transform->SetPosition(AngleAxis(degrees, kUp) * Vector3(0, 0, 50));
        animals->CurrentNodeAIs.push_back(animal.get());
        return *animal;
    }
    float Yaw() const { return glm::degrees(std::atan2(eye->Forward().x, eye->Forward().z)); }
    float Turned(bool onHit = false) {
        const float before = Yaw();
        lock.Step(onHit);
        return Yaw() - before;
    }
};

TEST_F(LockOnTest, FollowsMoreCloselyOverTime) {
    Animal(1); // for small angles, the interpolation is linear
    EXPECT_NEAR(Turned(), 0.1f, 1e-3f);
    EXPECT_NEAR(Turned(), 0.9f * 0.11f, 1e-3f);
    lock.Hurry();
    EXPECT_NEAR(Turned(), 0.9f * 0.89f * 0.6f, 1e-3f);
    lock.Slow();
    EXPECT_NEAR(Turned(), 0.9f * 0.89f * 0.4f * 0.1f, 1e-3f);
    for (int i = 0; i < 3; ++i) lock.Hurry();
    Turned();
    EXPECT_NEAR(Yaw(), 1, 1e-3f); // never turns too far
    lock.IsLockAim = false;
    eye->SetRotation(kIdentity);
    EXPECT_EQ(Turned(), 0);
}

TEST_F(LockOnTest, ChoosesTheFirstLivingAnimal) {
    lock.Hurry();
    lock.Hurry();
    Animal(-20, 0);
    Turned();
    EXPECT_NEAR(std::abs(Yaw()), 180, 1e-2f); // a single animal, which is dead: looks at the wound
    AIBase &first = Animal(10), &second = Animal(30);
    Turned();
    EXPECT_NEAR(Yaw(), 10, 1e-2f);
    Turned(true);
    EXPECT_NEAR(std::abs(Yaw()), 180, 1e-2f);
    first.hp = 0;
    Turned();
    EXPECT_NEAR(Yaw(), 30, 1e-2f);
    second.hp = 0;
    second.aiView->transform->SetPosition({0, 0, 50});
    Turned();
    EXPECT_NEAR(Yaw(), 0, 1e-2f); // keeps following the last animal
}

} // namespace
