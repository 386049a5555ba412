// Pools of scene objects, by class and name. Objects can return to their pool after a given time:
//
//     auto& pools = *GM::Instance()->GetMgr<Systems::ObjectPool::ObjectPoolMgr>();
//     StartRoutine(this, pools.Preload<AIView>({"Crow"}));
//     Ref<AIView> crow = pools.GetRes<AIView>("Crow", branch, 5); // for five seconds
//
// The templates are built-in assets, such as "PoolObjects/AIView/Crow". The game itself uses the simpler pool
// in core/ObjectPool.h.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/core/GM.h"
#include "game/core/GameDebug.h"
#include "game/spare/core/SilentLog.h"

namespace game::Systems {

namespace Timer {
class Timer;
}

namespace ObjectPool {

// Parents of pooled objects. Created in scenes that don't have them.
struct TransformParent {
    static Ref<SceneObject> DefaultParent() { return FindOrCreateRoot("DefaultParent"); }
    static Ref<SceneObject> PoolObjectRoot() { return FindOrCreateRoot("PoolObjectRoot"); }
    static Ref<SceneObject> WaitDestroyRoot() { return FindOrCreateRoot("WaitDestroyRoot"); }

  private:
    static Ref<SceneObject> FindOrCreateRoot(const char* name) {
        Ref<SceneObject> root = Find(name);
        return root ? root : Create(name);
    }
};

class IPoolObject : public Component {
  public:
    float LifeTime = 0;    // in seconds; 0 or less = until it is returned
    std::string Key;       // name of its template
    Ref<SceneObject> View; // the object that this component is on

    virtual void OnCreat(const std::string& key);
    virtual void OnGet(Ref<SceneObject> parent, float lifeTime); // shows it at the world's origin
    virtual void OnReturn();
    virtual void Dispose();

    REFLECT(IPoolObject, Component)

  private:
    std::shared_ptr<Timer::Timer> returnTimer_;
};

class AIView : public IPoolObject {
  public:
    REFLECT(AIView, IPoolObject)
};

class IPool {
  public:
    virtual ~IPool() = default;
    virtual void RetrunRes(Ref<IPoolObject> object) = 0;
    virtual void Dispose() = 0;
    int ItemMaxCount = 0; // free objects to keep per name; `Preload` creates as many
};

// The part of `ObjectPool` that doesn't depend on its class.
class PoolBase : public IPool {
  public:
    const std::string PoolName; // name of the class
    Routine Preload(std::vector<std::string> keys);
    void AddRes(const std::string& key, Ref<IPoolObject> object);
    void RetrunRes(Ref<IPoolObject> object) override;
    void Dispose() override;

  protected:
    using ComponentGetter = Ref<IPoolObject> (*)(SceneObject&);
    PoolBase(std::string name, int maxItemCount, ComponentGetter getPoolObject);
    Ref<IPoolObject> TakeObject(const std::string& key, Ref<SceneObject> parent, float lifeTime);

  private:
    std::string TemplatePath(const std::string& key) const;
    Ref<IPoolObject> CreateObject(Ref<SceneObject> templateObject, const std::string& key,
                                  Ref<SceneObject> parent);

    const ComponentGetter findPoolComponent_;
    std::map<std::string, std::deque<Ref<IPoolObject>>> poolDic; // free objects by name
};

template <class T>
class ObjectPool : public PoolBase {
  public:
    explicit ObjectPool(int maxItemCount)
        : PoolBase(ReadableName(typeid(T).name()), maxItemCount,
                   [](SceneObject& object) -> Ref<IPoolObject> { return object.Get<T>(); }) {}
    // Returns a free object or a new one, or null if there is no such template.
    Ref<T> GetRes(const std::string& key, Ref<SceneObject> parent, float lifeTime) {
        return dynamic_cast<T*>(TakeObject(key, parent, lifeTime).Get());
    }
    Ref<T> GetResAnsy(const std::string&) { return nullptr; }
};

class ObjectPoolMgr : public GameSystemManager {
  public:
    AsyncProcess Init(AsyncProcess process) override;
    void Dispose() override;

    template <class T>
    void CreatPool(int maxItemCount) {
        auto [poolEntry, isNew] = objectPools.try_emplace(typeid(T));
        if (isNew)
            poolEntry->second = std::make_unique<ObjectPool<T>>(maxItemCount);
        else
            GameDebug::Log("this pool has exist: " + ReadableName(typeid(T).name()));
    }
    template <class T>
    void DeletePool() { // destroys none of its objects
        objectPools.erase(typeid(T));
    }
    template <class T>
    ObjectPool<T>* GetPool() const {
        auto found = objectPools.find(typeid(T));
        if (found != objectPools.end()) return static_cast<ObjectPool<T>*>(found->second.get());
        GameDebug::LogError("can't find Pool:" + ReadableName(typeid(T).name()));
        return nullptr;
    }
    template <class T>
    Ref<T> GetRes(const std::string& key, Ref<SceneObject> parent, float lifeTime) {
        ObjectPool<T>* pool = GetPool<T>();
        return pool ? pool->GetRes(key, parent, lifeTime) : nullptr;
    }
    template <class T>
    Routine Preload(std::vector<std::string> keys) {
        if (ObjectPool<T>* pool = GetPool<T>()) co_await pool->Preload(std::move(keys));
    }
    template <class T>
    void ReturnRes(Ref<T> object) {
        if (ObjectPool<T>* pool = GetPool<T>()) pool->RetrunRes(object);
    }
    void Return(IPoolObject& object); // returns it to the pool of its class

  private:
    std::map<std::type_index, std::unique_ptr<IPool>> objectPools; // by class
};

} // namespace ObjectPool

} // namespace game::Systems
