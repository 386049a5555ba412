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

    // If `unloadLast`, unloads the current scene first and waits for it. A load that fails is logged, leaves
    // no current scene and only calls `failed`. A load that is cancelled by an unload calls neither.
    void Load(std::function<void()> loaded, bool unloadLast = true, std::function<void()> failed = nullptr);
    void UnLoad(std::function<void()> unloaded = nullptr);

  private:
    Routine LoadRoutine(std::function<void()> loaded, bool unloadLast, std::function<void()> failed);
    Routine UnLoadRoutine(std::function<void()> unloaded);
    std::shared_ptr<SceneLoad> scene_;
    int request_ = 0; // number of the latest load or unload; earlier ones give up
};

class SceneController : public Singleton<SceneController> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);
    GameScene& Get(SceneName name) { return scenes_.at(name); }

    GameScene* CurrentScene = nullptr; // null while only "UIScene" is loaded
    // Makes a scene the current one without loading it. Ignores unknown names.
    void SetCurrentScene(SceneName name) {
        if (auto known = scenes_.find(name); known != scenes_.end()) CurrentScene = &known->second;
    }
    Event<SceneName> OnSceneChanged; // a scene has loaded and is now the current one

  private:
    friend class GameScene;
    std::map<SceneName, GameScene> scenes_;
    int loading_ = 0, unloading_ = 0; // scenes being loaded and unloaded
};

} // namespace game
