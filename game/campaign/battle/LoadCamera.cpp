// The background of the menu: a scene with a camera that flies through it, and animals that nobody hunts.
#include "engine/assets/ObjectTree.h"
#include "engine/frame/Tween.h"
#include "game/campaign/battle/InitGlobalNpc.h"
#include "game/core/Device.h"
#include "game/core/FormatText.h"
#include "game/core/GamePlay.h"
#include "game/presentation/camera/CameraMove.h"
#include "game/presentation/light/ChangeSceneLighting.h"
#include "game/presentation/light/SceneSunObjCtrl.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/LoadCameraCtrl.h"
#include "game/world/ChapterController.h"
#include "game/world/SceneController.h"
#include "game/world/levels/Mission.h"

namespace game {

namespace {

Mission* MissionBehindMainUi(const Chapter* chapter) {
    const PlayMode* mode = chapter ? chapter->GetMode(ModeType::MainUI) : nullptr;
    return mode && !mode->missionList.empty() ? mode->missionList.front().get() : nullptr;
}

Ref<SceneObject> CreateObject(const char* name, const Ref<SceneObject>& parent = nullptr) {
    const auto objectTemplate =
        AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<ObjectTree>(std::string("OtherPrefab/") + name);
    return objectTemplate ? Instantiate(objectTemplate, parent) : nullptr;
}

} // namespace

void LoadCameraCtrl::LoadSceneInit() {
    ChapterController& chapterController = ChapterController::Instance();
    Chapter* chapter = chapterController.currentChapter;
    if (!chapter || chapter->CheckNeedDownload()) chapter = chapterController.GetChapterByArrayIndex(0);
    Mission* mission = MissionBehindMainUi(chapter);
    const std::shared_ptr<const LevelInfo> level = mission ? mission->levelData() : nullptr;
    if (!level) return;
    mainUiMisson = mission;
    SceneController::Instance().Get(level->sceneName).Load([this, level] {
        DestroyCamera();
        currentCamera = CreateObject("CameraMove");
        ChangeLight(*level, false);
        SetSun();
    });
}

void LoadCameraCtrl::LoadSceneOutGame(Chapter*, bool isHunter) {
    AudioManager::Instance().StopChannel(EAudioChannel::Effect);
    AudioManager::Instance().StopChannel(EAudioChannel::Music);
    if (!isHunter) GamePlay::Instance()->StartBGM();
    SceneController::Instance().Get(SceneName::Hunt).UnLoad();
}

void LoadCameraCtrl::LoadMoveCamera(SceneName sceneName, bool isLoad) {
    DestroyCamera();
    currentCamera = CreateObject("CameraMove");
    if (isLoad || !currentCamera) return;
    for (const auto& scene : World::Current().Scenes()) {
        if (scene->name != ToText(sceneName)) continue;
        for (SceneObject* root : scene->Roots())
            if (root->name == "Main") {
                currentCamera->SetParent(root);
                break;
            }
    }
    if (const Ref<CameraMove> cameraMove = currentCamera->Get<CameraMove>()) cameraMove->Refresh();
}

void LoadCameraCtrl::ShowCamera() {
    if (currentCamera) currentCamera->SetActive(true); // continues its flight
    if (Device::quality() <= Quality::Medium) return;
    InitGlobalNpc& globalNpcs = InitGlobalNpc::Instance();
    Mission* mission = MissionBehindMainUi(ChapterController::Instance().currentChapter);
    const std::shared_ptr<const LevelInfo> level = mission ? mission->levelData() : nullptr;
    globalNpcs.Create(level ? *level : LevelInfo());
    onHidden.Remove(&globalNpcs, &InitGlobalNpc::Dispose);
    onHidden.Add(&globalNpcs, &InitGlobalNpc::Dispose);
}

void LoadCameraCtrl::ChangeLight(const LevelInfo& level, bool) {
    Ref<ChangeSceneLighting> sceneLighting = FindFirst<ChangeSceneLighting>();
    if (!sceneLighting)
        if (const Ref<SceneObject> newLight = CreateObject("ChangeSceneLighting", Find("BattleController")))
            sceneLighting = newLight->Get<ChangeSceneLighting>();
    if (sceneLighting) sceneLighting->ChangeLightMap(level.sceneName, level.sceneAtmosphere);
}

void LoadCameraCtrl::SetSun() {
    if (const Ref<SceneObject> sunObject = Find("ChangingSunStateInScene"))
        if (const auto sunState = sunObject->Get<ChangingSunStateInScene>()) sunState->ChangingSunState(true);
}

} // namespace game
