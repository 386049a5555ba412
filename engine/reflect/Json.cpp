#include "engine/reflect/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <map>
#include <stdexcept>

#include <nlohmann/json.hpp>

namespace engine {

namespace {

std::map<std::string, Color, std::less<>>& Colors() {
    static std::map<std::string, Color, std::less<>> colors;
    return colors;
}

int LineAt(std::string_view text, size_t offset) {
    return 1 + static_cast<int>(std::count(text.begin(), text.begin() + std::min(offset, text.size()), '\n'));
}

// Finds where a value is written in a text, by going through the text and the values parsed from it in
// parallel. The text must be valid JSON.
class ValueFinder {
  public:
    ValueFinder(std::string_view text, const Json& wanted) : text_(text), wanted_(&wanted) {}

    // Returns the offset at which the wanted value begins, or npos.
    size_t Find(const Json& value) {
        Skip();
        if (&value == wanted_) return at_;
        if (value.is_object() && Peek() == '{') {
            for (++at_, Skip(); Peek() != '}' && at_ < text_.size(); Skip()) {
                size_t from = at_;
                SkipText();
                std::string key = Json::parse(text_.substr(from, at_ - from)).get<std::string>();
                for (Skip(); Peek() == ':'; Skip()) ++at_;
                if (size_t found = Find(value.at(key)); found != std::string_view::npos) return found;
                Skip();
                if (Peek() == ',') ++at_;
            }
            ++at_;
        } else if (value.is_array() && Peek() == '[') {
            ++at_;
            for (const Json& element : value) {
                if (size_t found = Find(element); found != std::string_view::npos) return found;
                Skip();
                if (Peek() == ',') ++at_;
            }
            Skip();
            ++at_;
        } else if (Peek() == '"') {
            SkipText();
        } else {
            at_ = std::min(text_.find_first_of(",]} \t\r\n/", at_), text_.size());
        }
        return std::string_view::npos;
    }

  private:
    char Peek() const { return at_ < text_.size() ? text_[at_] : '\0'; }
    void Skip() {
        while (at_ < text_.size()) {
            if (std::isspace(static_cast<unsigned char>(text_[at_])))
                ++at_;
            else if (text_.substr(at_, 2) == "//")
                at_ = std::min(text_.find('\n', at_), text_.size());
            else if (text_.substr(at_, 2) == "/*")
                at_ = std::min(text_.find("*/", at_), text_.size() - 2) + 2;
            else
                return;
        }
    }
    void SkipText() {
        for (++at_; at_ < text_.size() && text_[at_] != '"'; ++at_)
            if (text_[at_] == '\\') ++at_;
        ++at_;
    }

    std::string_view text_;
    const Json* wanted_;
    size_t at_ = 0;
};

bool FitsFloat(const Json& json) { // 1e39 would become infinite
    return json.is_number() && std::isfinite(json.get<float>());
}

bool ReadNumbers(const Json& json, float* numbers, size_t count) {
    if (!json.is_array() || json.size() != count) return false;
    for (const Json& number : json)
        if (!FitsFloat(number)) return false;
    for (size_t i = 0; i < count; ++i) numbers[i] = json[i].get<float>();
    return true;
}

// Reads a whole number. Returns false if the JSON isn't one, or if it doesn't fit into the type.
bool ReadWhole(const Json& json, const Type& type, void* value) {
    if (json.is_number_float()) {
        double number = json.get<double>();
        if (number != std::floor(number) || std::abs(number) > 9e15) return false;
        return ReadWhole(Json(static_cast<int64_t>(number)), type, value);
    }
    if (!json.is_number_integer()) return false;
    if (type.kind == Type::Kind::UInt64 && json.is_number_unsigned()) {
        *static_cast<uint64_t*>(value) = json.get<uint64_t>();
        return true;
    }
    if (json.is_number_unsigned() && json.get<uint64_t>() > uint64_t(std::numeric_limits<int64_t>::max()))
        return false;
    auto number = json.get<int64_t>();
    bool isUnsigned = type.kind == Type::Kind::UInt32 || type.kind == Type::Kind::UInt64;
    if (isUnsigned && number < 0) return false;
    if (type.kind == Type::Kind::UInt32 && number > std::numeric_limits<uint32_t>::max()) return false;
    if ((type.kind == Type::Kind::Int32 || type.kind == Type::Kind::Enum) &&
        (number < std::numeric_limits<int32_t>::min() || number > std::numeric_limits<int32_t>::max()))
        return false;
    type.SetInteger(value, number);
    return true;
}

// Returns the double that is written with the same digits as the float, so that 0.1f becomes 0.1.
Json ShortNumber(float number) {
    if (!std::isfinite(number)) return 0;
    char text[32];
    auto end = std::to_chars(text, text + sizeof text, number).ptr;
    double wide = 0;
    std::from_chars(text, end, wide);
    return wide;
}

Json ShortList(const float* numbers, size_t count) {
    Json list = Json::array();
    for (size_t i = 0; i < count; ++i) list.push_back(ShortNumber(numbers[i]));
    return list;
}

// The path to a value. Only made into text when a message needs it.
struct JsonPath {
    const std::string& start;
    const JsonPath* above = nullptr;
    const std::string* field = nullptr;
    size_t index = 0;

