#include "game/world/SceneController.h"

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "game/core/GameDebug.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UIController.h"

namespace game {

static const std::string kLoading = "LoadScene"; // why the windows are frozen

AsyncLoadProcess SceneController::Init(AsyncLoadProcess process) {
    process.Reset();
    for (const auto& [name, value] : DescribeEnum(SceneName{}).Members())
        scenes_.try_emplace(static_cast<SceneName>(value), static_cast<SceneName>(value));
    process.SetComplete();
    return process;
}

void GameScene::Load(std::function<void()> loaded, bool unloadLast) {
    if (name == SceneName::UIScene) return;
    GameDebug::Log("开始加载场景" + ToText(name));
    UIController::Instance().FreezeUI(kLoading);
    SceneController::StartCoroutine(LoadRoutine(std::move(loaded), unloadLast));
}

Routine GameScene::LoadRoutine(std::function<void()> loaded, bool unloadLast) {
    SceneController& scenes = SceneController::Instance();
    if (GameScene* last = unloadLast ? scenes.CurrentScene : nullptr) {
        last->UnLoad();
        co_await Until([last] { return last->unloadComplete_; });
    }
    scene_ = AssetKit::ResMgr::Instance().AsyncLoadScene("Scene/" + ToText(name) + "/" + ToText(name));
    co_await scene_;
    engine::Scene* arrived = scene_->Result();
    GameDebug::Log("场景状态", arrived != nullptr);
    if (arrived) {
        engine::World::Current().SetActiveScene(*arrived);
        scenes.CurrentScene = this;
        scenes.OnSceneChanged.Raise(name);
        if (loaded)
            engine::Guarded("what follows a scene's load", nullptr, loaded); // the windows thaw in any case
    } else {
        engine::Log::Error("the scene " + ToText(name) + " can't be loaded");
    }
    UIController::Instance().UnFreezeUI(kLoading);
}

void GameScene::UnLoad(std::function<void()> unloaded) {
    if (name == SceneName::UIScene) return;
    unloadComplete_ = false;
    SceneController::Instance().CurrentScene = nullptr;
    SceneController::StartCoroutine(UnLoadRoutine(std::move(unloaded)));
}

Routine GameScene::UnLoadRoutine(std::function<void()> unloaded) {
    if (scene_) {
        scene_->Unload();
        co_await scene_;
        scene_ = nullptr;
    }
    AssetKit::ResMgr::Instance().UnloadAssets();
    unloadComplete_ = true;
    if (unloaded) unloaded();
}

} // namespace game
