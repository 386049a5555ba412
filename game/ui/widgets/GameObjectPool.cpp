#include "game/ui/widgets/GameObjectPool.h"

#include <algorithm>
#include <map>
#include <memory>

#include "game/core/Singleton.h"

namespace game {

namespace {

struct SharedPools : Singleton<SharedPools> {
    Ref<SceneObject> root;
    std::map<std::string, std::unique_ptr<GameObjectPool>> byKey;
};

Ref<SceneObject> PoolRoot() {
    SharedPools& shared = SharedPools::Instance();
    if (!shared.root) {
        shared.root = Create("GameObjectPool");
        KeepAcrossScenes(shared.root);
    }
    return shared.root;
}

} // namespace

GameObjectPool::GameObjectPool(Ref<SceneObject> thePrefab, Ref<SceneObject> theItemRoot)
    : prefab(thePrefab), itemRoot(theItemRoot), pool(Create(thePrefab->name, PoolRoot())) {}

Ref<SceneObject> GameObjectPool::Spawn() {
    Ref<SceneObject> object;
    while (!object && !unUsePool.empty()) {
        object = unUsePool.front(); // null if it was destroyed meanwhile
        unUsePool.erase(unUsePool.begin());
    }
    if (object)
        object->SetParent(itemRoot, false);
    else
        object = Instantiate(prefab, itemRoot);
    object->SetActive(true);
    inUsepool.push_back(object);
    return object;
}

void GameObjectPool::Park(Ref<SceneObject> object) {
    if (!object) return;
    object->SetActive(false);
    if (pool) object->SetParent(pool, false);
    unUsePool.push_back(object);
}

void GameObjectPool::PreSpawn(int value) {
    for (int i = 0; i < value; ++i) Park(Instantiate(prefab, itemRoot));
}

void GameObjectPool::Remove(Ref<SceneObject> object) {
    if (!object) return;
    object->SetActive(false);
    if (std::erase(inUsepool, object)) Park(object);
}

void GameObjectPool::RemoveAll() {
    std::vector<Ref<SceneObject>> all = std::move(inUsepool);
    inUsepool.clear();
    for (const Ref<SceneObject>& object : all) Park(object);
}

void GameObjectPool::Dispose() {
    inUsepool.clear();
    unUsePool.clear();
    Destroy(pool);
}

GameObjectPool& GameObjectPool::GetPool(const std::string& key, Ref<SceneObject> prefab,
                                        Ref<SceneObject> parent) {
    std::unique_ptr<GameObjectPool>& shared = SharedPools::Instance().byKey[key];
    if (!shared) {
        shared = std::make_unique<GameObjectPool>(prefab, parent);
        shared->pool->name = "_CachePool:" + key;
    }
    return *shared;
}

} // namespace game
