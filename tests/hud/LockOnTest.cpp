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
    BattleAICtrl* animalCtrl = nullptr;
    std::vector<std::unique_ptr<NoneAI>> createdAnimals;
    Ref<Transform> cameraTransform;
    LockOn lockOn;

    LockOnTest() {
        auto& battle = BattleController::Instance();
        battle.CurrentController = battle.battleHuntController.get();
        auto newCtrl = std::make_unique<BattleAICtrl>();
        animalCtrl = newCtrl.get();
        Hunt().Append(std::move(newCtrl));
        auto cameras = Create("cameras")->Add<PlayerCameraCtrl>();
        auto cameraObject = Create("eye", cameras->object);
        cameraObject->SetActive(false);
        cameras->environCamera = cameraObject->Add<EnvironCamera>();
        cameras->environCamera->camera = cameraObject->Add<Camera>();
        cameraObject->SetActive(true);
        cameraTransform = cameraObject->transform;
        Hunt().HitLockPoint = Create("wound")->transform;
        Hunt().HitLockPoint->SetPosition({0, 0, -9});
        Time::dt = 0.1f;
    }
    // Adds an animal, `degrees` to the right of straight ahead.
    AIBase& AddAnimal(float degrees, float hp = 100) {
        auto& animal = createdAnimals.emplace_back(std::make_unique<NoneAI>(AIInfo(), nullptr));
        animal->hp = hp;
        animal->aiView = Create("animal")->Add<HuntAITransform>();
        animal->aiView->AimPointTrans = animal->aiView->transform;
        animal->aiView->transform->SetPosition(AngleAxis(degrees, kUp) * Vector3(0, 0, 50));
        animalCtrl->CurrentNodeAIs.push_back(animal.get());
        return *animal;
    }
    float Yaw() const {
        return glm::degrees(std::atan2(cameraTransform->Forward().x, cameraTransform->Forward().z));
    }
    float TurnView(bool isAnimalHit = false) {
        const float oldYaw = Yaw();
        lockOn.Step(isAnimalHit);
        return Yaw() - oldYaw;
    }
};

TEST_F(LockOnTest, FollowsMoreCloselyOverTime) {
    AddAnimal(1); // for small angles, the interpolation is linear
    EXPECT_NEAR(TurnView(), 0.1f, 1e-3f);
    EXPECT_NEAR(TurnView(), 0.9f * 0.11f, 1e-3f);
    lockOn.Hurry();
    EXPECT_NEAR(TurnView(), 0.9f * 0.89f * 0.6f, 1e-3f);
    lockOn.Slow();
    EXPECT_NEAR(TurnView(), 0.9f * 0.89f * 0.4f * 0.1f, 1e-3f);
    for (int i = 0; i < 3; ++i) lockOn.Hurry();
    TurnView();
    EXPECT_NEAR(Yaw(), 1, 1e-3f); // never turns too far
    lockOn.IsLockAim = false;
    cameraTransform->SetRotation(kIdentity);
    EXPECT_EQ(TurnView(), 0);
}

TEST_F(LockOnTest, ChoosesTheFirstLivingAnimal) {
    lockOn.Hurry();
    lockOn.Hurry();
    AddAnimal(-20, 0);
    TurnView();
    EXPECT_NEAR(std::abs(Yaw()), 180, 1e-2f); // a single animal, which is dead: looks at the wound
    AIBase &firstAnimal = AddAnimal(10), &secondAnimal = AddAnimal(30);
    TurnView();
    EXPECT_NEAR(Yaw(), 10, 1e-2f);
    TurnView(true);
    EXPECT_NEAR(std::abs(Yaw()), 180, 1e-2f);
    firstAnimal.hp = 0;
    TurnView();
    EXPECT_NEAR(Yaw(), 30, 1e-2f);
    secondAnimal.hp = 0;
    secondAnimal.aiView->transform->SetPosition({0, 0, 50});
    TurnView();
    EXPECT_NEAR(Yaw(), 0, 1e-2f); // keeps following the last animal
}

} // namespace
