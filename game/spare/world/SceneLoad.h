// Tells listeners when a scene has been loaded:
//
//     SceneLoad load(SceneName::Hunt);
//     load.OnComplete([] { … });
//     SceneController::Instance().Get(load.Name).Load([&load] { load.Complete(); });
#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "game/core/Common.h"
#include "game/core/SceneName.h"

namespace game {

class SceneLoad {
  public:
    explicit SceneLoad(SceneName name) : Name(name) {}

    const SceneName Name;
    bool m_autoKill = false; // removes all listeners after the first completion

    SceneLoad& OnComplete(std::function<void()> callback) {
        completedEvent_.Add(std::move(callback));
        return *this;
    }
    void Complete() {
        completedEvent_.Raise();
        if (m_autoKill) Dispose();
    }
    void Dispose() { completedEvent_.Clear(); }

  private:
    Event<> completedEvent_;
};

} // namespace game
