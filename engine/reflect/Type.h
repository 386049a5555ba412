// Reflection: the fields of a record or component, the names of an enumeration, and the handlers that a
// template may bind. They are declared once and used by templates, the database, JSON and logs.
//
// Such a template is an authored tree of objects (see engine/assets/Template.h), not a C++ template.
//
//     struct Aim {
//         float zoom = 1;
//         std::vector<Vector3> points;
//         REFLECT(Aim, void, zoom, points)
//     };
//     class MainMenu : public Component {
//       public:
//         Ref<Label> title;
//         void OnStartClick();
//         REFLECT(MainMenu, Component, title, OnStartClick)
//     };
//     REFLECT_ENUM(Season, Spring = 1, Summer, Autumn, Winter)
#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

class Component;
struct EventBinding;
class Object;
class SceneObject;
template <class T>
class Ref;

struct Type;

// The names and values of an enumeration, in the order of its declaration.
class EnumType {
  public:
    // `members` is the text of the declaration: "A = 1, B, C = -3".
    EnumType(std::string_view name, std::string_view members);

    const std::string& Name() const { return name_; }
    const std::vector<std::pair<std::string, long long>>& Members() const { return members_; }
    // Returns the first name with this value, or the number as text if there is none.
    std::string NameOf(long long value) const;
    bool Find(std::string_view name, long long& value) const;
    void Add(std::string name, long long value); // throws std::logic_error if the value is taken

  private:
    std::string name_;
    std::vector<std::pair<std::string, long long>> members_;
};

// A field of a record. `In` returns its address in an object. A field from `RecordOf<T>()` needs a pointer
// to a T, not to a base class of T.
struct Field {
    std::string name;
    const Type* type;
    void* (*getAddress)(void* owner);
    std::ptrdiff_t baseOffset = 0; // offset of the base class that declares the field

    void* In(void* object) const { return getAddress(static_cast<char*>(object) + baseOffset); }
    const void* In(const void* object) const { return In(const_cast<void*>(object)); }
};

// A function that templates and messages may call by name.
struct Method {
    std::string name;
    std::vector<const Type*> arguments;
    void (*invoke)(void* owner, const void* const* arguments);
    std::ptrdiff_t baseOffset = 0;

    void Call(void* object, const void* const* argumentValues) const {
        invoke(static_cast<char*>(object) + baseOffset, argumentValues);
    }
};

class RecordBuilder;

struct RecordType {
    std::vector<Field> fields; // inherited ones first
    std::vector<Method> methods;

    explicit RecordType(void (*describe)(RecordBuilder&));
    ~RecordType();
    RecordType(const RecordType&) = delete;

    const Field* FindField(std::string_view name) const;
    const Method* FindMethod(std::string_view name) const;
};

struct ListAccess {
    size_t (*size)(const void* list);
    void (*resize)(void* list, size_t size); // new elements get their default values
    void* (*at)(void* list, size_t index);
};

// A `Ref<T>` field: to an object, a component or anything that implements an interface.
struct ReferenceAccess {
    // Makes the field refer to the object itself, or to the first of its components that is a T. Returns
    // false if neither is.
    bool (*aimAt)(void* field, SceneObject* object);
    // Makes the field refer to exactly this object. Returns false if it isn't a T.
    bool (*assign)(void* field, Object* object);
    Object* (*target)(const void* field);
};

// For types that are written as text in JSON and templates: times, assets, curves.
struct TextAccess {
    bool (*parse)(void* field, std::string_view text);
    std::string (*print)(const void* field);
};

struct Type {
    // `Written` types are converted by `text`, `Event` types are set by `bind`.
    enum class Kind {
        Bool,
        Int32,
        UInt32,
        Int64,
        UInt64,
        Single,
        Double,
        Text,
        Enum,
        Vector2,
        Vector3,
        Vector4,
        Quaternion,
        Color,
        Reference,
        List,
        Record,
        Written,
        Event
    };

    std::string name;
    Kind kind;
    size_t size = 0;
    void (*copy)(void* to, const void* from) = nullptr;
    std::shared_ptr<void> (*make)() = nullptr; // creates a value of this type

    const EnumType* enumeration = nullptr;
    const Type* (*element)() = nullptr; // the type of a list's elements
    const ListAccess* list = nullptr;
    const ReferenceAccess* reference = nullptr;
    bool optional = false; // a reference that a template may leave empty
    const RecordType& (*record)() = nullptr;
    const TextAccess* text = nullptr;
    // Adds a handler to an event. If `constant` isn't null, the handler gets it as its argument, else the
    // event's own arguments. Returns false if the handler's parameters don't fit.
    bool (*bind)(void* event, Component* owner, const Method& method,
                 std::shared_ptr<const void> constant) = nullptr;
    const std::vector<EventBinding>& (*bindings)(const void* event) = nullptr;
    void (*unbind)(void* event) = nullptr; // removes all handlers

