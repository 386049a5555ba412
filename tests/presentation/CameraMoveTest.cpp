// The camera that flies through the views of a place.
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "game/presentation/camera/CameraMove.h"
#include "tests/assets/Packed.h"

using namespace game;

TEST(CameraMove, LoopsThroughTheViewsOfTheLoadedPlace) {
    Packed package({{"Assets/HotRes/Views.json", R"({"type": "CameraMoveConfig", "sceneInfo": [
        {"sceneName": "elsewhere", "cameraInfo": [{"positionFrom": [99, 0, 0]}]},
        {"sceneName": "Vale", "cameraInfo": [
            {"positionFrom": [0, 1, 0], "positionTo": [4, 1, 0], "rotationTo": [0, 20, 0], "moveTime": 2, "cameraView": 40},
            {"positionFrom": [4, 1, 8], "positionTo": [0, 1, 8], "rotationFrom": [5, 0, 0], "rotationTo": [5, 0, 0], "moveTime": 1, "cameraView": 50}]}]})"}},
                   "CameraMoveConfig");
    auto camera = Create("Eye", Create("Vale"))->Add<Camera>();
    auto cameraMove = camera->object->Add<CameraMove>();
    cameraMove->config = Assets::Load<CameraMoveConfig>("Assets/HotRes/Views");
    ASSERT_TRUE(cameraMove->config);
    auto position = [&] { return camera->transform->Position(); };
    package.runtime.Step();
    EXPECT_LT(glm::distance(position(), {0, 1, 0}), 0.1f);
    EXPECT_EQ(camera->fieldOfView, 40);
    package.runtime.Run(1);
    EXPECT_NEAR(position().x, 2, 0.2f); // half-way
    camera->object->SetActive(false);
    const Vector3 pausedPosition = position();
    package.runtime.Run(1);
    EXPECT_EQ(position(), pausedPosition);
    camera->object->SetActive(true);
    package.runtime.Run(1.1);
    EXPECT_EQ(camera->fieldOfView, 50);
    EXPECT_NEAR(position().z, 8, 0.01f);
    package.runtime.Run(1.05);
    EXPECT_EQ(camera->fieldOfView, 40);
    EXPECT_NEAR(position().z, 0, 0.01f);
}
