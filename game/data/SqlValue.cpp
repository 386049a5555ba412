#include "game/data/SqlValue.h"

namespace game {

bool SqlValue::StoreIn(const engine::Type& type, void* field) const {
    using Kind = engine::Type::Kind;
    const auto* narrow = std::get_if<int32_t>(&value_);
    const auto* wide = std::get_if<int64_t>(&value_);
    const auto* single = std::get_if<float>(&value_);
    auto store = [field](auto value) {
        *static_cast<decltype(value)*>(field) = std::move(value);
        return true;
    };
    switch (type.kind) {
    case Kind::Bool:
        if (const auto* flag = std::get_if<bool>(&value_)) return store(*flag);
        return false;
    case Kind::Int32:
    case Kind::Enum:
        if (!narrow) return false;
        type.SetInteger(field, *narrow);
        return true;
    case Kind::Int64:
        if (narrow || wide) return store(narrow ? int64_t{*narrow} : *wide);
        return false;
    case Kind::Single:
        if (narrow || wide) return store(narrow ? static_cast<float>(*narrow) : static_cast<float>(*wide));
        return single && store(*single);
    case Kind::Double:
        if (narrow || wide)
            return store(narrow ? double{static_cast<double>(*narrow)} : static_cast<double>(*wide));
        if (single) return store(double{*single});
        if (const auto* number = std::get_if<double>(&value_)) return store(*number);
        return false;
    case Kind::Text:
        if (const auto* text = std::get_if<SqlText>(&value_)) return store(*text);
        return false;
    case Kind::Written:
        if (const auto* moment = std::get_if<DateTime>(&value_);
            moment && &type == &engine::TypeOf<DateTime>())
            return store(*moment);
        return false;
    default: return false;
    }
}

} // namespace game
