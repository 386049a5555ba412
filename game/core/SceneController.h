// The hunting grounds and other places of the game. They load on top of the resident scene "UIScene", one at
// a time, while the windows are frozen.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "engine/base/Event.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace engine {
class SceneLoad;
}

namespace game {

// A scene lies in the package at "Scene/" + name + "/" + name. The numbers stand in stored and authored
// files.
REFLECT_ENUM(SceneName, UIScene = 0, SceneKO = 9, PVP1 = 21, PVP1_bangwan = 23, Gamble = 30,
             Chapter_hell = 39, Chapter_heaven = 40, Chicago = 58, NewYork = 59, Los_Angeles = 60,
             Las_Vegas = 61, Miami = 62, PVP_NewYork = 63, SanFrancisco = 64, Hunt = 10001, Hunt02 = 10002,
             Hunt02_Winter = 10003)

class GameScene {
  public:
    explicit GameScene(SceneName sceneName) : name(sceneName) {}
    const SceneName name;

    // Unloads the current scene first, completely, when `unloadLast`. A load that fails is logged, leaves no
    // current scene and doesn't call back.
    void Load(std::function<void()> loaded, bool unloadLast = true);
    void UnLoad(std::function<void()> unloaded = nullptr);

  private:
    Routine LoadRoutine(std::function<void()> loaded, bool unloadLast);
    Routine UnLoadRoutine(std::function<void()> unloaded);
    std::shared_ptr<engine::SceneLoad> scene_;
    bool unloadComplete_ = true;
};

class SceneController : public Singleton<SceneController> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);
    GameScene& Get(SceneName name) { return scenes_.at(name); }

    GameScene* CurrentScene = nullptr; // none while nothing is loaded on top of "UIScene"
    Event<SceneName> OnSceneChanged;   // another one has come and is the current one

  private:
    std::map<SceneName, GameScene> scenes_;
};

} // namespace game
