// Holds all loaded scenes. Creates, updates and destroys the objects in them.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

class Scene {
  public:
    std::string name;
    const std::vector<SceneObject*>& Roots() const { return roots_; }

  private:
    friend class SceneObject;
    friend class World;
    std::vector<SceneObject*> roots_;
};

class World {
  public:
    World();
    ~World();
    World(const World&) = delete;
    static World& Current(); // throws if there is none
    static bool Exists();

    // ---- Scenes ----
    Scene& AddScene(std::string_view name);
    void RemoveScene(Scene& scene);                      // destroys its objects immediately
    Scene& ActiveScene() const { return *activeScene_; } // gets the new root objects
    void SetActiveScene(Scene& scene) { activeScene_ = &scene; }
    Scene& KeptScene() const { return *keptScene_; } // holds the objects that survive a change of scenes
    const std::vector<std::unique_ptr<Scene>>& Scenes() const { return scenes_; }

    // ---- Objects ----
    Ref<SceneObject> Create(std::string_view name, Ref<SceneObject> parent = nullptr);
    // Creates an object that is in no scene and gets no callbacks. Templates and models keep such originals,
    // and `Instantiate` copies them.
    Ref<SceneObject> CreateOriginal(std::string_view name, Ref<SceneObject> parent = nullptr);
    Ref<SceneObject> Instantiate(Ref<SceneObject> original, Ref<SceneObject> parent = nullptr);
    // Copies the children of `original` as root objects of the scene. `OnCreated` and the later callbacks run
    // once all copies exist.
    void InstantiateChildren(Ref<SceneObject> original, Scene& scene);
    void Destroy(Ref<Object> objectOrComponent); // at the end of the frame
    void DestroyNow(Ref<Object> objectOrComponent);
    void KeepAcrossScenes(Ref<SceneObject> object);

    Ref<SceneObject> Find(std::string_view path) const; // "Root/Child" or a name; finds active objects only
    template <class T>
    Ref<T> FindFirst(bool inactiveToo = false) const {
        for (const auto& scene : scenes_)
            for (SceneObject* root : scene->roots_)
                if (inactiveToo || root->ActiveSelf())
                    if (Ref<T> found = root->FirstBelow<T>(inactiveToo)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<Ref<T>> FindAll(bool inactiveToo = false) const {
        std::vector<Ref<T>> foundComponents;
        for (const auto& scene : scenes_)
            for (SceneObject* root : scene->roots_)
                if (inactiveToo || root->ActiveSelf())
                    for (Ref<T> found : root->AllBelow<T>(inactiveToo)) foundComponents.push_back(found);
        return foundComponents;
    }
    // Calls the method of that name on each component that has one. The method may take one string or
    // nothing. Returns whether there was any.
    bool CallByName(Ref<SceneObject> object, std::string_view methodName, const std::string& text = {});

    // ---- Called by the frame ----
    void RunStarted();
    void RunPhysicsStep();
    void RunUpdate();
    void RunLateUpdate();
    void RunDestroyQueue();
    void TellFocus(bool hasFocus);
    void TellQuit();

  private:
    friend class Component;
    friend class SceneObject;

    SceneObject* MakeObject(std::string_view name, SceneObject* parent, Scene* scene);
    SceneObject* CopyObject(SceneObject& original); // the copy is outside all scenes
    // Changes the hierarchy without any callbacks.
    void MoveInHierarchy(SceneObject& object, SceneObject* parent, Scene* scene);
    // Updates whether the object and those below it are active in the scene, and runs the callbacks that are
    // due. Call it after the object was created, activated, deactivated or given another parent.
    void UpdateActivity(SceneObject& object);
    void UpdateActivity(std::span<SceneObject* const> objects);
    void ActivateComponent(Component& component);
    void DeactivateComponent(Component& component);
    bool CallFinalCallbacks(const std::vector<Ref<Component>>& components);
    void CallOnEach(std::vector<Ref<Component>>& components, const char* callbackName,
                    void (Component::*callback)());

    std::vector<std::unique_ptr<Scene>> scenes_;
    Scene* activeScene_ = nullptr;
    Scene* keptScene_ = nullptr;
    std::vector<Ref<Component>> startingComponents_, physicsStepComponents_, updateComponents_,
        lateUpdateComponents_;
    std::vector<Ref<SceneObject>> originals_;
    std::vector<Ref<Object>> destroyQueue_;
    // Deleted at the end of the frame, when none of their callbacks can be running.
    std::vector<SceneObject*> destroyedObjects_;
    std::vector<std::unique_ptr<Component>> destroyedComponents_;
};

// ---- Shortcuts to the current world ----
inline Ref<SceneObject> Create(std::string_view name, Ref<SceneObject> parent = nullptr) {
    return World::Current().Create(name, parent);
}
inline Ref<SceneObject> Instantiate(Ref<SceneObject> original, Ref<SceneObject> parent = nullptr) {
    return World::Current().Instantiate(original, parent);
}
inline void Destroy(Ref<Object> objectOrComponent) {
    World::Current().Destroy(objectOrComponent);
}
inline void DestroyNow(Ref<Object> objectOrComponent) {
    World::Current().DestroyNow(objectOrComponent);
}
inline void KeepAcrossScenes(Ref<SceneObject> object) {
    World::Current().KeepAcrossScenes(object);
}
inline Ref<SceneObject> Find(std::string_view path) {
    return World::Current().Find(path);
}
template <class T>
Ref<T> FindFirst(bool inactiveToo = false) {
    return World::Current().FindFirst<T>(inactiveToo);
}

} // namespace engine
