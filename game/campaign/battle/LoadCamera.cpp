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

Mission* BackgroundOf(const Chapter* chapter) {
    const PlayMode* mode = chapter ? chapter->GetMode(ModeType::MainUI) : nullptr;
    return mode && !mode->missionList.empty() ? mode->missionList.front().get() : nullptr;
}

Ref<SceneObject> Make(const char* name, const Ref<SceneObject>& parent = nullptr) {
    const auto tree =
        AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<ObjectTree>(std::string("OtherPrefab/") + name);
    return tree ? Instantiate(tree, parent) : nullptr;
}

} // namespace

void LoadCameraCtrl::LoadSceneInit() {
    ChapterController& chapters = ChapterController::Instance();
    Chapter* chapter = chapters.currentChapter;
    if (!chapter || chapter->CheckNeedDownload()) chapter = chapters.GetChapterByArrayIndex(0);
    Mission* mission = BackgroundOf(chapter);
    const std::shared_ptr<const LevelInfo> level = mission ? mission->levelData() : nullptr;
    if (!level) return;
    mainUiMisson = mission;
    SceneController::Instance().Get(level->sceneName).Load([this, level] {
        DestroyCamera();
        currentCamera = Make("CameraMove");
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

void LoadCameraCtrl::LoadMoveCamera(SceneName name, bool isLoad) {
    DestroyCamera();
    currentCamera = Make("CameraMove");
    if (isLoad || !currentCamera) return;
    for (const auto& scene : World::Current().Scenes()) {
        if (scene->name != ToText(name)) continue;
        for (SceneObject* root : scene->Roots())
            if (root->name == "Main") {
                currentCamera->SetParent(root);
                break;
            }
    }
    if (const Ref<CameraMove> flight = currentCamera->Get<CameraMove>()) flight->Refresh();
}

void LoadCameraCtrl::ShowCamera() {
    if (currentCamera) currentCamera->SetActive(true); // continues its flight
    if (Device::quality() <= Quality::Medium) return;
    InitGlobalNpc& animals = InitGlobalNpc::Instance();
    Mission* mission = BackgroundOf(ChapterController::Instance().currentChapter);
    const std::shared_ptr<const LevelInfo> level = mission ? mission->levelData() : nullptr;
    animals.Create(level ? *level : LevelInfo());
    onHidden.Remove(&animals, &InitGlobalNpc::Dispose);
    onHidden.Add(&animals, &InitGlobalNpc::Dispose);
}

void LoadCameraCtrl::ChangeLight(const LevelInfo& level, bool) {
    Ref<ChangeSceneLighting> light = FindFirst<ChangeSceneLighting>();
    if (!light)
        if (const Ref<SceneObject> made = Make("ChangeSceneLighting", Find("BattleController")))
            light = made->Get<ChangeSceneLighting>();
    if (light) light->ChangeLightMap(level.sceneName, level.sceneAtmosphere);
}

void LoadCameraCtrl::SetSun() {
    if (const Ref<SceneObject> suns = Find("ChangingSunStateInScene"))
        if (const auto state = suns->Get<ChangingSunStateInScene>()) state->ChangingSunState(true);
}

} // namespace game