    std::string Text() const {
        if (!above) return start;
        std::string text = above->Text();
        if (!field) return text + "[" + std::to_string(index) + "]";
        return text.empty() ? *field : text + "." + *field;
    }
};

const char* Expected(const Type& type) {
    switch (type.kind) {
    case Type::Kind::Bool: return "true or false";
    case Type::Kind::Int32:
    case Type::Kind::UInt32:
    case Type::Kind::Int64:
    case Type::Kind::UInt64: return "a whole number that fits";
    case Type::Kind::Single:
    case Type::Kind::Double: return "a number";
    case Type::Kind::Text: return "a text";
    case Type::Kind::Vector2: return "[x, y]";
    case Type::Kind::Vector3: return "[x, y, z]";
    case Type::Kind::Vector4: return "[x, y, z, w]";
    case Type::Kind::Quaternion: return "[pitch, yaw, roll]";
    case Type::Kind::Color: return "a colour: \"#RRGGBB\", \"#RRGGBBAA\" or a name of the theme";
    case Type::Kind::List: return "a list";
    case Type::Kind::Record: return "fields in { }";
    default: return "something else";
    }
}

} // namespace

void RefuseDeepJson(std::string_view text) {
    constexpr int kDeepest = 256;
    int depth = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        char letter = text[at];
        if (letter == '"') {
            for (++at; at < text.size() && text[at] != '"'; ++at)
                if (text[at] == '\\') ++at;
        } else if (letter == '/') { // outside of strings, only comments have it
            bool line = text.substr(at, 2) == "//";
            at = std::min(text.find(line ? "\n" : "*/", at + 2), text.size());
            if (!line) ++at;
        } else if (letter == '[' || letter == '{') {
            if (++depth > kDeepest)
                throw std::runtime_error(std::to_string(LineAt(text, at)) +
                                         ": the JSON is nested too deeply");
        } else if (letter == ']' || letter == '}') {
            --depth;
        }
    }
}

Json ParseJson(std::string_view text) {
    RefuseDeepJson(text);
    try {
        return Json::parse(text, nullptr, true, true);
    } catch (const Json::parse_error& error) {
        std::string what = error.what();
        if (size_t colon = what.find("column"); colon != std::string::npos)
            if (size_t end = what.find(": ", colon); end != std::string::npos) what = what.substr(end + 2);
        throw std::runtime_error(std::to_string(LineAt(text, error.byte ? error.byte - 1 : 0)) + ": " + what);
    } catch (const Json::out_of_range& error) { // its message ends with "number overflow parsing '1e999'"
        const std::string what = error.what();
        const size_t from = std::min(what.find('\''), what.size() - 1) + 1;
        const std::string number = what.substr(from, what.rfind('\'') - from);
        throw std::runtime_error(std::to_string(LineAt(text, std::min(text.find(number), text.size()))) +
                                 ": the number " + number + " is too large");
    }
}

int LineOf(std::string_view text, const Json& root, const Json& value) {
    size_t offset = ValueFinder(text, value).Find(root);
    return offset == std::string_view::npos ? 0 : LineAt(text, offset);
}

