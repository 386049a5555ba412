#include "game/world/SceneController.h"

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "game/core/GameDebug.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UIController.h"

namespace game {

static const std::string kLoading = "LoadScene"; // identifies this freeze of the input

AsyncLoadProcess SceneController::Init(AsyncLoadProcess process) {
    process.Reset();
    for (const auto& [name, value] : DescribeEnum(SceneName{}).Members())
        scenes_.try_emplace(static_cast<SceneName>(value), static_cast<SceneName>(value));
    process.SetComplete();
    return process;
}

void GameScene::Load(std::function<void()> loaded, bool unloadLast, std::function<void()> failed) {
    if (name == SceneName::UIScene) return;
    GameDebug::Log("开始加载场景" + ToText(name));
    UIController::Instance().FreezeUI(kLoading);
    SceneController::StartCoroutine(LoadRoutine(std::move(loaded), unloadLast, std::move(failed)));
}

Routine GameScene::LoadRoutine(std::function<void()> loaded, bool unloadLast, std::function<void()> failed) {
    SceneController& scenes = SceneController::Instance();
    ++scenes.loading_;
    if (unloadLast && scenes.CurrentScene) scenes.CurrentScene->UnLoad();
    if (scene_) UnLoad(); // already loaded or loading
    const int request = ++request_;
    if (scenes.unloading_ > 0) co_await Until([&scenes] { return scenes.unloading_ == 0; });
    if (request == request_) {
        scene_ = AssetKit::ResMgr::Instance().AsyncLoadScene("Scene/" + ToText(name) + "/" + ToText(name));
        co_await scene_;
    }
    Scene* arrived = request == request_ ? scene_->Result() : nullptr;
    GameDebug::Log("场景状态", arrived != nullptr);
    if (request != request_) {
        GameDebug::Log("the scene " + ToText(name) + " is no longer wanted");
    } else if (arrived) {
        World::Current().SetActiveScene(*arrived);
        scenes.CurrentScene = this;
        scenes.OnSceneChanged.Raise(name);
        // Guarded, so that an exception can't leave the windows frozen.
        if (loaded) Guarded("the callback of a loaded scene", nullptr, loaded);
    } else {
        Log::Error("the scene " + ToText(name) + " can't be loaded");
        if (failed) Guarded("the callback of a failed load", nullptr, failed);
    }
    if (--scenes.loading_ == 0) UIController::Instance().UnFreezeUI(kLoading);
}

void GameScene::UnLoad(std::function<void()> unloaded) {
    if (name == SceneName::UIScene) return;
    SceneController::Instance().CurrentScene = nullptr;
    SceneController::StartCoroutine(UnLoadRoutine(std::move(unloaded)));
}

Routine GameScene::UnLoadRoutine(std::function<void()> unloaded) {
    SceneController& scenes = SceneController::Instance();
    ++request_;
    ++scenes.unloading_;
    // `scene_` is cleared at once, because a load in the same frame sets a new one.
    if (auto leaving = std::exchange(scene_, nullptr)) {
        leaving->Unload();
        co_await leaving;
        World& world = World::Current();
        for (const auto& scene : world.Scenes()) // "UIScene" stays and becomes the active one again
            if (scene->name == ToText(SceneName::UIScene)) world.SetActiveScene(*scene);
    }
    AssetKit::ResMgr::Instance().UnloadAssets();
    --scenes.unloading_;
    if (unloaded) unloaded();
}

} // namespace game
