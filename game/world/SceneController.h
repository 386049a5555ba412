// Loads the hunting grounds and other scenes, one at a time, on top of the resident scene "UIScene". The
// windows are frozen while a scene loads.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "engine/base/Event.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/SceneName.h"
#include "game/core/Singleton.h"

namespace engine {
class SceneLoad;
}

namespace game {

class GameScene {
  public:
    explicit GameScene(SceneName sceneName) : name(sceneName) {}
    const SceneName name;

    // If `unloadCurrent`, unloads the current scene first and waits for it. A load that fails is logged,
    // leaves no current scene and only calls `onFailed`. A load that is cancelled by an unload calls neither.
    void Load(std::function<void()> onLoaded, bool unloadCurrent = true,
              std::function<void()> onFailed = nullptr);
    void UnLoad(std::function<void()> onUnloaded = nullptr);

  private:
    Routine LoadRoutine(std::function<void()> onLoaded, bool unloadCurrent, std::function<void()> onFailed);
    Routine UnLoadRoutine(std::function<void()> onUnloaded);
    std::shared_ptr<SceneLoad> sceneLoad_;
    int latestRequestNumber_ = 0; // number of the latest load or unload; earlier ones give up
};

class SceneController : public Singleton<SceneController> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);
    GameScene& Get(SceneName name) { return scenes_.at(name); }

    GameScene* CurrentScene = nullptr; // null while only "UIScene" is loaded
    // Makes a scene the current one without loading it. Ignores unknown names.
    void SetCurrentScene(SceneName name) {
        if (auto found = scenes_.find(name); found != scenes_.end()) CurrentScene = &found->second;
    }
    Event<SceneName> OnSceneChanged; // a scene has loaded and is now the current one

  private:
    friend class GameScene;
    std::map<SceneName, GameScene> scenes_;
    int runningLoadCount_ = 0, runningUnloadCount_ = 0;
};

} // namespace game
