// Safe references to objects that a scene may destroy at any time. A reference to a destroyed object tests as
// null. Dereferencing it throws `MissingReference` and never touches freed memory.
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace engine {

// Tells references whether their object still exists. Cells are never freed, but reused with a new
// generation.
struct LifeCell {
    uint32_t generation = 1;
};

// The base class of everything that a `Ref` can refer to.
class Object {
  public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // How log lines name this object.
    virtual std::string Label() const { return "object"; }

  protected:
    // Makes all references to this object null. Its memory may be freed later.
    void EndLife();

  private:
    template <class T>
    friend class Ref;
    friend class World;
    LifeCell* lifeCell_;
    uint32_t generation_;
};

class MissingReference : public std::logic_error {
  public:
    using std::logic_error::logic_error;
};

[[noreturn]] void FailMissing(const char* mangledTypeName);

template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}

    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(U* object) : object_(object) {
        const Object* baseObject = nullptr;
        if constexpr (std::derived_from<U, Object>)
            baseObject = object;
        else if (object)
            baseObject = dynamic_cast<const Object*>(object);
        if (!baseObject) {
            object_ = nullptr;
            return;
        }
        lifeCell_ = baseObject->lifeCell_;
        generation_ = baseObject->generation_;
    }

    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other)
        : object_(other.object_), lifeCell_(other.lifeCell_), generation_(other.generation_) {}

    // Returns the object, or null if there is none or it was destroyed.
    T* Get() const { return object_ && lifeCell_->generation == generation_ ? object_ : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }

    T* operator->() const { return &**this; }
    T& operator*() const {
        T* object = Get();
        if (!object) FailMissing(typeid(T*).name());
        return *object;
    }

    // Returns the same object as another class or interface, or null if it isn't one.
    template <class U>
    Ref<U> As() const {
        T* object = Get();
        U* typedObject = object ? dynamic_cast<U*>(object) : nullptr;
        if (!typedObject) return nullptr;
        Ref<U> ref;
        ref.object_ = typedObject;
        ref.lifeCell_ = lifeCell_;
        ref.generation_ = generation_;
        return ref;
    }

    // Equal if both refer to the same existing object, or both are null.
    template <class U>
    bool operator==(const Ref<U>& other) const {
        return static_cast<const void*>(Get()) == static_cast<const void*>(other.Get());
    }
    bool operator==(std::nullptr_t) const { return !Get(); }
    template <class U>
    bool operator==(U* other) const {
        return Get() == other;
    }

  private:
    template <class U>
    friend class Ref;
    T* object_ = nullptr;
    const LifeCell* lifeCell_ = nullptr;
    uint32_t generation_ = 0;
};

template <class T>
Ref(T*) -> Ref<T>;

// A field that a template may leave empty; a plain `Ref` field must be filled.
template <class T>
class MaybeRef : public Ref<T> {
  public:
    using Ref<T>::Ref;
    MaybeRef() = default;
    MaybeRef(const Ref<T>& other) : Ref<T>(other) {}
};

} // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
    size_t operator()(const engine::Ref<T>& ref) const { return std::hash<const void*>()(ref.Get()); }
};
template <class T>
struct std::hash<engine::MaybeRef<T>> : std::hash<engine::Ref<T>> {};