    bool IsInteger() const { return (kind >= Kind::Int32 && kind <= Kind::UInt64) || kind == Kind::Enum; }
    // For whole numbers and enumerations.
    long long Integer(const void* value) const;
    void SetInteger(void* value, long long number) const;
};

template <class T>
const Type& TypeOf();

// ---- How types describe themselves ----

// Lists the members of a class. Its function templates are compiled for every member of every class, so all
// other code is in Type.cpp. This saves much compile time.
class RecordBuilder {
  public:
    explicit RecordBuilder(RecordType& record) : record_(record) {}

    // Adds the members of a base class, which starts `offset` bytes into the object.
    void Inherit(const RecordType& base, std::ptrdiff_t offset);

    // Removes the last "_" from the names of private members.
    template <auto Member>
    void Add(const char* name) {
        if constexpr (std::is_member_object_pointer_v<decltype(Member)>)
            AddField<Member>(name, Member);
        else
            AddMethod<Member>(name, Member);
    }

  private:
    template <auto Member, class C, class V>
    void AddField(const char* name, V C::*) {
        AppendField(name, TypeOf<V>(),
                    [](void* owner) -> void* { return &(static_cast<C*>(owner)->*Member); });
    }
    template <auto Member, class C, class R, class... A>
    void AddMethod(const char* name, R (C::*)(A...)) {
        AppendMethod(name, {&TypeOf<std::decay_t<A>>()...},
                     [](void* owner, [[maybe_unused]] const void* const* argumentValues) {
                         InvokeMember<Member, C, A...>(static_cast<C*>(owner), argumentValues,
                                                       std::index_sequence_for<A...>());
                     });
    }
    template <auto Member, class C, class... A, size_t... I>
    static void InvokeMember(C* owner, [[maybe_unused]] const void* const* argumentValues,
                             std::index_sequence<I...>) {
        (owner->*Member)(*static_cast<const std::decay_t<A>*>(argumentValues[I])...);
    }
    void AppendField(const char* name, const Type& type, void* (*getAddress)(void* owner));
    void AppendMethod(const char* name, std::initializer_list<const Type*> arguments,
                      void (*invoke)(void* owner, const void* const* arguments));

    RecordType& record_;
};

template <class T>
concept Reflected = requires(RecordBuilder& builder) { T::Describe(builder); };

template <class Derived, class Base>
std::ptrdiff_t BaseOffset() {
    auto* derived = reinterpret_cast<Derived*>(uintptr_t{0x10000});
    return reinterpret_cast<char*>(static_cast<Base*>(derived)) - reinterpret_cast<char*>(derived);
}

// Returns the fields and methods of T, inherited ones first.
template <class T>
const RecordType& RecordOf() {
    static const RecordType record([]([[maybe_unused]] RecordBuilder& builder) {
        if constexpr (Reflected<T>) {
            using Self = typename T::ReflectedSelf;
            using Base = typename T::ReflectedBase;
            if constexpr (!std::is_same_v<Self, T>) {
                builder.Inherit(RecordOf<Self>(), BaseOffset<T, Self>()); // T declares no members itself
            } else {
                if constexpr (!std::is_void_v<Base>) builder.Inherit(RecordOf<Base>(), BaseOffset<T, Base>());
                T::Describe(builder);
            }
        }
    });
    return record;
}

std::string ReadableName(const char* mangledName);

// Returns a shared pointer that deletes the value with `destroy`. It is compiled only once, not for each
// type.
std::shared_ptr<void> Shared(void* value, void (*destroy)(void* value));

template <class T>
struct TypeMaker;

template <class T>
Type BasicType(Type::Kind kind, std::string name) {
    Type type;
    type.name = std::move(name);
    type.kind = kind;
    type.size = sizeof(T);
    type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    type.make = [] { return Shared(new T(), [](void* value) { delete static_cast<T*>(value); }); };
    return type;
}

template <class T>
const Type& TypeOf() {
    static const Type type = TypeMaker<T>::Make();
    return type;
}

