#include "game/data/levels/LevelInfo.h"

#include <stdexcept>

#include <nlohmann/json.hpp>

#include "engine/reflect/Json.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"

namespace game {

namespace {

using Kind = Type::Kind;

// Stricter than the reader of our own templates, because other tools write these files, and a mistake would
// only show in the middle of a hunt. Doesn't accept numbers as texts, or names as enumeration values. One
// wrong value makes the whole file invalid.
class LevelReader {
  public:
    explicit LevelReader(std::string_view text) : text_(text), root_(ParseJson(text)) {}

    void Read(LevelInfo& level) const {
        if (root_.is_null()) Refuse(root_, TypeOf<LevelInfo>(), "the file");
        Put(root_, TypeOf<LevelInfo>(), &level, "the file");
    }

  private:
    void Put(const Json& json, const Type& type, void* value, const std::string& place) const {
        if (!Fits(json, type, value, place)) Refuse(json, type, place);
    }

    // Stores the value, or returns false if it has the wrong type.
    bool Fits(const Json& json, const Type& type, void* value, const std::string& place) const {
        bool canBeNull = type.kind == Kind::Text || type.kind == Kind::List || type.kind == Kind::Record;
        if (canBeNull && json.is_null()) return true; // as if the key were absent
        switch (type.kind) {
        case Kind::Bool: return json.is_boolean() && Set<bool>(json, value);
        case Kind::Double: return json.is_number() && Set<double>(json, value);
        case Kind::Text: return json.is_string() && Set<std::string>(json, value);
        case Kind::List: return json.is_array() && SetList(json, type, value, place);
        case Kind::Record: return json.is_object() && SetRecord(json, type, value, place);
        case Kind::Written: // a LooseText
            if (json.is_structured() || json.is_null()) return false;
            return type.text->parse(value, json.is_string() ? json.get<std::string>() : json.dump());
        default: return type.IsInteger() && json.is_number_integer() && SetWhole(json, type, value);
        }
    }

    template <class T>
    static bool Set(const Json& json, void* value) {
        json.get_to(*static_cast<T*>(value));
        return true;
    }

    static bool SetWhole(const Json& json, const Type& type, void* value) {
        type.SetInteger(value, json.get<int64_t>());
        auto stored = static_cast<double>(type.Integer(value));
        return stored == json.get<double>(); // false if the number is too large for its field
    }

    bool SetList(const Json& json, const Type& type, void* list, const std::string& place) const {
        type.list->resize(list, json.size());
        for (size_t i = 0; i < json.size(); ++i)
            Put(json[i], *type.element(), type.list->at(list, i), place + "[" + std::to_string(i) + "]");
        return true;
    }

    bool SetRecord(const Json& json, const Type& type, void* record, const std::string& place) const {
        for (const auto& [key, value] : json.items())
            if (const Field* field = type.record().FindField(key))
                Put(value, *field->type, field->In(record), &json == &root_ ? key : place + "." + key);
        return true;
    }

    [[noreturn]] void Refuse(const Json& json, const Type& type, const std::string& place) const {
        std::string line = std::to_string(LineOf(text_, root_, json));
        std::string written = json.is_structured() ? "{…}" : json.dump();
        throw std::runtime_error(line + ": " + place + ": " + written + " (" + json.type_name() + ") is no " +
                                 type.name);
    }

    std::string_view text_;
    const Json root_;
};

} // namespace

std::shared_ptr<LevelInfo> LevelInfo::Read(std::string_view text, std::string& fault) {
    auto level = std::make_shared<LevelInfo>();
    try {
        LevelReader(text).Read(*level);
        return level;
    } catch (const std::exception& error) {
        fault = error.what();
        return nullptr;
    }
}

const std::vector<AIPointInfo>& LevelInfo::FleePointItems() {
    if (fleePointItems.empty())
        for (const std::string& point : PointItems)
            fleePointItems.push_back({Vector3(Util::ToVector(point, '_')), {}});
    return fleePointItems;
}

} // namespace game
