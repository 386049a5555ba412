// Copies of one template that come and go often: toasts, list rows, markers. Idle ones wait, hidden, under a
// node of their own.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/World.h"
#include "game/core/Common.h"

namespace game {

class GameObjectPool {
  public:
    GameObjectPool(Ref<SceneObject> prefab, Ref<SceneObject> itemRoot);

    Ref<SceneObject> Spawn(); // shown
    void PreSpawn(int value);
    void Remove(Ref<SceneObject> object); // hidden, also when it is none of this pool's
    void RemoveAll();
    void Dispose();
    const std::vector<Ref<SceneObject>>& InUse() const { return inUsepool; }

    // One pool for everybody who asks for that key; template and parent count the first time only.
    static GameObjectPool& GetPool(const std::string& key, Ref<SceneObject> prefab, Ref<SceneObject> parent);

  private:
    void Park(Ref<SceneObject> object);

    Ref<SceneObject> prefab, itemRoot, pool;
    std::vector<Ref<SceneObject>> inUsepool, unUsePool;
};

} // namespace game
