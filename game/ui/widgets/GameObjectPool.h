// A pool of copies of one template, for objects that come and go often, such as toasts, list rows and
// markers. Unused copies are kept hidden, below a node of the pool.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/World.h"
#include "game/core/Common.h"

namespace game {

class GameObjectPool {
  public:
    GameObjectPool(Ref<SceneObject> prefab, Ref<SceneObject> itemRoot);

    Ref<SceneObject> Spawn(); // returns an active copy
    void PreSpawn(int count);
    void Remove(Ref<SceneObject> object); // hides `object`, even if it isn't from this pool
    void RemoveAll();
    void Dispose();
    const std::vector<Ref<SceneObject>>& InUse() const { return inUsepool; }

    // Returns the pool that all callers with that key share. The first call creates it; later ones ignore
    // `prefab` and `parent`.
    static GameObjectPool& GetPool(const std::string& key, Ref<SceneObject> prefab, Ref<SceneObject> parent);

  private:
    void StoreUnused(Ref<SceneObject> object);

    Ref<SceneObject> prefab, itemRoot;                  // `itemRoot`: parent of the copies in use
    Ref<SceneObject> pool;                              // parent of the unused copies
    std::vector<Ref<SceneObject>> inUsepool, unUsePool; // the copies in use, and the unused ones
};

} // namespace game
