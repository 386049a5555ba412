#include "engine/scene/World.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"

namespace engine {

namespace {

World* current = nullptr;

// Appends the object and everything below it, parents first.
void Gather(SceneObject* object, std::vector<SceneObject*>& all) {
    all.push_back(object);
    for (SceneObject* child : object->Children()) Gather(child, all);
}

using Copies = std::unordered_map<const Object*, Object*>;

// Where the value refers to an object that was copied, makes it refer to the copy instead. Other references
// stay as they are.
void RedirectReferences(const Type& type, void* value, const Copies& copies) {
    switch (type.kind) {
    case Type::Kind::Reference:
        if (Object* target = type.reference->target(value))
            if (auto copy = copies.find(target); copy != copies.end())
                type.reference->assign(value, copy->second);
        break;
    case Type::Kind::List:
        for (size_t i = 0; i < type.list->size(value); ++i)
            RedirectReferences(*type.element(), type.list->at(value, i), copies);
        break;
    case Type::Kind::Record:
        for (const Field& field : type.record().fields)
            RedirectReferences(*field.type, field.In(value), copies);
        break;
    default: break;
    }
}

void CopyFields(Component& from, Component& to, const Copies& copies) {
    void* source = from.ClassInfo().self(&from);
    void* target = to.ClassInfo().self(&to);
    for (const Field& field : from.ClassInfo().record().fields) {
        const Type& type = *field.type;
        if (type.kind == Type::Kind::Event) {
            for (const EventBinding& binding : type.bindings(field.In(source))) {
                auto copy = copies.find(binding.owner.Get());
                auto* owner =
                    copy != copies.end() ? static_cast<Component*>(copy->second) : binding.owner.Get();
                if (owner) type.bind(field.In(target), owner, *binding.method, binding.constant);
            }
            continue;
        }
        if (!type.copy) continue;
        type.copy(field.In(target), field.In(source));
        RedirectReferences(type, field.In(target), copies);
    }
}

} // namespace

World::World() {
    if (current) throw std::logic_error("there is a world already");
    current = this;
    active_ = &AddScene("Start");
    kept_ = &AddScene("Kept");
}

World::~World() {
    for (const auto& scene : scenes_)
        while (!scene->roots_.empty()) DestroyNow(scene->roots_.back());
    for (const Ref<SceneObject>& original : originals_) DestroyNow(original);
    RunDestroyQueue();
    current = nullptr;
}

World& World::Current() {
    if (!current) throw std::logic_error("there is no world");
    return *current;
}

bool World::Exists() {
    return current != nullptr;
}

// ---- Scenes ----

Scene& World::AddScene(std::string_view name) {
    scenes_.push_back(std::make_unique<Scene>());
    scenes_.back()->name = name;
    return *scenes_.back();
}

void World::RemoveScene(Scene& scene) {
    while (!scene.roots_.empty()) DestroyNow(scene.roots_.back());
    if (active_ == &scene) active_ = scenes_.front().get();
    std::erase_if(scenes_, [&](const auto& each) { return each.get() == &scene && each.get() != kept_; });
}

// ---- Creation ----

SceneObject* World::Make(std::string_view name, SceneObject* parent, Scene* scene) {
    auto* object = new SceneObject(name, nullptr);
    Place(*object, parent, scene);
    return object;
}

void World::Place(SceneObject& object, SceneObject* parent, Scene* scene) {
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
        std::vector<SceneObject*> all;
        Gather(&object, all);
        for (SceneObject* each : all) each->scene_ = scene;
    }
    object.MarkTreeChanged();
}

Ref<SceneObject> World::Create(std::string_view name, Ref<SceneObject> parent) {
    SceneObject* object = Make(name, parent.Get(), parent ? parent->scene_ : active_);
    UpdateActivity(*object);
    return object;
}

Ref<SceneObject> World::CreateOriginal(std::string_view name, Ref<SceneObject> parent) {
    SceneObject* object = Make(name, parent.Get(), nullptr);
    if (!parent) originals_.push_back(object);
    return object;
}

SceneObject* World::Copy(SceneObject& original) {
    Copies copies;
    std::vector<std::pair<Component*, Component*>> components;

    auto copy = [&](auto&& self, SceneObject& from, SceneObject* below) -> SceneObject* {
        auto* to = new SceneObject(from.name, nullptr);
        to->tag = from.tag;
        to->layer = from.layer;
        to->active_ = from.active_;
        to->transform->position_ = from.transform->LocalPosition();
        to->transform->rotation_ = from.transform->rotation_;
        to->transform->scale_ = from.transform->scale_;
        copies[&from] = to;
        copies[from.transform] = to->transform;
        for (size_t i = 1; i < from.components_.size(); ++i) {
            Component& source = *from.components_[i];
            Component* made = to->Add(source.ClassInfo());
            made->enabled_ = source.enabled_;
            copies[&source] = made;
            components.emplace_back(&source, made);
        }
        to->parent_ = below;
        if (below) below->children_.push_back(to);
        for (SceneObject* child : from.children_) self(self, *child, to);
        return to;
    };
    SceneObject* made = copy(copy, original, nullptr);
    for (auto [from, to] : components) CopyFields(*from, *to, copies);
    return made;
}

