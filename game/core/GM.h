// The game manager: owns the system managers, one of each class, and raises `OnGameUpdate` for them once a
// frame.
#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

#include "engine/base/Event.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/SceneSingleton.h"

namespace game {

class GameSystemManager {
  public:
    virtual ~GameSystemManager() = default;
    virtual AsyncProcess Init(AsyncProcess process) = 0;
    virtual void Dispose() = 0; // stops all work; called at the latest when the run ends
};

class GM : public SceneSingleton<GM> {
  public:
    Event<> OnGameUpdate;

    void InitGame();

    // Adds a manager. If there is already one of this class, keeps that and returns null.
    template <class T>
    T* InitSystemManager(std::unique_ptr<T> manager) {
        auto [managerEntry, isNew] = managers_.try_emplace(typeid(T), std::move(manager));
        return isNew ? static_cast<T*>(managerEntry->second.get()) : nullptr;
    }
    template <class T>
    T* GetMgr() const {
        auto found = managers_.find(typeid(T));
        return found == managers_.end() ? nullptr : static_cast<T*>(found->second.get());
    }

    template <class T>
    void RemoveSystemManager() { // doesn't call `Dispose`
        managers_.erase(typeid(T));
    }

    void OnUpdate() override { OnGameUpdate.RaiseEveryFrame(); }
    void OnDestroyed() override { DisposeManagers(); }

    REFLECT(GM, Component)

  private:
    void DisposeManagers();

    std::unordered_map<std::type_index, std::unique_ptr<GameSystemManager>> managers_;
};

} // namespace game
