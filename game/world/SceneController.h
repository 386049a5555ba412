// The hunting grounds and other places of the game. They load on top of the resident scene "UIScene", one at
// a time, while the windows are frozen.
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

    // Unloads the current scene first, completely, when `unloadLast`. A load that fails is logged, leaves no
    // current scene and calls only `failed`; one that is unloaded before it has come calls neither.
    void Load(std::function<void()> loaded, bool unloadLast = true, std::function<void()> failed = nullptr);
    void UnLoad(std::function<void()> unloaded = nullptr);

  private:
    Routine LoadRoutine(std::function<void()> loaded, bool unloadLast, std::function<void()> failed);
    Routine UnLoadRoutine(std::function<void()> unloaded);
    std::shared_ptr<engine::SceneLoad> scene_;
    int wish_ = 0; // counts loads and unloads: only the latest holds
};

class SceneController : public Singleton<SceneController> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);
    GameScene& Get(SceneName name) { return scenes_.at(name); }

    GameScene* CurrentScene = nullptr; // none while nothing is loaded on top of "UIScene"
    // As if it had been loaded. One that isn't known leaves the present one.
    void SetCurrentScene(SceneName name) {
        if (auto known = scenes_.find(name); known != scenes_.end()) CurrentScene = &known->second;
    }
    Event<SceneName> OnSceneChanged; // another one has come and is the current one

  private:
    friend class GameScene;
    std::map<SceneName, GameScene> scenes_;
    int loading_ = 0, leaving_ = 0; // scenes under way
};

} // namespace game