std::vector<std::string> DefineColors(std::string_view text) {
    std::vector<std::string> faults;
    const Json json = ParseJson(text);
    JsonReader reader;
    for (const auto& [name, value] : json.items()) {
        reader.onFault = [&](const Json& at, const std::string&, const std::string& what) {
            faults.push_back(std::to_string(LineOf(text, json, at)) + ": " + name + ": " + what);
        };
        Color color;
        reader.Read(value, TypeOf<Color>(), &color);
        Colors()[name] = color;
    }
    return faults;
}

namespace {

// Stores the value if `fits` is true, and returns `fits`.
template <class T>
bool Store(const Json& json, bool fits, void* value) {
    if (fits) *static_cast<T*>(value) = json.get<T>();
    return fits;
}

void ReadPart(const JsonReader& reader, const Json& json, const Type& type, void* value,
              const JsonPath& path) {
    auto complain = [&](const Json& at, const JsonPath& place, const std::string& what) {
        if (reader.onFault) reader.onFault(at, place.Text(), what);
    };
    bool fits = false;
    switch (type.kind) {
    case Type::Kind::Bool: fits = Store<bool>(json, json.is_boolean(), value); break;
    case Type::Kind::Int32:
    case Type::Kind::UInt32:
    case Type::Kind::Int64:
    case Type::Kind::UInt64: fits = ReadWhole(json, type, value); break;
    case Type::Kind::Enum: {
        long long number = 0;
        if (json.is_string() && !type.enumeration->Find(json.get_ref<const std::string&>(), number))
            return complain(json, path, type.name + " has no " + json.get<std::string>());
        if (json.is_string())
            type.SetInteger(value, number);
        else if (!ReadWhole(json, type, value))
            return complain(json, path, "needs a name of " + type.name);
        return;
    }
    case Type::Kind::Single: fits = Store<float>(json, FitsFloat(json), value); break;
    case Type::Kind::Double: fits = Store<double>(json, json.is_number(), value); break;
    case Type::Kind::Text: fits = Store<std::string>(json, json.is_string(), value); break;
    case Type::Kind::Vector2: fits = ReadNumbers(json, &static_cast<Vector2*>(value)->x, 2); break;
    case Type::Kind::Vector3: fits = ReadNumbers(json, &static_cast<Vector3*>(value)->x, 3); break;
    case Type::Kind::Vector4: fits = ReadNumbers(json, &static_cast<Vector4*>(value)->x, 4); break;
    case Type::Kind::Quaternion: {
        Vector3 angles;
        Vector4 parts;
        if (ReadNumbers(json, &angles.x, 3))
            *static_cast<Quaternion*>(value) = FromEuler(angles);
        else if (ReadNumbers(json, &parts.x, 4))
            *static_cast<Quaternion*>(value) = Normalized(Quaternion(parts.w, parts.x, parts.y, parts.z));
        else
            break;
        return;
    }
    case Type::Kind::Color: {
        auto& color = *static_cast<Color*>(value);
        float parts[4];
        if (json.is_string()) {
            const auto& text = json.get_ref<const std::string&>();
            auto named = Colors().find(text);
            fits = named != Colors().end() || (text.starts_with('#') && ParseColor(text.c_str(), color));
            if (named != Colors().end()) color = named->second;
        } else if ((fits = ReadNumbers(json, parts, 4))) {
            color = {parts[0], parts[1], parts[2], parts[3]};
        }
        break;
    }
    case Type::Kind::List: {
        if (!json.is_array()) break;
        type.list->resize(value, 0);
        type.list->resize(value, json.size());
        for (size_t i = 0; i < json.size(); ++i)
            ReadPart(reader, json[i], *type.element(), type.list->at(value, i),
                     {path.start, &path, nullptr, i});
        return;
    }
    case Type::Kind::Record: {
        if (!json.is_object()) break;
        const RecordType& record = type.record();
        for (const auto& [name, part] : json.get_ref<const Json::object_t&>()) {
            // Other programs write null for missing values.
            if (part.is_null() && !reader.unknownFieldsAreFaults) continue;
            const JsonPath fieldPath{path.start, &path, &name};
            if (const Field* field = record.FindField(name))
                ReadPart(reader, part, *field->type, field->In(value), fieldPath);
            else if (reader.unknownFieldsAreFaults)
                complain(part, fieldPath, type.name + " has no such field");
        }
        return;
    }
    case Type::Kind::Written: {
        std::string text = json.is_string() ? json.get<std::string>() : "";
        if (!json.is_string() && !json.is_null())
            return complain(json, path, "needs the text of a " + type.name);
        if (!type.text->parse(value, text))
            complain(json, path, "there is no " + type.name + " \"" + text + "\"");
        return;
    }
    case Type::Kind::Reference:
        if (reader.onReference) reader.onReference(json, type, value, path.Text());
        return;
    case Type::Kind::Event: return;
    }
    if (!fits) complain(json, path, std::string("needs ") + Expected(type));
}

} // namespace