Ref<SceneObject> World::Instantiate(Ref<SceneObject> original, Ref<SceneObject> parent) {
    SceneObject* made = Copy(*original);
    Place(*made, parent.Get(), parent ? parent->scene_ : active_);
    UpdateActivity(*made);
    return made;
}

void World::InstantiateChildren(Ref<SceneObject> original, Scene& scene) {
    SceneObject* holder = Copy(*original);
    std::vector<SceneObject*> roots = holder->children_;
    for (SceneObject* root : roots) Place(*root, nullptr, &scene);
    DestroyNow(holder);
    UpdateActivity(roots);
}

void World::KeepAcrossScenes(Ref<SceneObject> object) {
    if (!object) return;
    object->SetParent(nullptr);
    if (object->scene_ != kept_) Place(*object, nullptr, kept_);
}

// ---- Activity ----

void World::UpdateActivity(SceneObject& object) {
    SceneObject* one = &object;
    UpdateActivity({&one, 1});
}

void World::UpdateActivity(std::span<SceneObject* const> objects) {
    std::vector<Ref<SceneObject>> changed;
    auto spread = [&](auto&& self, SceneObject& node, bool above) -> void {
        bool now = node.active_ && above && node.scene_;
        if (now == node.activeInScene_) return;
        node.activeInScene_ = now;
        if (!now) ++node.timesHidden_;
        changed.push_back(&node);
        for (SceneObject* child : node.children_) self(self, *child, now);
    };
    for (SceneObject* object : objects)
        spread(spread, *object, !object->parent_ || object->parent_->activeInScene_);

    for (const Ref<SceneObject>& node : changed) {
        // A callback may add components, hide the node again or destroy it.
        for (size_t i = 0; node && i < node->components_.size(); ++i) {
            Component& component = *node->components_[i];
            if (node->activeInScene_)
                Wake(component);
            else
                Sleep(component);
        }
    }
}

void World::Wake(Component& component) {
    if (component.ended_) return;
    Ref<Component> life(&component);
    if (!component.created_) {
        component.created_ = true;
        unsigned calls = component.class_->calls;
        if (calls & ComponentType::PhysicsStep) physicsSteps_.push_back(life);
        if (calls & ComponentType::Update) updates_.push_back(life);
        if (calls & ComponentType::LateUpdate) lateUpdates_.push_back(life);
        Guarded("OnCreated", &component, [&] { component.OnCreated(); });
    }
    if (!life || component.running_ || !component.ActiveAndEnabled()) return;
    component.running_ = true;
    Guarded("OnEnabled", &component, [&] { component.OnEnabled(); });
    constexpr unsigned kWaiting = ComponentType::Started | ComponentType::Update | ComponentType::LateUpdate |
                                  ComponentType::PhysicsStep;
    if (life && !component.started_ && component.class_->calls & kWaiting) starting_.push_back(life);
}

void World::Sleep(Component& component) {
    if (!component.running_) return;
    component.running_ = false;
    Guarded("OnDisabled", &component, [&] { component.OnDisabled(); });
}

// ---- Destruction ----

void World::Destroy(Ref<Object> any) {
    if (any) destroyQueue_.push_back(any);
}

// Calls the `OnDisabled` and `OnDestroyed` that are due. Returns false if there were none.
bool World::CallFinalCallbacks(const std::vector<Ref<Component>>& components) {
    bool called = false;
    for (const Ref<Component>& component : components)
        if (component && component->running_) {
            called = true;
            Sleep(*component);
        }
    for (const Ref<Component>& component : components)
        if (component && component->created_ && !component->ended_) {
            called = component->ended_ = true;
            Guarded("OnDestroyed", component.Get(), [&] { component->OnDestroyed(); });
        }
    return called;
}

void World::DestroyNow(Ref<Object> any) {
    if (auto object = any.As<SceneObject>()) {
        std::vector<SceneObject*> all;
        std::vector<Ref<Component>> components;
        do { // repeated, because callbacks may have added objects below
            if (!object) return;
            all.clear();
            components.clear();
            Gather(object.Get(), all);
            for (SceneObject* each : all)
                for (const auto& component : each->components_) components.push_back(component.get());
        } while (CallFinalCallbacks(components));
        Place(*object, nullptr, nullptr);
        for (SceneObject* each : all) {
            each->activeInScene_ = false;
            ++each->timesHidden_;
            for (const auto& component : each->components_) component->EndLife();
            each->EndLife();
            deadObjects_.push_back(each);
        }
    } else if (auto component = any.As<Component>()) {
        if (component == component->transform) {
            Log::Error(component->Label() + ": a transform lives as long as its object");
            return;
        }
        CallFinalCallbacks({component});
        if (!component) return;
        auto& all = component->object->components_;
        auto entry =
            std::ranges::find_if(all, [&](const auto& each) { return each.get() == component.Get(); });
        if (auto* driver = dynamic_cast<PlacementDriver*>(component.Get());
            driver == component->transform->Driver())
            component->transform->SetDriver(nullptr);
        component->object->MarkTreeChanged();
        component->EndLife();
        deadComponents_.push_back(std::move(*entry));
        all.erase(entry);
    }
}