// The types whose `TypeOf` is defined in Type.cpp, each with its kind.
#define ENGINE_PLAIN_TYPES(DO)                                                                               \
    DO(bool, Bool)                                                                                           \
    DO(int32_t, Int32)                                                                                       \
    DO(uint32_t, UInt32)                                                                                     \
    DO(int64_t, Int64)                                                                                       \
    DO(uint64_t, UInt64)                                                                                     \
    DO(float, Single)                                                                                        \
    DO(double, Double)                                                                                       \
    DO(std::string, Text)                                                                                    \
    DO(Vector2, Vector2)                                                                                     \
    DO(Vector3, Vector3)                                                                                     \
    DO(Vector4, Vector4)                                                                                     \
    DO(Quaternion, Quaternion)                                                                               \
    DO(Color, Color)
#define ENGINE_DECLARE_TYPE(T, KIND)                                                                         \
    template <>                                                                                              \
    const Type& TypeOf<T>();
ENGINE_PLAIN_TYPES(ENGINE_DECLARE_TYPE)
#undef ENGINE_DECLARE_TYPE

template <class T>
    requires std::is_enum_v<T>
struct TypeMaker<T> {
    static Type Make() {
        static_assert(sizeof(T) == sizeof(int32_t));
        const EnumType& enumType = DescribeEnum(T{});
        Type type = BasicType<T>(Type::Kind::Enum, enumType.Name());
        type.enumeration = &enumType;
        return type;
    }
};

template <class T>
    requires(std::is_class_v<T> && Reflected<T>)
struct TypeMaker<T> {
    static Type Make() {
        Type type;
        if constexpr (std::is_copy_assignable_v<T> && std::is_default_constructible_v<T>)
            type = BasicType<T>(Type::Kind::Record, "");
        type.kind = Type::Kind::Record;
        type.name = ReadableName(typeid(T).name());
        type.size = sizeof(T);
        type.record = &RecordOf<T>;
        return type;
    }
};

template <class T>
struct TypeMaker<std::vector<T>> {
    static Type Make() {
        using List = std::vector<T>;
        static const ListAccess listAccess{
            [](const void* list) { return static_cast<const List*>(list)->size(); },
            [](void* list, size_t size) { static_cast<List*>(list)->resize(size); },
            [](void* list, size_t index) -> void* { return &(*static_cast<List*>(list))[index]; },
        };
        Type type = BasicType<List>(Type::Kind::List, "list");
        type.element = [] { return &TypeOf<T>(); };
        type.list = &listAccess;
        return type;
    }
};

} // namespace engine

// ---- The two macros ----

#define ENGINE_PARENS ()
// Enough for 256 members: the preprocessor reads the list of members 64 times, and handles four of them each
// time. With fewer at a time, it would read the list more often, which takes longer to compile.
#define ENGINE_EXPAND(...) ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) __VA_ARGS__
#define ENGINE_FOR_EACH(MACRO, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_FOR_EACH1(MACRO, __VA_ARGS__)))
#define ENGINE_FOR_EACH1(MACRO, FIRST, ...) MACRO(FIRST) __VA_OPT__(ENGINE_FOR_EACH2(MACRO, __VA_ARGS__))
#define ENGINE_FOR_EACH2(MACRO, FIRST, ...) MACRO(FIRST) __VA_OPT__(ENGINE_FOR_EACH3(MACRO, __VA_ARGS__))
#define ENGINE_FOR_EACH3(MACRO, FIRST, ...) MACRO(FIRST) __VA_OPT__(ENGINE_FOR_EACH4(MACRO, __VA_ARGS__))
#define ENGINE_FOR_EACH4(MACRO, FIRST, ...)                                                                  \
    MACRO(FIRST) __VA_OPT__(ENGINE_FOR_EACH_AGAIN ENGINE_PARENS(MACRO, __VA_ARGS__))
#define ENGINE_FOR_EACH_AGAIN() ENGINE_FOR_EACH1

#define ENGINE_REFLECT_MEMBER(NAME) builder.template Add<&ReflectedSelf::NAME>(#NAME);

// Belongs in the public part of a class, after its members. The arguments are the class, its reflected base
// or void, and then fields and handlers.
#define REFLECT(SELF, BASE, ...)                                                                             \
    using ReflectedSelf = SELF;                                                                              \
    using ReflectedBase = BASE;                                                                              \
    /* a template, so that only files that use the fields have to compile it */                              \
    static void Describe([[maybe_unused]] auto& builder) {                                                   \
        ENGINE_FOR_EACH(ENGINE_REFLECT_MEMBER, __VA_ARGS__)                                                  \
    }

// Defines an enumeration together with its names. Values may be whole numbers or earlier names.
#define REFLECT_ENUM(NAME, ...)                                                                              \
    enum class NAME : int32_t { __VA_ARGS__ };                                                               \
    inline engine::EnumType& DescribeEnum(NAME) {                                                            \
        static engine::EnumType type(#NAME, #__VA_ARGS__);                                                   \
        return type;                                                                                         \
    }
