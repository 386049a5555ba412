#include "game/spare/core/KeyedPools.h"

#include <algorithm>

#include "engine/assets/Template.h"
#include "game/core/FormatText.h"
#include "game/spare/core/GameUtil.h"
#include "game/spare/core/RepeatingTimer.h"

namespace game::Systems::ObjectPool {

REGISTER_COMPONENT(AIView)

// ---- Pooled objects ----

void IPoolObject::OnCreat(const std::string& key) {
    View = object;
    View->SetActive(false);
    Key = key;
}

void IPoolObject::OnGet(Ref<SceneObject> parent, float lifeTime) {
    LifeTime = lifeTime;
    View->SetActive(true);
    GameUtil::SetParentZero(View, parent);
    auto* timers = GM::Instance()->GetMgr<Timer::TimerMgr>();
    if (lifeTime <= 0 || !timers) return;
    returnTimer_ = timers->CreateTimer(lifeTime, 1, true);
    returnTimer_->SetOnComplete([self = Ref<IPoolObject>(this)] {
        auto* pools = GM::Instance()->GetMgr<ObjectPoolMgr>();
        if (!self || !pools) return;
        GameUtils::GameDebug::Log("自动回收对象到对象池：" + self->Key);
        pools->Return(*self);
    });
    returnTimer_->Start();
}

void IPoolObject::OnReturn() {
    if (returnTimer_)
        std::exchange(returnTimer_, nullptr)->Dispose(); // so that the object isn't returned twice
    View->SetActive(false);
}

void IPoolObject::Dispose() {
    Destroy(View);
}

// ---- A pool ----

PoolBase::PoolBase(std::string name, int maxItemCount, ComponentGetter getPoolObject)
    : PoolName(std::move(name)), findPoolComponent_(getPoolObject) {
    ItemMaxCount = maxItemCount;
}

std::string PoolBase::TemplatePath(const std::string& key) const {
    return FormatText("{0}/{1}/{2}", "PoolObjects", PoolName.substr(PoolName.rfind(':') + 1), key);
}

Ref<IPoolObject> PoolBase::CreateObject(Ref<SceneObject> templateObject, const std::string& key,
                                        Ref<SceneObject> parent) {
    Ref<SceneObject> copy = Instantiate(templateObject, parent);
    Ref<IPoolObject> poolObject = findPoolComponent_(*copy);
    if (poolObject)
        poolObject->OnCreat(key);
    else
        GameUtils::GameDebug::LogErrorFormat("pool object : {0} no this compent: {1},please add it",
                                             copy->name, PoolName);
    return poolObject;
}

Routine PoolBase::Preload(std::vector<std::string> keys) {
    for (const std::string& key : keys) {
        co_await NextFrame();
        auto templateAsset = Assets::LoadBuiltIn<Template>(TemplatePath(key));
        if (!templateAsset || !templateAsset->Original()) {
            GameUtils::GameDebug::LogFormat("res.asset is null:{0}", key);
            continue;
        }
        for (int i = 0; i < ItemMaxCount; ++i)
            if (Ref<IPoolObject> newObject =
                    CreateObject(templateAsset->Original(), key, TransformParent::PoolObjectRoot()))
                AddRes(key, newObject);
    }
}

void PoolBase::AddRes(const std::string& key, Ref<IPoolObject> object) {
    poolDic[key].push_back(object);
}

Ref<IPoolObject> PoolBase::TakeObject(const std::string& key, Ref<SceneObject> parent, float lifeTime) {
    auto& freeObjects = poolDic[key];
    std::erase(freeObjects, nullptr); // destroyed in the meantime
    if (freeObjects.empty()) {
        auto templateAsset = Assets::LoadBuiltIn<Template>(TemplatePath(key));
        Ref<IPoolObject> newObject = templateAsset && templateAsset->Original()
                                         ? CreateObject(templateAsset->Original(), key, parent)
                                         : nullptr;
        if (!newObject) {
            GameUtils::GameDebug::Log("获取资源失败：" + key);
            return nullptr;
        }
        freeObjects.push_back(newObject);
    }
    Ref<IPoolObject> object = freeObjects.front();
    freeObjects.pop_front();
    object->OnGet(parent, lifeTime);
    return object;
}

void PoolBase::RetrunRes(Ref<IPoolObject> object) {
    const auto found = object ? poolDic.find(object->Key) : poolDic.end();
    if (found == poolDic.end()) return;
    auto& freeObjects = found->second;
    if (std::ranges::find(freeObjects, object) != freeObjects.end()) return; // already returned
    object->OnReturn();
    const bool isKept = static_cast<int>(freeObjects.size()) < ItemMaxCount;
    if (isKept) freeObjects.push_back(object);
    GameUtil::SetParentZero(object->View,
                            isKept ? TransformParent::PoolObjectRoot() : TransformParent::WaitDestroyRoot());
    if (!isKept) object->Dispose();
}

void PoolBase::Dispose() {
    for (auto& [key, freeObjects] : std::exchange(poolDic, {}))
        for (Ref<IPoolObject> object : freeObjects)
            if (object) object->Dispose();
}

// ---- All pools ----

AsyncProcess ObjectPoolMgr::Init(AsyncProcess process) {
    process.Reset();
    objectPools.clear();
    CreatPool<AIView>(10);
    process.SetComplete();
    return process;
}

void ObjectPoolMgr::Return(IPoolObject& object) {
    if (auto found = objectPools.find(typeid(object)); found != objectPools.end())
        found->second->RetrunRes(&object);
}

void ObjectPoolMgr::Dispose() {
    for (auto& [type, pool] : std::exchange(objectPools, {})) pool->Dispose();
}

} // namespace game::Systems::ObjectPool
