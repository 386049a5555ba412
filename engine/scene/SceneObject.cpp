#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <stdexcept>

#include "engine/base/Guard.h"
#include "engine/scene/World.h"

namespace engine {

// ---- Component ----

std::string Component::Label() const {
    return (object ? object->Path() : std::string("unattached")) + " (" +
           (class_ ? class_->name : "component") + ")";
}

bool Component::ActiveAndEnabled() const {
    return enabled_ && object && object->ActiveInScene();
}

void Component::SetEnabled(bool enabled) {
    if (enabled_ == enabled) return;
    enabled_ = enabled;
    if (!object->ActiveInScene()) return;
    if (enabled)
        World::Current().ActivateComponent(*this);
    else
        World::Current().DeactivateComponent(*this);
}

namespace {
std::map<std::string, const ComponentType*, std::less<>>& ComponentClasses() {
    static std::map<std::string, const ComponentType*, std::less<>> classes;
    return classes;
}
} // namespace

const ComponentType* ComponentType::Find(std::string_view name) {
    auto found = ComponentClasses().find(name);
    return found == ComponentClasses().end() ? nullptr : found->second;
}

void ComponentType::Register(const ComponentType& type) {
    auto [registeredClass, isNew] = ComponentClasses().try_emplace(type.name, &type);
    if (!isNew && registeredClass->second != &type)
        throw std::logic_error("two components are called " + type.name);
}

std::vector<const ComponentType*> ComponentType::All() {
    std::vector<const ComponentType*> types;
    for (const auto& [name, type] : ComponentClasses()) types.push_back(type);
    return types;
}

SceneObject* ObjectOf(Object* objectOrComponent) {
    if (auto* component = dynamic_cast<Component*>(objectOrComponent)) return component->object;
    return dynamic_cast<SceneObject*>(objectOrComponent);
}

Object* FirstOn(SceneObject* object, bool (*isFitting)(Object*)) {
    if (!object) return nullptr;
    if (isFitting(object)) return object;
    for (const auto& component : object->Components())
        if (isFitting(component.get())) return component.get();
    return nullptr;
}

// ---- SceneObject ----

SceneObject::SceneObject(std::string_view objectName, Scene* scene)
    : name(objectName), transform(new Transform), scene_(scene) {
    components_.emplace_back(transform);
    transform->object = this;
    transform->transform = transform;
    transform->class_ = &ComponentType::Of<Transform>();
}

SceneObject::~SceneObject() = default;

Component* SceneObject::Add(const ComponentType& type) {
    std::unique_ptr<Component> newComponent(type.make());
    if (!newComponent)
        throw std::logic_error("a component of class " + type.name +
                               " can't be made: it is abstract, or its constructor wants something");
    Component* component = newComponent.get();
    component->object = this;
    component->transform = transform;
    component->class_ = &type;
    components_.push_back(std::move(newComponent));
    component->OnAttached();
    MarkTreeChanged();
    if (activeInScene_) World::Current().ActivateComponent(*component);
    return component;
}

void SceneObject::MarkTreeChanged() {
    for (SceneObject* node = this; node; node = node->parent_) ++node->treeVersion_;
}

void SceneObject::SetActive(bool active) {
    if (active_ == active) return;
    active_ = active;
    MarkTreeChanged();
    if (scene_) World::Current().UpdateActivity(*this);
}

Ref<SceneObject> SceneObject::Child(int index) const {
    return index >= 0 && index < ChildCount() ? Ref<SceneObject>(children_[static_cast<size_t>(index)])
                                              : nullptr;
}

Ref<SceneObject> SceneObject::Child(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view childName = path.substr(0, slash);
    for (SceneObject* child : children_) {
        if (child->name != childName) continue;
        if (slash == std::string_view::npos) return child;
        if (Ref<SceneObject> found = child->Child(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

int SceneObject::SiblingIndex() const {
    if (!parent_ && !scene_) return 0;
    const auto& siblings = parent_ ? parent_->children_ : scene_->roots_;
    return static_cast<int>(std::ranges::find(siblings, this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (!parent_ && !scene_) return;
    auto& siblings = parent_ ? parent_->children_ : scene_->roots_;
    auto oldPlace = std::ranges::find(siblings, this);
    auto newPlace = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (oldPlace == newPlace) return;
    if (oldPlace < newPlace)
        std::rotate(oldPlace, oldPlace + 1, newPlace + 1);
    else
        std::rotate(newPlace, oldPlace, oldPlace + 1);
    if (parent_) parent_->MarkTreeChanged();
}

void SceneObject::SetAsLastSibling() {
    SetSiblingIndex(static_cast<int>(~0u >> 1));
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    for (const SceneObject* node = this; node; node = node->parent_)
        if (node == &other) return true;
    return false;
}

std::string SceneObject::Path() const {
    return parent_ ? parent_->Path() + "/" + name : name;
}

void SceneObject::SetParent(Ref<SceneObject> newParent, bool keepWorldPlacement) {
    SceneObject* parent = newParent.Get();
    if (parent == parent_) return;
    if (parent && parent->IsBelow(*this)) throw std::logic_error(Path() + " can't be put below itself");
    Matrix4 oldLocalToWorld;
    Quaternion oldWorldRotation{};
    if (keepWorldPlacement) {
        oldLocalToWorld = transform->LocalToWorld();
        oldWorldRotation = transform->Rotation();
    }
    Scene* scene = parent ? parent->scene_ : scene_ ? scene_ : &World::Current().ActiveScene();
    World::Current().MoveInHierarchy(*this, parent, scene);
    transform->MarkMatrixStale();
    if (keepWorldPlacement) {
        Vector3 newWorldScale = transform->LossyScale();
        transform->SetRotation(oldWorldRotation);
        // Compensates for the new parent's scale, as far as a scale alone can.
        glm::mat3 scaleMatrix = glm::mat3_cast(glm::inverse(oldWorldRotation)) * glm::mat3(oldLocalToWorld);
        Vector3 oldWorldScale{scaleMatrix[0][0], scaleMatrix[1][1], scaleMatrix[2][2]},
            localScale = transform->LocalScale();
        for (int i = 0; i < 3; ++i)
            if (std::abs(newWorldScale[i]) > 1e-12f) localScale[i] *= oldWorldScale[i] / newWorldScale[i];
        if (glm::any(glm::greaterThan(glm::abs(localScale - transform->LocalScale()), Vector3(1e-6f))))
            transform->SetLocalScale(localScale);
        transform->SetPosition(Vector3(oldLocalToWorld[3]));
    }
    World::Current().UpdateActivity(*this);
}

} // namespace engine
