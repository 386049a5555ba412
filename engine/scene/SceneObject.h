// A node of the scene, with a name, a transform, components and child objects.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {

class Scene;

class SceneObject final : public Object {
  public:
    std::string name;
    std::string tag;
    int layer = 0; // see Layers.h for the names
    bool IsOnOneOf(uint32_t layers) const { return layers >> layer & 1; }
    Transform* const transform;

    // ---- Components ----
    template <class T>
    Ref<T> Add() {
        return static_cast<T*>(Add(ComponentType::Of<T>()));
    }
    Component* Add(const ComponentType& type);

    // Returns the first component of type T, or null. T may also be an interface or `Transform`.
    template <class T>
    Ref<T> Get() const {
        for (const auto& component : components_)
            if (T* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    template <class T>
    Ref<T> GetOrAdd() {
        Ref<T> found = Get<T>();
        return found ? found : Add<T>();
    }
    template <class T>
    std::vector<Ref<T>> All() const {
        std::vector<Ref<T>> found;
        CollectComponents(found);
        return found;
    }
    // Returns the components of type T on this object and on everything below it, depth first.
    template <class T>
    std::vector<Ref<T>> AllBelow(bool inactiveToo = false) const {
        std::vector<Ref<T>> found;
        VisitTree(inactiveToo, [&](const SceneObject& node) {
            node.CollectComponents(found);
            return true;
        });
        return found;
    }
    template <class T>
    Ref<T> FirstBelow(bool inactiveToo = false) const {
        Ref<T> found;
        VisitTree(inactiveToo, [&](const SceneObject& node) {
            found = node.Get<T>();
            return !found;
        });
        return found;
    }
    // Returns the component of type T on this object or on its nearest ancestor that has one, or null.
    template <class T>
    Ref<T> NearestAbove() const {
        for (const SceneObject* node = this; node; node = node->parent_)
            if (Ref<T> found = node->Get<T>()) return found;
        return nullptr;
    }

    // ---- Hierarchy ----
    SceneObject* Parent() const { return parent_; }
    void SetParent(Ref<SceneObject> parent, bool keepWorldPlacement = true);
    int ChildCount() const { return static_cast<int>(children_.size()); }
    Ref<SceneObject> Child(int index) const;             // null if there is no such child
    Ref<SceneObject> Child(std::string_view path) const; // "A/B"; also finds inactive ones
    const std::vector<SceneObject*>& Children() const { return children_; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsLastSibling();
    bool IsBelow(const SceneObject& other) const; // also true for `other` itself
    std::string Path() const;                     // "Root/Child/This"

    // ---- Activity ----
    void SetActive(bool active);
    bool ActiveSelf() const { return active_; }
    bool ActiveInScene() const { return activeInScene_; } // this object and all its ancestors are active

    // Counts how often the object was deactivated or destroyed. Routines that run on it compare the number to
    // notice that they must end.
    uint32_t TimesHidden() const { return timesHidden_; }

    Scene* InScene() const { return scene_; } // null for the originals of templates and models
    std::string Label() const override { return Path(); }
    const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }

    // Rises when children, components or activity change on this object or below it, so that caches of the
    // tree can notice.
    uint32_t TreeVersion() const { return treeVersion_; }
    void MarkTreeChanged();

  private:
    friend class World;
    friend class Transform;
    SceneObject(std::string_view name, Scene* scene);
    ~SceneObject() override;

    template <class T>
    void CollectComponents(std::vector<Ref<T>>& found) const {
        for (const auto& component : components_)
            if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    }
    // Visits this object and everything below it, depth first, until `visit` returns false.
    template <class F>
    bool VisitTree(bool inactiveToo, F&& visit) const {
        if (!visit(*this)) return false;
        for (const SceneObject* child : children_)
            if ((inactiveToo || child->active_) && !child->VisitTree(inactiveToo, visit)) return false;
        return true;
    }

    SceneObject* parent_ = nullptr;
    Scene* scene_;
    std::vector<SceneObject*> children_;
    std::vector<std::unique_ptr<Component>> components_; // the transform first
    bool active_ = true, activeInScene_ = false;
    uint32_t treeVersion_ = 0, timesHidden_ = 0;
};

template <class T>
Ref<T> Component::Get() const {
    return object->Get<T>();
}

} // namespace engine
