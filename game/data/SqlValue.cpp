#include "game/data/SqlValue.h"

namespace game {

namespace {

template <class To, class From>
constexpr bool kKeepsAll =
    std::same_as<To, From> || (std::same_as<To, int64_t> && std::same_as<From, int32_t>) ||
    (std::same_as<To, double> && std::same_as<From, float>) ||
    (std::floating_point<To> && std::integral<From> && !std::same_as<From, bool>);

template <class To>
bool Put(const auto& value, void* field) {
    return std::visit(
        [field]<class From>(const From& from) {
            if constexpr (kKeepsAll<To, From>) *static_cast<To*>(field) = static_cast<To>(from);
            return kKeepsAll<To, From>;
        },
        value);
}

} // namespace

bool SqlValue::StoreIn(const Type& type, void* field) const {
    using Kind = Type::Kind;
    switch (type.kind) {
    case Kind::Bool: return Put<bool>(value_, field);
    case Kind::Int32: return Put<int32_t>(value_, field);
    case Kind::Int64: return Put<int64_t>(value_, field);
    case Kind::Single: return Put<float>(value_, field);
    case Kind::Double: return Put<double>(value_, field);
    case Kind::Text: return Put<SqlText>(value_, field);
    case Kind::Written: return &type == &TypeOf<DateTime>() && Put<DateTime>(value_, field);
    case Kind::Enum:
        if (const auto* number = std::get_if<int32_t>(&value_)) type.SetInteger(field, *number);
        return std::holds_alternative<int32_t>(value_);
    default: return false;
    }
}

} // namespace game
