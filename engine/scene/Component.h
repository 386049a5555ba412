// Base class of components, which give scene objects their behaviour.
//
// Callbacks run in this order: created, enabled, started; then in each frame physics step, update and late
// update; at the end disabled and destroyed. Override the ones you need, as public functions. A callback that
// isn't overridden costs nothing.
#pragma once

#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/reflect/Type.h"

namespace engine {

class Collider;
class SceneObject;
class Transform;
struct ComponentType;

class Component : public Object {
  public:
    // Both are set before any callback and stay valid as long as the component does.
    SceneObject* object = nullptr;
    Transform* transform = nullptr;

    // Called right after the component was added to its object, before its fields are filled and before any
    // other callback.
    virtual void OnAttached() {}

    virtual void OnCreated() {} // once: inside the call that adds it, or when its object first becomes active
    virtual void OnEnabled() {} // whenever it becomes active and enabled
    virtual void OnStarted() {} // once, before its first update; never inside the call that adds it
    virtual void OnPhysicsStep() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {} // only if `OnCreated` was called
    virtual void OnTriggerEnter(Collider&) {}
    virtual void OnTriggerExit(Collider&) {}
    virtual void OnCollisionEnter(Collider&) {}
    virtual void OnApplicationFocus(bool) {}
    virtual void OnApplicationQuit() {}

    bool Enabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    bool ActiveAndEnabled() const; // enabled, and its object is active in the scene

    // Returns the first component of type T on the same object, or null.
    template <class T>
    Ref<T> Get() const;

    const ComponentType& ClassInfo() const { return *class_; }
    std::string Label() const override;

    REFLECT(Component, void)

  private:
    friend class SceneObject;
    friend class World;
    const ComponentType* class_ = nullptr;
    bool enabled_ = true;
    bool wasCreated_ = false, isRunning_ = false; // running: `OnEnabled` was called, `OnDisabled` not yet
    bool wasStarted_ = false, wasDestroyed_ = false;
};

// Describes a component class to the scene.
struct ComponentType {
    enum Calls : unsigned { PhysicsStep = 1, Update = 2, LateUpdate = 4, Started = 8, Focus = 16, Quit = 32 };

    std::string name;
    Component* (*make)();
    const RecordType& (*record)();
    // Converts the component to a pointer to its own class, as the fields and methods of `record` need it.
    void* (*self)(Component*);
    unsigned calls; // the `Calls` that the class overrides

    // Returns the class that is registered under this name, or null. Templates create components through it.
    static const ComponentType* Find(std::string_view name);
    static void Register(const ComponentType& type); // throws if another class has the same name
    static std::vector<const ComponentType*> All();  // sorted by name

