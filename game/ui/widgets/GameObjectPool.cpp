#include "game/ui/widgets/GameObjectPool.h"

#include <algorithm>
#include <map>
#include <memory>

#include "game/core/Singleton.h"

namespace game {

namespace {

struct SharedPools : Singleton<SharedPools> {
    Ref<SceneObject> root;
    std::map<std::string, std::unique_ptr<GameObjectPool>> pools;
};

Ref<SceneObject> PoolRoot() {
    SharedPools& sharedPools = SharedPools::Instance();
    if (!sharedPools.root) {
        sharedPools.root = Create("GameObjectPool");
        KeepAcrossScenes(sharedPools.root);
    }
    return sharedPools.root;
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

void GameObjectPool::StoreUnused(Ref<SceneObject> object) {
    if (!object) return;
    object->SetActive(false);
    if (pool) object->SetParent(pool, false);
    unUsePool.push_back(object);
}

void GameObjectPool::PreSpawn(int count) {
    for (int i = 0; i < count; ++i) StoreUnused(Instantiate(prefab, itemRoot));
}

void GameObjectPool::Remove(Ref<SceneObject> object) {
    if (!object) return;
    object->SetActive(false);
    if (std::erase(inUsepool, object)) StoreUnused(object);
}

void GameObjectPool::RemoveAll() {
    std::vector<Ref<SceneObject>> usedObjects = std::move(inUsepool);
    inUsepool.clear();
    for (const Ref<SceneObject>& object : usedObjects) StoreUnused(object);
}

void GameObjectPool::Dispose() {
    inUsepool.clear();
    unUsePool.clear();
    Destroy(pool);
}

GameObjectPool& GameObjectPool::GetPool(const std::string& key, Ref<SceneObject> prefab,
                                        Ref<SceneObject> parent) {
    std::unique_ptr<GameObjectPool>& sharedPool = SharedPools::Instance().pools[key];
    if (!sharedPool) {
        sharedPool = std::make_unique<GameObjectPool>(prefab, parent);
        sharedPool->pool->name = "_CachePool:" + key;
    }
    return *sharedPool;
}

} // namespace game
