#include "game/data/SqlValue.h"

namespace game {

namespace {

template <class To, class From>
constexpr bool kIsLossless =
    std::same_as<To, From> || (std::same_as<To, int64_t> && std::same_as<From, int32_t>) ||
    (std::same_as<To, double> && std::same_as<From, float>) ||
    (std::floating_point<To> && std::integral<From> && !std::same_as<From, bool>);

template <class To>
bool StoreIfLossless(const auto& value, void* field) {
    return std::visit(
        [field]<class From>(const From& source) {
            if constexpr (kIsLossless<To, From>) *static_cast<To*>(field) = static_cast<To>(source);
            return kIsLossless<To, From>;
        },
        value);
}

} // namespace

bool SqlValue::StoreIn(const Type& type, void* field) const {
    using Kind = Type::Kind;
    switch (type.kind) {
    case Kind::Bool: return StoreIfLossless<bool>(value_, field);
    case Kind::Int32: return StoreIfLossless<int32_t>(value_, field);
    case Kind::Int64: return StoreIfLossless<int64_t>(value_, field);
    case Kind::Single: return StoreIfLossless<float>(value_, field);
    case Kind::Double: return StoreIfLossless<double>(value_, field);
    case Kind::Text: return StoreIfLossless<SqlText>(value_, field);
    case Kind::Written: return &type == &TypeOf<DateTime>() && StoreIfLossless<DateTime>(value_, field);
    case Kind::Enum:
        if (const auto* number = std::get_if<int32_t>(&value_)) type.SetInteger(field, *number);
        return std::holds_alternative<int32_t>(value_);
    default: return false;
    }
}

} // namespace game
