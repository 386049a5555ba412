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
    explicit LevelReader(std::string_view text) : fileText_(text), rootJson_(ParseJson(text)) {}

    void Read(LevelInfo& level) const {
        if (rootJson_.is_null()) ThrowTypeError(rootJson_, TypeOf<LevelInfo>(), "the file");
        StoreOrThrow(rootJson_, TypeOf<LevelInfo>(), &level, "the file");
    }

  private:
    void StoreOrThrow(const Json& json, const Type& type, void* target, const std::string& jsonPath) const {
        if (!StoreIfFits(json, type, target, jsonPath)) ThrowTypeError(json, type, jsonPath);
    }

    // Stores the value, or returns false if it has the wrong type.
    bool StoreIfFits(const Json& json, const Type& type, void* target, const std::string& jsonPath) const {
        bool canBeNull = type.kind == Kind::Text || type.kind == Kind::List || type.kind == Kind::Record;
        if (canBeNull && json.is_null()) return true; // as if the key were absent
        switch (type.kind) {
        case Kind::Bool: return json.is_boolean() && StoreAs<bool>(json, target);
        case Kind::Double: return json.is_number() && StoreAs<double>(json, target);
        case Kind::Text: return json.is_string() && StoreAs<std::string>(json, target);
        case Kind::List: return json.is_array() && StoreList(json, type, target, jsonPath);
        case Kind::Record: return json.is_object() && StoreRecord(json, type, target, jsonPath);
        case Kind::Written: // a LooseText
            if (json.is_structured() || json.is_null()) return false;
            return type.text->parse(target, json.is_string() ? json.get<std::string>() : json.dump());
        default: return type.IsInteger() && json.is_number_integer() && StoreInteger(json, type, target);
        }
    }

    template <class T>
    static bool StoreAs(const Json& json, void* target) {
        json.get_to(*static_cast<T*>(target));
        return true;
    }

    static bool StoreInteger(const Json& json, const Type& type, void* target) {
        type.SetInteger(target, json.get<int64_t>());
        auto storedNumber = static_cast<double>(type.Integer(target));
        return storedNumber == json.get<double>(); // false if the number is too large for its field
    }

    bool StoreList(const Json& json, const Type& type, void* list, const std::string& jsonPath) const {
        type.list->resize(list, json.size());
        for (size_t i = 0; i < json.size(); ++i)
            StoreOrThrow(json[i], *type.element(), type.list->at(list, i),
                         jsonPath + "[" + std::to_string(i) + "]");
        return true;
    }

    bool StoreRecord(const Json& json, const Type& type, void* record, const std::string& jsonPath) const {
        for (const auto& [key, value] : json.items())
            if (const Field* field = type.record().FindField(key))
                StoreOrThrow(value, *field->type, field->In(record),
                             &json == &rootJson_ ? key : jsonPath + "." + key);
        return true;
    }

    [[noreturn]] void ThrowTypeError(const Json& json, const Type& type, const std::string& jsonPath) const {
        std::string line = std::to_string(LineOf(fileText_, rootJson_, json));
        std::string valueText = json.is_structured() ? "{…}" : json.dump();
        throw std::runtime_error(line + ": " + jsonPath + ": " + valueText + " (" + json.type_name() +
                                 ") is no " + type.name);
    }

    std::string_view fileText_;
    const Json rootJson_;
};

} // namespace

std::shared_ptr<LevelInfo> LevelInfo::Read(std::string_view text, std::string& errorText) {
    auto level = std::make_shared<LevelInfo>();
    try {
        LevelReader(text).Read(*level);
        return level;
    } catch (const std::exception& error) {
        errorText = error.what();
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
