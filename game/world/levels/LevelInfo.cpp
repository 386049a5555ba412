#include "game/world/levels/LevelInfo.h"

#include <limits>
#include <stdexcept>

#include "engine/reflect/Json.h"
#include "game/core/Util.h"

#include <nlohmann/json.hpp>

namespace game {

namespace {

using engine::Json;
using Kind = engine::Type::Kind;

[[noreturn]] void Refuse(const std::string& place, const Json& value, const engine::Type& type) {
    throw std::runtime_error(place + ": " + value.dump() + " is a " + value.type_name() + " and no " + type.name);
}

// Stricter than our own templates: other tools write these files, and a slip would only show in the middle of a hunt.
void Put(const Json& json, const engine::Type& type, void* value, const std::string& place) {
    auto need = [&](bool fits) {
        if (!fits) Refuse(place, json, type);
    };
    switch (type.kind) {
    case Kind::Bool: need(json.is_boolean()), *static_cast<bool*>(value) = json.get<bool>(); return;
    case Kind::Int32:
    case Kind::Enum:
        need(json.is_number_integer());
        need(json.get<int64_t>() >= std::numeric_limits<int32_t>::min() && json.get<int64_t>() <= std::numeric_limits<int32_t>::max());
        type.SetInteger(value, json.get<int64_t>());
        return;
    case Kind::UInt32:
        need(json.is_number_integer());
        need(json.get<int64_t>() >= 0 && json.get<int64_t>() <= std::numeric_limits<uint32_t>::max());
        type.SetInteger(value, json.get<int64_t>());
        return;
    case Kind::Double: need(json.is_number()), *static_cast<double*>(value) = json.get<double>(); return;
    case Kind::Text:
        need(json.is_string() || json.is_null());
        *static_cast<std::string*>(value) = json.is_null() ? std::string() : json.get<std::string>();
        return;
    case Kind::Written:
        need(json.is_string() || json.is_number() || json.is_boolean());
        type.text->parse(value, json.is_string() ? json.get<std::string>() : json.dump());
        return;
    case Kind::List:
        need(json.is_array() || json.is_null());
        type.list->resize(value, json.size());
        for (size_t i = 0; i < json.size(); ++i)
            Put(json[i], *type.element(), type.list->at(value, i), place + "[" + std::to_string(i) + "]");
        return;
    case Kind::Record:
        need(json.is_object() || json.is_null());
        for (const auto& [key, each] : json.items())
            if (const engine::Field* field = type.record().FindField(key))
                Put(each, *field->type, field->In(value), place.empty() ? key : place + "." + key);
        return;
    default: throw std::logic_error("levels hold no " + type.name);
    }
}

} // namespace

std::shared_ptr<LevelInfo> LevelInfo::Read(std::string_view text, std::string& fault) {
    auto level = std::make_shared<LevelInfo>();
    try {
        Json json = Json::parse(text);
        if (!json.is_object()) Refuse("the file", json, engine::TypeOf<LevelInfo>());
        Put(json, engine::TypeOf<LevelInfo>(), level.get(), "");
        return level;
    } catch (const std::exception& error) {
        fault = error.what();
        return nullptr;
    }
}

const std::vector<AIPointInfo>& LevelInfo::FleePointItems() {
    if (fleePointItems.empty())
        for (const std::string& point : PointItems) fleePointItems.push_back({Vector3(Util::ToVector(point, '_')), {}});
    return fleePointItems;
}

} // namespace game