    template <class T>
    static const ComponentType& Of();
};

template <class T>
const ComponentType& ComponentType::Of() {
    static const ComponentType type = [] {
        auto isOverridden = [](auto member, auto base) {
            return !std::is_same_v<decltype(member), decltype(base)>;
        };
        ComponentType newType;
        newType.name = ReadableName(typeid(T).name());
        newType.make = []() -> Component* {
            if constexpr (std::is_default_constructible_v<T>) return new T;
            return nullptr;
        };
        newType.record = &RecordOf<T>;
        newType.self = [](Component* component) -> void* { return static_cast<T*>(component); };
        newType.calls = (isOverridden(&T::OnPhysicsStep, &Component::OnPhysicsStep) ? PhysicsStep : 0u) |
                        (isOverridden(&T::OnUpdate, &Component::OnUpdate) ? Update : 0u) |
                        (isOverridden(&T::OnLateUpdate, &Component::OnLateUpdate) ? LateUpdate : 0u) |
                        (isOverridden(&T::OnStarted, &Component::OnStarted) ? Started : 0u) |
                        (isOverridden(&T::OnApplicationFocus, &Component::OnApplicationFocus) ? Focus : 0u) |
                        (isOverridden(&T::OnApplicationQuit, &Component::OnApplicationQuit) ? Quit : 0u);
        return newType;
    }();
    return type;
}

// Lets templates create the component by its name. Use it in the class's .cpp file.
#define REGISTER_COMPONENT(TYPE)                                                                             \
    [[maybe_unused]] static const bool registered##TYPE =                                                    \
        (engine::ComponentType::Register(engine::ComponentType::Of<TYPE>()), true);

// ---- References and events as fields of components ----

// Returns the object itself or, for a component, the object that it is on.
SceneObject* ObjectOf(Object* objectOrComponent);
// Returns the object or its first component for which `isFitting` is true, or null.
Object* FirstOn(SceneObject* object, bool (*isFitting)(Object*));

template <class T>
struct TypeMaker<Ref<T>> {
    static Type Make() {
        static const ReferenceAccess referenceAccess{
            [](void* field, SceneObject* object) {
                Object* found =
                    FirstOn(object, [](Object* candidate) { return dynamic_cast<T*>(candidate) != nullptr; });
                *static_cast<Ref<T>*>(field) = found ? Ref<T>(dynamic_cast<T*>(found)) : Ref<T>();
                return found != nullptr;
            },
            [](void* field, Object* object) {
                T* target = dynamic_cast<T*>(object);
                *static_cast<Ref<T>*>(field) = target ? Ref<T>(target) : Ref<T>();
                return target != nullptr;
            },
            [](const void* field) -> Object* {
                T* target = static_cast<const Ref<T>*>(field)->Get();
                return target ? dynamic_cast<Object*>(target) : nullptr;
            },
        };
        Type type = BasicType<Ref<T>>(Type::Kind::Reference, ReadableName(typeid(T).name()));
        type.reference = &referenceAccess;
        return type;
    }
};

template <class T>
struct TypeMaker<MaybeRef<T>> {
    static Type Make() {
        Type type = TypeMaker<Ref<T>>::Make();
        type.optional = true;
        return type;
    }
};

template <class... Args>
struct TypeMaker<Event<Args...>> {
    static Type Make() {
        Type type = BasicType<Event<Args...>>(Type::Kind::Event, "event");
        type.bind = [](void* event, Component* owner, const Method& method,
                       std::shared_ptr<const void> constant) {
            bool usesEventArguments = !constant && !method.arguments.empty();
            if (usesEventArguments && !TakesEventArguments(method)) return false;
            if (constant && method.arguments.size() != 1) return false;
            void* self = owner->ClassInfo().self(owner);
            auto* typedEvent = static_cast<Event<Args...>*>(event);
            typedEvent->authored.push_back({owner, &method, constant});
            typedEvent->Add([ownerRef = Ref<Component>(owner), self, &method, constant,
                             usesEventArguments](Args... args) {
                if (!ownerRef) return;
                const void* constantArguments[] = {constant.get(), nullptr};
                if (!usesEventArguments) return method.Call(self, constantArguments);
                if constexpr (sizeof...(Args) > 0) {
                    const void* eventArguments[] = {static_cast<const void*>(&args)...};
                    method.Call(self, eventArguments);
                }
            });
            return true;
        };
        type.bindings = [](const void* event) -> const std::vector<EventBinding>& {
            return static_cast<const Event<Args...>*>(event)->authored;
        };
        type.unbind = [](void* event) {
            static_cast<Event<Args...>*>(event)->authored.clear();
            static_cast<Event<Args...>*>(event)->Clear();
        };
        return type;
    }
    static bool TakesEventArguments(const Method& method) {
        const Type* eventTypes[] = {&TypeOf<std::decay_t<Args>>()..., nullptr};
        if (method.arguments.size() != sizeof...(Args)) return false;
        for (size_t i = 0; i < sizeof...(Args); ++i)
            if (method.arguments[i] != eventTypes[i]) return false;
        return true;
    }
};

} // namespace engine
