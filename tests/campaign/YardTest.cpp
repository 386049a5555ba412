// The yard of the proving mission: where people can walk, and how it serves as a background for menus.
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/assets/AddPackage.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Package.h"
#include "engine/base/Files.h"
#include "engine/frame/Runtime.h"
#include "engine/navigation/NavMesh.h"
#include "engine/reflect/Json.h"
#include "engine/render/Environment.h"
#include "engine/scene/World.h"
#include "engine/ui/painting/TextMesh.h"
#include "game/campaign/battle/InitGlobalNpc.h"
#include "game/core/Device.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/presentation/camera/CameraMove.h"
#include "game/presentation/light/ChangeSceneLighting.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/HUtils.h"
#include "game/spare/core/GameUtil.h"
#include "game/spare/ui/TextMeshLabel.h"
#include "game/spare/ui/UIStage3D.h"
#include "game/ui/windows/LoadCameraCtrl.h"
#include "game/world/ChapterController.h"
#include "game/world/SceneController.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

TEST(Yard, PeopleCanWalkUpToTheRoofButNotOutOfTheYard) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package") && AddPackage("build/proving"));
    auto scene = Assets::LoadScene("Assets/HotRes/Scene/NewYork/NewYork", true);
    while (scene->IsBusy()) runtime.Step();
    const auto navMesh = NavMesh::Build({-40, -12, -15}, {40, 8, 65}, Util::BuildLayer());
    ASSERT_TRUE(navMesh);
    const Vector3 yardCenter{0, -7.4f, 14};
    const struct {
        const char* name;
        Vector3 position;
        bool isReachable;
    } cases[] = {{"before the inn", {-11, -7.4f, 44}, true},      {"at the gate", {12, -7.4f, 53}, true},
                 {"below the shed", {28.3f, -7.4f, 40.5f}, true}, {"the hunter's roof", {2, 0, -2}, true},
                 {"the porch roof", {-11, -4.1f, 46.5f}, false},  {"outside", {0, -7.4f, 60}, false}};
    for (const auto& [name, position, isReachable] : cases) {
        const std::vector<Vector3> path = navMesh->Way(yardCenter, position);
        EXPECT_EQ(!path.empty() && glm::distance(path.back(), position) < 0.5f, isReachable) << name;
    }
    EXPECT_TRUE(navMesh->Nearest({-11, -4.1f, 46.5f}, 0.5f)) << "somebody can stand on the porch roof";
}

TEST(Yard, ServesAsAMenuBackgroundWithAMovingCameraAndADeer) {
    RealGame game{{.proving = true}};
    Device::SetQuality(Quality::High);
    LoadCameraCtrl& background = LoadCameraCtrl::Instance();
    background.LoadSceneInit();
    ASSERT_TRUE(
        game.Until([&] { return background.mainUiMisson && background.currentCamera && Find("model"); }));
    EXPECT_EQ(FindFirst<ChangeSceneLighting>()->currentScene->Atmosphere, SceneAtmosphere::Dusk);
    const Ref<TextMeshLabel> label = FindFirst<TextMeshLabel>();
    const Ref<TextMesh> textMesh = label->Get<TextMesh>();
    EXPECT_EQ(textMesh->text, Words("ground_1_name"));
    label->SetKey("nothing");
    EXPECT_EQ(textMesh->text, "文本丢失了");

    const Ref<SceneObject> cameraObject = background.currentCamera;
    ASSERT_TRUE(cameraObject->Get<CameraMove>());
    const Vector3 initialPosition = cameraObject->transform->Position();
    game.Play("wait 5");
    EXPECT_GT(glm::distance(cameraObject->transform->Position(), initialPosition), 0.1f);

    ChapterController::Instance().currentChapter = ChapterController::Instance().GetChapterByArrayIndex(0);
    background.ShowCamera();
    EXPECT_TRUE(game.Until([] { return InitGlobalNpc::Instance().aiBases.size() == 1; }, 5));
    background.HideCamera();
    EXPECT_FALSE(cameraObject->ActiveSelf());
    EXPECT_TRUE(InitGlobalNpc::Instance().aiBases.empty());

    background.LoadMoveCamera(SceneName::NewYork, false);
    ASSERT_TRUE(background.currentCamera && background.currentCamera->Parent());
    EXPECT_EQ(background.currentCamera->Parent()->name, "Main");
    const auto& cameraPath = *background.currentCamera->Get<CameraMove>()->config;
    EXPECT_EQ(background.currentCamera->transform->LocalPosition(),
              cameraPath.sceneInfo[0].cameraInfo[0].positionFrom);
    background.DestroyCamera();
}

TEST(Yard, LeavingAGroundRestoresTheMenusMusicAndSky) {
    RealGame game;
    SceneController& scenes = SceneController::Instance();
    scenes.Get(SceneName::Hunt).Load([] {});
    ASSERT_TRUE(game.Until([&] { return scenes.CurrentScene && Find("HuntPreyTime"); }));
    const auto shotSound =
        AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Gun, "Rifle_Bolt", true);
    LoadCameraCtrl::Instance().LoadSceneOutGame(nullptr, false);
    EXPECT_FALSE(shotSound->audioSource->IsPlaying());
    ASSERT_TRUE(game.Until([&] { return !scenes.CurrentScene && !Find("HuntPreyTime"); }));

    const std::string bundleFolder = HUtils::DataPathWithPlatform() + "skybox/sky_hell";
    std::filesystem::create_directories(bundleFolder);
    WriteFile(bundleFolder + "/sky.json", R"({"type": "Material", "shader": "Sky"})");
    WriteFile(bundleFolder + "/manifest.json",
              ToJsonText(Manifest{{{"sky_hell.json", "Material", "sky.json", "", "", 38, {}}}}));
    const Ref<UIStage3D> stage = Create("Stage")->Add<UIStage3D>();
    const auto skyMaterial = [] { return Environment::Current()->skyMaterial; };
    stage->SetLightMap(E_LightMapType::Night);
    EXPECT_TRUE(skyMaterial());
    stage->SwitchLigmap(LightMapMode::PVE);
    EXPECT_FALSE(skyMaterial());
}

TEST(Yard, ItsPeopleCanBeShownInWindows) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package") && AddPackage("build/proving"));
    const Ref<UIStage3D> stage = Create("Stage")->Add<UIStage3D>();
    stage->SwitchParent3DAndAnimitor(UIplayerName::player_UI);
    const Ref<SceneObject> firstModel = stage->gameObject3D;
    ASSERT_TRUE(firstModel && stage->uI3DParent && stage->roleClipPlayer);
    stage->SwitchParent3DAndAnimitor(UIplayerName::player_UI_GVE);
    const Ref<SceneObject> secondModel = stage->gameObject3D;
    EXPECT_TRUE(secondModel != firstModel && secondModel->ActiveSelf() && !firstModel->ActiveSelf());
    stage->SwitchParent3DAndAnimitor(UIplayerName::player_UI_PVP);
    EXPECT_EQ(stage->gameObject3D, secondModel);
    stage->SwitchLigmap(LightMapMode::PVE);
    EXPECT_FALSE(stage->currentLightMap) << "another scene is shown";
}
