// Safe references to things that a scene may destroy at any time. A reference to a destroyed object tests as
// none, wherever it is kept; using it raises `MissingReference` and never touches freed memory.
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace engine {

// Where a reference looks whether its object lives. Cells are reused with a new generation, never freed.
struct LifeCell {
    uint32_t generation = 1;
};

// Base of all that references may point at.
class Object {
  public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // How log lines name this object.
    virtual std::string Label() const { return "object"; }

  protected:
    // From here on every reference to this object is none. Its memory may live a little longer.
    void EndLife();

  private:
    template <class T>
    friend class Ref;
    friend class World;
    LifeCell* cell_;
    uint32_t generation_;
};

class MissingReference : public std::logic_error {
  public:
    using std::logic_error::logic_error;
};

[[noreturn]] void FailMissing(const char* type);

template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}

    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(U* object) : object_(object) {
        const Object* life = nullptr;
        if constexpr (std::derived_from<U, Object>)
            life = object;
        else if (object)
            life = dynamic_cast<const Object*>(object);
        if (!life) {
            object_ = nullptr;
            return;
        }
        cell_ = life->cell_;
        generation_ = life->generation_;
    }

    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : object_(other.object_), cell_(other.cell_), generation_(other.generation_) {}

    // The object, or null when there is none (any more).
    T* Get() const { return object_ && cell_->generation == generation_ ? object_ : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }

    T* operator->() const { return &**this; }
    T& operator*() const {
        T* object = Get();
        if (!object) FailMissing(typeid(T*).name());
        return *object;
    }

    // The same object seen as another class or interface; none if it is not one.
    template <class U>
    Ref<U> As() const {
        T* object = Get();
        U* other = object ? dynamic_cast<U*>(object) : nullptr;
        if (!other) return nullptr;
        Ref<U> ref;
        ref.object_ = other;
        ref.cell_ = cell_;
        ref.generation_ = generation_;
        return ref;
    }

    // Two references are equal when they lead to the same living object, or both to none.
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
    const LifeCell* cell_ = nullptr;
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
