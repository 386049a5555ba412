#include "game/world/SceneController.h"

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "game/core/GameDebug.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UIController.h"

namespace game {

static const std::string kInputFreezeID = "LoadScene";

AsyncLoadProcess SceneController::Init(AsyncLoadProcess process) {
    process.Reset();
    for (const auto& [name, value] : DescribeEnum(SceneName{}).Members())
        scenes_.try_emplace(static_cast<SceneName>(value), static_cast<SceneName>(value));
    process.SetComplete();
    return process;
}

void GameScene::Load(std::function<void()> onLoaded, bool unloadCurrent, std::function<void()> onFailed) {
    if (name == SceneName::UIScene) return;
    GameDebug::Log("开始加载场景" + ToText(name));
    UIController::Instance().FreezeUI(kInputFreezeID);
    SceneController::StartCoroutine(LoadRoutine(std::move(onLoaded), unloadCurrent, std::move(onFailed)));
}

Routine GameScene::LoadRoutine(std::function<void()> onLoaded, bool unloadCurrent,
                               std::function<void()> onFailed) {
    SceneController& sceneController = SceneController::Instance();
    ++sceneController.runningLoadCount_;
    if (unloadCurrent && sceneController.CurrentScene) sceneController.CurrentScene->UnLoad();
    if (sceneLoad_) UnLoad(); // already loaded or loading
    const int requestNumber = ++latestRequestNumber_;
    if (sceneController.runningUnloadCount_ > 0)
        co_await Until([&sceneController] { return sceneController.runningUnloadCount_ == 0; });
    if (requestNumber == latestRequestNumber_) {
        sceneLoad_ =
            AssetKit::ResMgr::Instance().AsyncLoadScene("Scene/" + ToText(name) + "/" + ToText(name));
        co_await sceneLoad_;
    }
    Scene* loadedScene = requestNumber == latestRequestNumber_ ? sceneLoad_->Result() : nullptr;
    GameDebug::Log("场景状态", loadedScene != nullptr);
    if (requestNumber != latestRequestNumber_) {
        GameDebug::Log("the scene " + ToText(name) + " is no longer wanted");
    } else if (loadedScene) {
        World::Current().SetActiveScene(*loadedScene);
        sceneController.CurrentScene = this;
        sceneController.OnSceneChanged.Raise(name);
        // Guarded, so that an exception can't leave the windows frozen.
        if (onLoaded) Guarded("the callback of a loaded scene", nullptr, onLoaded);
    } else {
        Log::Error("the scene " + ToText(name) + " can't be loaded");
        if (onFailed) Guarded("the callback of a failed load", nullptr, onFailed);
    }
    if (--sceneController.runningLoadCount_ == 0) UIController::Instance().UnFreezeUI(kInputFreezeID);
}

void GameScene::UnLoad(std::function<void()> onUnloaded) {
    if (name == SceneName::UIScene) return;
    SceneController::Instance().CurrentScene = nullptr;
    SceneController::StartCoroutine(UnLoadRoutine(std::move(onUnloaded)));
}

Routine GameScene::UnLoadRoutine(std::function<void()> onUnloaded) {
    SceneController& sceneController = SceneController::Instance();
    ++latestRequestNumber_;
    ++sceneController.runningUnloadCount_;
    // `sceneLoad_` is cleared at once, because a load in the same frame sets a new one.
    if (auto oldSceneLoad = std::exchange(sceneLoad_, nullptr)) {
        oldSceneLoad->Unload();
        co_await oldSceneLoad;
        World& world = World::Current();
        for (const auto& scene : world.Scenes()) // "UIScene" stays and becomes the active one again
            if (scene->name == ToText(SceneName::UIScene)) world.SetActiveScene(*scene);
    }
    AssetKit::ResMgr::Instance().UnloadAssets();
    --sceneController.runningUnloadCount_;
    if (onUnloaded) onUnloaded();
}

} // namespace game