void World::RunDestroyQueue() {
    while (!destroyQueue_.empty()) {
        std::vector<Ref<Object>> queue = std::move(destroyQueue_);
        destroyQueue_.clear();
        for (const Ref<Object>& any : queue) DestroyNow(any);
    }
    for (SceneObject* object : deadObjects_) delete object;
    if (!deadObjects_.empty())
        std::erase_if(originals_, [](const Ref<SceneObject>& original) { return !original; });
    deadObjects_.clear();
    deadComponents_.clear();
}

// ---- Looking up ----

static SceneObject* ActiveAt(const std::vector<SceneObject*>& nodes, std::string_view path) {
    size_t slash = path.find('/');
    for (SceneObject* node : nodes) {
        if (!node->ActiveSelf() || node->name != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return node;
        if (SceneObject* found = ActiveAt(node->Children(), path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Ref<SceneObject> World::Find(std::string_view path) const {
    for (const auto& scene : scenes_)
        if (SceneObject* found = ActiveAt(scene->roots_, path)) return found;
    if (path.find('/') != std::string_view::npos) return nullptr;
    // A name without a path may also belong to a deeper object.
    for (const auto& scene : scenes_)
        for (SceneObject* root : scene->roots_) {
            Ref<SceneObject> found;
            root->Walk(false, [&](const SceneObject& node) {
                if (node.name == path && node.activeInScene_) found = const_cast<SceneObject*>(&node);
                return !found;
            });
            if (found) return found;
        }
    return nullptr;
}

bool World::CallByName(Ref<SceneObject> object, std::string_view name, const std::string& text) {
    if (!object) return false;
    bool called = false;
    for (size_t i = 0; object && i < object->components_.size(); ++i) {
        Component& component = *object->components_[i];
        const Method* method = component.class_->record().FindMethod(name);
        if (!method) continue;
        if (method->arguments.size() > 1 ||
            (method->arguments.size() == 1 && method->arguments[0] != &TypeOf<std::string>())) {
            Log::Error(component.Label() + ": " + method->name + " can't be called with a text");
            continue;
        }
        const void* values[] = {&text};
        Guarded(method->name.c_str(), &component,
                [&] { method->Call(component.class_->self(&component), values); });
        called = true;
    }
    return called;
}

// ---- The frame ----

void World::RunStarted() {
    // `OnStarted` may create components that start right away, too. The limit only stops an endless chain.
    for (size_t i = 0; i < starting_.size() && i < 100000; ++i) {
        Ref<Component> component = starting_[i];
        if (!component || component->started_ || !component->running_) continue;
        component->started_ = true;
        if (component->class_->calls & ComponentType::Started)
            Guarded("OnStarted", component.Get(), [&] { component->OnStarted(); });
    }
    starting_.clear();
}

void World::CallEach(std::vector<Ref<Component>>& list, const char* what, void (Component::*callback)()) {
    bool gone = false;
    for (size_t i = 0, count = list.size(); i < count; ++i) {
        Component* component = list[i].Get();
        if (!component)
            gone = true;
        else if (component->started_ && component->running_)
            Guarded(what, component, [&] { (component->*callback)(); });
    }
    if (gone) std::erase_if(list, [](const Ref<Component>& component) { return !component; });
}

void World::RunPhysicsStep() {
    CallEach(physicsSteps_, "OnPhysicsStep", &Component::OnPhysicsStep);
}
void World::RunUpdate() {
    CallEach(updates_, "OnUpdate", &Component::OnUpdate);
}
void World::RunLateUpdate() {
    CallEach(lateUpdates_, "OnLateUpdate", &Component::OnLateUpdate);
}

void World::TellFocus(bool focus) {
    for (const Ref<Component>& component : FindAll<Component>())
        if (component && component->class_->calls & ComponentType::Focus)
            Guarded("OnApplicationFocus", component.Get(), [&] { component->OnApplicationFocus(focus); });
}

void World::TellQuit() {
    for (const Ref<Component>& component : FindAll<Component>())
        if (component && component->class_->calls & ComponentType::Quit)
            Guarded("OnApplicationQuit", component.Get(), [&] { component->OnApplicationQuit(); });
}

} // namespace engine
