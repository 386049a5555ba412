#include "engine/scene/World.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"

namespace engine {

namespace {

World* currentWorld = nullptr;

// Appends the object and everything below it, parents first.
void GatherTree(SceneObject* object, std::vector<SceneObject*>& objects) {
    objects.push_back(object);
    for (SceneObject* child : object->Children()) GatherTree(child, objects);
}

using Copies = std::unordered_map<const Object*, Object*>;

// Where the value refers to an object that was copied, makes it refer to the copy instead. Other references
// stay as they are.
void RedirectReferences(const Type& type, void* value, const Copies& copiesByOriginal) {
    switch (type.kind) {
    case Type::Kind::Reference:
        if (Object* target = type.reference->target(value))
            if (auto copy = copiesByOriginal.find(target); copy != copiesByOriginal.end())
                type.reference->assign(value, copy->second);
        break;
    case Type::Kind::List:
        for (size_t i = 0; i < type.list->size(value); ++i)
            RedirectReferences(*type.element(), type.list->at(value, i), copiesByOriginal);
        break;
    case Type::Kind::Record:
        for (const Field& field : type.record().fields)
            RedirectReferences(*field.type, field.In(value), copiesByOriginal);
        break;
    default: break;
    }
}

void CopyFields(Component& from, Component& to, const Copies& copiesByOriginal) {
    void* sourceAddress = from.ClassInfo().self(&from);
    void* targetAddress = to.ClassInfo().self(&to);
    for (const Field& field : from.ClassInfo().record().fields) {
        const Type& type = *field.type;
        if (type.kind == Type::Kind::Event) {
            for (const EventBinding& binding : type.bindings(field.In(sourceAddress))) {
                auto ownerCopy = copiesByOriginal.find(binding.owner.Get());
                auto* handlerOwner = ownerCopy != copiesByOriginal.end()
                                         ? static_cast<Component*>(ownerCopy->second)
                                         : binding.owner.Get();
                if (handlerOwner)
                    type.bind(field.In(targetAddress), handlerOwner, *binding.method, binding.constant);
            }
            continue;
        }
        if (!type.copy) continue;
        type.copy(field.In(targetAddress), field.In(sourceAddress));
        RedirectReferences(type, field.In(targetAddress), copiesByOriginal);
    }
}

} // namespace

World::World() {
    if (currentWorld) throw std::logic_error("there is a world already");
    currentWorld = this;
    activeScene_ = &AddScene("Start");
    keptScene_ = &AddScene("Kept");
}

World::~World() {
    for (const auto& scene : scenes_)
        while (!scene->roots_.empty()) DestroyNow(scene->roots_.back());
    for (const Ref<SceneObject>& original : originals_) DestroyNow(original);
    RunDestroyQueue();
    currentWorld = nullptr;
}

World& World::Current() {
    if (!currentWorld) throw std::logic_error("there is no world");
    return *currentWorld;
}

bool World::Exists() {
    return currentWorld != nullptr;
}

// ---- Scenes ----

Scene& World::AddScene(std::string_view name) {
    scenes_.push_back(std::make_unique<Scene>());
    scenes_.back()->name = name;
    return *scenes_.back();
}

void World::RemoveScene(Scene& scene) {
    while (!scene.roots_.empty()) DestroyNow(scene.roots_.back());
    if (activeScene_ == &scene) activeScene_ = scenes_.front().get();
    std::erase_if(scenes_,
                  [&](const auto& each) { return each.get() == &scene && each.get() != keptScene_; });
}

// ---- Creation ----

SceneObject* World::MakeObject(std::string_view name, SceneObject* parent, Scene* scene) {
    auto* object = new SceneObject(name, nullptr);
    MoveInHierarchy(*object, parent, scene);
    return object;
}

void World::MoveInHierarchy(SceneObject& object, SceneObject* parent, Scene* scene) {
    if (object.parent_) {
        std::erase(object.parent_->children_, &object);
        object.parent_->MarkTreeChanged();
    } else if (object.scene_) {
        std::erase(object.scene_->roots_, &object);
    }
    object.parent_ = parent;
    if (parent)
        parent->children_.push_back(&object);
    else if (scene)
        scene->roots_.push_back(&object);
    if (object.scene_ != scene) {
        std::vector<SceneObject*> objects;
        GatherTree(&object, objects);
        for (SceneObject* node : objects) node->scene_ = scene;
    }
    object.MarkTreeChanged();
}

Ref<SceneObject> World::Create(std::string_view name, Ref<SceneObject> parent) {
    SceneObject* object = MakeObject(name, parent.Get(), parent ? parent->scene_ : activeScene_);
    UpdateActivity(*object);
    return object;
}

Ref<SceneObject> World::CreateOriginal(std::string_view name, Ref<SceneObject> parent) {
    SceneObject* object = MakeObject(name, parent.Get(), nullptr);
    if (!parent) originals_.push_back(object);
    return object;
}

SceneObject* World::CopyObject(SceneObject& original) {
    Copies copiesByOriginal;
    std::vector<std::pair<Component*, Component*>> originalsAndCopies;

    auto copyNode = [&](auto&& self, SceneObject& sourceNode, SceneObject* parentCopy) -> SceneObject* {
        auto* nodeCopy = new SceneObject(sourceNode.name, nullptr);
        nodeCopy->tag = sourceNode.tag;
        nodeCopy->layer = sourceNode.layer;
        nodeCopy->active_ = sourceNode.active_;
        nodeCopy->transform->position_ = sourceNode.transform->LocalPosition();
        nodeCopy->transform->rotation_ = sourceNode.transform->rotation_;
        nodeCopy->transform->scale_ = sourceNode.transform->scale_;
        copiesByOriginal[&sourceNode] = nodeCopy;
        copiesByOriginal[sourceNode.transform] = nodeCopy->transform;
        for (size_t i = 1; i < sourceNode.components_.size(); ++i) {
            Component& sourceComponent = *sourceNode.components_[i];
            Component* componentCopy = nodeCopy->Add(sourceComponent.ClassInfo());
            componentCopy->enabled_ = sourceComponent.enabled_;
            copiesByOriginal[&sourceComponent] = componentCopy;
            originalsAndCopies.emplace_back(&sourceComponent, componentCopy);
        }
        nodeCopy->parent_ = parentCopy;
        if (parentCopy) parentCopy->children_.push_back(nodeCopy);
        for (SceneObject* child : sourceNode.children_) self(self, *child, nodeCopy);
        return nodeCopy;
    };
    SceneObject* rootCopy = copyNode(copyNode, original, nullptr);
    for (auto [from, to] : originalsAndCopies) CopyFields(*from, *to, copiesByOriginal);
    return rootCopy;
}

Ref<SceneObject> World::Instantiate(Ref<SceneObject> original, Ref<SceneObject> parent) {
    SceneObject* object = CopyObject(*original);
    MoveInHierarchy(*object, parent.Get(), parent ? parent->scene_ : activeScene_);
    UpdateActivity(*object);
    return object;
}

void World::InstantiateChildren(Ref<SceneObject> original, Scene& scene) {
    SceneObject* rootCopy = CopyObject(*original);
    std::vector<SceneObject*> roots = rootCopy->children_;
    for (SceneObject* root : roots) MoveInHierarchy(*root, nullptr, &scene);
    DestroyNow(rootCopy);
    UpdateActivity(roots);
}

void World::KeepAcrossScenes(Ref<SceneObject> object) {
    if (!object) return;
    object->SetParent(nullptr);
    if (object->scene_ != keptScene_) MoveInHierarchy(*object, nullptr, keptScene_);
}

// ---- Activity ----

void World::UpdateActivity(SceneObject& object) {
    SceneObject* objectPointer = &object;
    UpdateActivity({&objectPointer, 1});
}

void World::UpdateActivity(std::span<SceneObject* const> objects) {
    std::vector<Ref<SceneObject>> changedNodes;
    auto updateNode = [&](auto&& self, SceneObject& node, bool isParentActive) -> void {
        bool isActive = node.active_ && isParentActive && node.scene_;
        if (isActive == node.activeInScene_) return;
        node.activeInScene_ = isActive;
        if (!isActive) ++node.timesHidden_;
        changedNodes.push_back(&node);
        for (SceneObject* child : node.children_) self(self, *child, isActive);
    };
    for (SceneObject* object : objects)
        updateNode(updateNode, *object, !object->parent_ || object->parent_->activeInScene_);

    for (const Ref<SceneObject>& node : changedNodes) {
        // A callback may add components, hide the node again or destroy it.
        for (size_t i = 0; node && i < node->components_.size(); ++i) {
            Component& component = *node->components_[i];
            if (node->activeInScene_)
                ActivateComponent(component);
            else
                DeactivateComponent(component);
        }
    }
}

void World::ActivateComponent(Component& component) {
    if (component.wasDestroyed_) return;
    Ref<Component> componentRef(&component);
    if (!component.wasCreated_) {
        component.wasCreated_ = true;
        unsigned overriddenCallbacks = component.class_->calls;
        if (overriddenCallbacks & ComponentType::PhysicsStep) physicsStepComponents_.push_back(componentRef);
        if (overriddenCallbacks & ComponentType::Update) updateComponents_.push_back(componentRef);
        if (overriddenCallbacks & ComponentType::LateUpdate) lateUpdateComponents_.push_back(componentRef);
        Guarded("OnCreated", &component, [&] { component.OnCreated(); });
    }
    if (!componentRef || component.isRunning_ || !component.ActiveAndEnabled()) return;
    component.isRunning_ = true;
    Guarded("OnEnabled", &component, [&] { component.OnEnabled(); });
    constexpr unsigned kCallsAfterStart = ComponentType::Started | ComponentType::Update |
                                          ComponentType::LateUpdate | ComponentType::PhysicsStep;
    if (componentRef && !component.wasStarted_ && component.class_->calls & kCallsAfterStart)
        startingComponents_.push_back(componentRef);
}

void World::DeactivateComponent(Component& component) {
    if (!component.isRunning_) return;
    component.isRunning_ = false;
    Guarded("OnDisabled", &component, [&] { component.OnDisabled(); });
}

// ---- Destruction ----

void World::Destroy(Ref<Object> objectOrComponent) {
    if (objectOrComponent) destroyQueue_.push_back(objectOrComponent);
}

// Calls the `OnDisabled` and `OnDestroyed` that are due. Returns false if there were none.
bool World::CallFinalCallbacks(const std::vector<Ref<Component>>& components) {
    bool hasCalledAny = false;
    for (const Ref<Component>& component : components)
        if (component && component->isRunning_) {
            hasCalledAny = true;
            DeactivateComponent(*component);
        }
    for (const Ref<Component>& component : components)
        if (component && component->wasCreated_ && !component->wasDestroyed_) {
            hasCalledAny = component->wasDestroyed_ = true;
            Guarded("OnDestroyed", component.Get(), [&] { component->OnDestroyed(); });
        }
    return hasCalledAny;
}

void World::DestroyNow(Ref<Object> objectOrComponent) {
    if (auto object = objectOrComponent.As<SceneObject>()) {
        std::vector<SceneObject*> objects;
        std::vector<Ref<Component>> components;
        do { // repeated, because callbacks may have added objects below
            if (!object) return;
            objects.clear();
            components.clear();
            GatherTree(object.Get(), objects);
            for (SceneObject* node : objects)
                for (const auto& component : node->components_) components.push_back(component.get());
        } while (CallFinalCallbacks(components));
        MoveInHierarchy(*object, nullptr, nullptr);
        for (SceneObject* node : objects) {
            node->activeInScene_ = false;
            ++node->timesHidden_;
            for (const auto& component : node->components_) component->EndLife();
            node->EndLife();
            destroyedObjects_.push_back(node);
        }
    } else if (auto component = objectOrComponent.As<Component>()) {
        if (component == component->transform) {
            Log::Error(component->Label() + ": a transform lives as long as its object");
            return;
        }
        CallFinalCallbacks({component});
        if (!component) return;
        auto& components = component->object->components_;
        auto foundComponent =
            std::ranges::find_if(components, [&](const auto& each) { return each.get() == component.Get(); });
        if (auto* driver = dynamic_cast<PlacementDriver*>(component.Get());
            driver == component->transform->Driver())
            component->transform->SetDriver(nullptr);
        component->object->MarkTreeChanged();
        component->EndLife();
        destroyedComponents_.push_back(std::move(*foundComponent));
        components.erase(foundComponent);
    }
}

void World::RunDestroyQueue() {
    while (!destroyQueue_.empty()) {
        std::vector<Ref<Object>> objectsToDestroy = std::move(destroyQueue_);
        destroyQueue_.clear();
        for (const Ref<Object>& objectOrComponent : objectsToDestroy) DestroyNow(objectOrComponent);
    }
    for (SceneObject* object : destroyedObjects_) delete object;
    if (!destroyedObjects_.empty())
        std::erase_if(originals_, [](const Ref<SceneObject>& original) { return !original; });
    destroyedObjects_.clear();
    destroyedComponents_.clear();
}

// ---- Looking up ----

static SceneObject* FindActiveObject(const std::vector<SceneObject*>& nodes, std::string_view path) {
    size_t slash = path.find('/');
    for (SceneObject* node : nodes) {
        if (!node->ActiveSelf() || node->name != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return node;
        if (SceneObject* found = FindActiveObject(node->Children(), path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Ref<SceneObject> World::Find(std::string_view path) const {
    for (const auto& scene : scenes_)
        if (SceneObject* found = FindActiveObject(scene->roots_, path)) return found;
    if (path.find('/') != std::string_view::npos) return nullptr;
    // A name without a path may also belong to a deeper object.
    for (const auto& scene : scenes_)
        for (SceneObject* root : scene->roots_) {
            Ref<SceneObject> found;
            root->VisitTree(false, [&](const SceneObject& node) {
                if (node.name == path && node.activeInScene_) found = const_cast<SceneObject*>(&node);
                return !found;
            });
            if (found) return found;
        }
    return nullptr;
}

bool World::CallByName(Ref<SceneObject> object, std::string_view methodName, const std::string& text) {
    if (!object) return false;
    bool hasCalledAny = false;
    for (size_t i = 0; object && i < object->components_.size(); ++i) {
        Component& component = *object->components_[i];
        const Method* method = component.class_->record().FindMethod(methodName);
        if (!method) continue;
        if (method->arguments.size() > 1 ||
            (method->arguments.size() == 1 && method->arguments[0] != &TypeOf<std::string>())) {
            Log::Error(component.Label() + ": " + method->name + " can't be called with a text");
            continue;
        }
        const void* arguments[] = {&text};
        Guarded(method->name.c_str(), &component,
                [&] { method->Call(component.class_->self(&component), arguments); });
        hasCalledAny = true;
    }
    return hasCalledAny;
}

// ---- The frame ----

void World::RunStarted() {
    // `OnStarted` may create components that start right away, too. The limit only stops an endless chain.
    for (size_t i = 0; i < startingComponents_.size() && i < 100000; ++i) {
        Ref<Component> component = startingComponents_[i];
        if (!component || component->wasStarted_ || !component->isRunning_) continue;
        component->wasStarted_ = true;
        if (component->class_->calls & ComponentType::Started)
            Guarded("OnStarted", component.Get(), [&] { component->OnStarted(); });
    }
    startingComponents_.clear();
}

void World::CallOnEach(std::vector<Ref<Component>>& components, const char* callbackName,
                       void (Component::*callback)()) {
    bool hasNulls = false;
    for (size_t i = 0, count = components.size(); i < count; ++i) {
        Component* component = components[i].Get();
        if (!component)
            hasNulls = true;
        else if (component->wasStarted_ && component->isRunning_)
            Guarded(callbackName, component, [&] { (component->*callback)(); });
    }
    if (hasNulls) std::erase_if(components, [](const Ref<Component>& component) { return !component; });
}

void World::RunPhysicsStep() {
    CallOnEach(physicsStepComponents_, "OnPhysicsStep", &Component::OnPhysicsStep);
}
void World::RunUpdate() {
    CallOnEach(updateComponents_, "OnUpdate", &Component::OnUpdate);
}
void World::RunLateUpdate() {
    CallOnEach(lateUpdateComponents_, "OnLateUpdate", &Component::OnLateUpdate);
}

void World::TellFocus(bool hasFocus) {
    for (const Ref<Component>& component : FindAll<Component>())
        if (component && component->class_->calls & ComponentType::Focus)
            Guarded("OnApplicationFocus", component.Get(), [&] { component->OnApplicationFocus(hasFocus); });
}

void World::TellQuit() {
    for (const Ref<Component>& component : FindAll<Component>())
        if (component && component->class_->calls & ComponentType::Quit)
            Guarded("OnApplicationQuit", component.Get(), [&] { component->OnApplicationQuit(); });
}

} // namespace engine