void JsonReader::Read(const Json& json, const Type& type, void* value, const std::string& place) const {
    ReadPart(*this, json, type, value, {place});
}

Json ToJson(const Type& type, const void* value, EnumsAs enums) {
    switch (type.kind) {
    case Type::Kind::Bool: return *static_cast<const bool*>(value);
    case Type::Kind::Enum:
        if (enums == EnumsAs::Names) return type.enumeration->NameOf(type.Integer(value));
        return type.Integer(value);
    case Type::Kind::Int32:
    case Type::Kind::UInt32:
    case Type::Kind::Int64: return type.Integer(value);
    case Type::Kind::UInt64: return *static_cast<const uint64_t*>(value);
    case Type::Kind::Single: return ShortNumber(*static_cast<const float*>(value));
    case Type::Kind::Double: return *static_cast<const double*>(value);
    case Type::Kind::Text: return *static_cast<const std::string*>(value);
    case Type::Kind::Vector2: return ShortList(&static_cast<const Vector2*>(value)->x, 2);
    case Type::Kind::Vector3: return ShortList(&static_cast<const Vector3*>(value)->x, 3);
    case Type::Kind::Vector4: return ShortList(&static_cast<const Vector4*>(value)->x, 4);
    case Type::Kind::Quaternion: {
        const auto& rotation = *static_cast<const Quaternion*>(value);
        const float parts[] = {rotation.x, rotation.y, rotation.z, rotation.w};
        return ShortList(parts, 4);
    }
    case Type::Kind::Color: return ShortList(&static_cast<const Color*>(value)->r, 4);
    case Type::Kind::List: {
        Json list = Json::array();
        for (size_t i = 0; i < type.list->size(value); ++i)
            list.push_back(ToJson(*type.element(), type.list->at(const_cast<void*>(value), i), enums));
        return list;
    }
    case Type::Kind::Record: {
        Json fields = Json::object();
        for (const Field& field : type.record().fields)
            if (field.type->kind != Type::Kind::Event)
                fields[field.name] = ToJson(*field.type, field.In(value), enums);
        return fields;
    }
    case Type::Kind::Written: return type.text->print(value);
    case Type::Kind::Reference:
    case Type::Kind::Event: return nullptr;
    }
    return nullptr;
}

std::vector<std::string> FromJson(std::string_view text, const Type& type, void* value,
                                  bool unknownFieldsAreFaults) {
    std::vector<std::string> faults;
    try {
        const Json json = ParseJson(text);
        JsonReader reader;
        reader.unknownFieldsAreFaults = unknownFieldsAreFaults;
        reader.onFault = [&](const Json& at, const std::string& place, const std::string& what) {
            faults.push_back(std::to_string(LineOf(text, json, at)) + ": " +
                             (place.empty() ? "" : place + ": ") + what);
        };
        reader.Read(json, type, value);
    } catch (const std::runtime_error& error) {
        faults.push_back(error.what());
    }
    return faults;
}

std::string OneLine(const Json& json) {
    return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

std::string ToJsonText(const Type& type, const void* value, int indent, EnumsAs enums) {
    return ToJson(type, value, enums).dump(indent, ' ', false, Json::error_handler_t::replace);
}

} // namespace engine
