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

std::map<std::string, Color, std::less<>>& ThemeColors() {
    static std::map<std::string, Color, std::less<>> colors;
    return colors;
}

int LineNumberAt(std::string_view text, size_t offset) {
    return 1 + static_cast<int>(std::count(text.begin(), text.begin() + std::min(offset, text.size()), '\n'));
}

// Finds where a value is written in a text, by going through the text and the values parsed from it in
// parallel. The text must be valid JSON.
class ValueFinder {
  public:
    ValueFinder(std::string_view text, const Json& target) : text_(text), target_(&target) {}

    // Returns the offset at which the target value begins, or npos.
    size_t FindIn(const Json& value) {
        SkipSpace();
        if (&value == target_) return offset_;
        if (value.is_object() && Peek() == '{') {
            for (++offset_, SkipSpace(); Peek() != '}' && offset_ < text_.size(); SkipSpace()) {
                size_t keyStart = offset_;
                SkipString();
                std::string key = Json::parse(text_.substr(keyStart, offset_ - keyStart)).get<std::string>();
                for (SkipSpace(); Peek() == ':'; SkipSpace()) ++offset_;
                if (size_t found = FindIn(value.at(key)); found != std::string_view::npos) return found;
                SkipSpace();
                if (Peek() == ',') ++offset_;
            }
            ++offset_;
        } else if (value.is_array() && Peek() == '[') {
            ++offset_;
            for (const Json& element : value) {
                if (size_t found = FindIn(element); found != std::string_view::npos) return found;
                SkipSpace();
                if (Peek() == ',') ++offset_;
            }
            SkipSpace();
            ++offset_;
        } else if (Peek() == '"') {
            SkipString();
        } else {
            offset_ = std::min(text_.find_first_of(",]} \t\r\n/", offset_), text_.size());
        }
        return std::string_view::npos;
    }

  private:
    char Peek() const { return offset_ < text_.size() ? text_[offset_] : '\0'; }
    void SkipSpace() {
        while (offset_ < text_.size()) {
            if (std::isspace(static_cast<unsigned char>(text_[offset_])))
                ++offset_;
            else if (text_.substr(offset_, 2) == "//")
                offset_ = std::min(text_.find('\n', offset_), text_.size());
            else if (text_.substr(offset_, 2) == "/*")
                offset_ = std::min(text_.find("*/", offset_), text_.size() - 2) + 2;
            else
                return;
        }
    }
    void SkipString() {
        for (++offset_; offset_ < text_.size() && text_[offset_] != '"'; ++offset_)
            if (text_[offset_] == '\\') ++offset_;
        ++offset_;
    }

    std::string_view text_;
    const Json* target_;
    size_t offset_ = 0;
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
bool ReadInteger(const Json& json, const Type& type, void* value) {
    if (json.is_number_float()) {
        double number = json.get<double>();
        if (number != std::floor(number) || std::abs(number) > 9e15) return false;
        return ReadInteger(Json(static_cast<int64_t>(number)), type, value);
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
Json NumberToJson(float number) {
    if (!std::isfinite(number)) return 0;
    char digits[32];
    auto end = std::to_chars(digits, digits + sizeof digits, number).ptr;
    double doubleValue = 0;
    std::from_chars(digits, end, doubleValue);
    return doubleValue;
}

Json NumbersToJson(const float* numbers, size_t count) {
    Json list = Json::array();
    for (size_t i = 0; i < count; ++i) list.push_back(NumberToJson(numbers[i]));
    return list;
}

// The path to a value. Only made into text when a message needs it.
struct JsonPath {
    const std::string& prefix;
    const JsonPath* parent = nullptr;
    const std::string* fieldName = nullptr;
    size_t elementIndex = 0;

    std::string Text() const {
        if (!parent) return prefix;
        std::string text = parent->Text();
        if (!fieldName) return text + "[" + std::to_string(elementIndex) + "]";
        return text.empty() ? *fieldName : text + "." + *fieldName;
    }
};

const char* ExpectedFormat(const Type& type) {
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
    constexpr int kMaxDepth = 256;
    int depth = 0;
    for (size_t offset = 0; offset < text.size(); ++offset) {
        char letter = text[offset];
        if (letter == '"') {
            for (++offset; offset < text.size() && text[offset] != '"'; ++offset)
                if (text[offset] == '\\') ++offset;
        } else if (letter == '/') { // outside of strings, only comments have it
            bool isLineComment = text.substr(offset, 2) == "//";
            offset = std::min(text.find(isLineComment ? "\n" : "*/", offset + 2), text.size());
            if (!isLineComment) ++offset;
        } else if (letter == '[' || letter == '{') {
            if (++depth > kMaxDepth)
                throw std::runtime_error(std::to_string(LineNumberAt(text, offset)) +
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
        std::string message = error.what();
        if (size_t columnWordStart = message.find("column"); columnWordStart != std::string::npos)
            if (size_t colon = message.find(": ", columnWordStart); colon != std::string::npos)
                message = message.substr(colon + 2);
        throw std::runtime_error(std::to_string(LineNumberAt(text, error.byte ? error.byte - 1 : 0)) + ": " +
                                 message);
    } catch (const Json::out_of_range& error) { // its message ends with "number overflow parsing '1e999'"
        const std::string message = error.what();
        const size_t numberStart = std::min(message.find('\''), message.size() - 1) + 1;
        const std::string number = message.substr(numberStart, message.rfind('\'') - numberStart);
        throw std::runtime_error(
            std::to_string(LineNumberAt(text, std::min(text.find(number), text.size()))) + ": the number " +
            number + " is too large");
    }
}

int LineOf(std::string_view text, const Json& root, const Json& value) {
    size_t offset = ValueFinder(text, value).FindIn(root);
    return offset == std::string_view::npos ? 0 : LineNumberAt(text, offset);
}

std::vector<std::string> DefineColors(std::string_view text) {
    std::vector<std::string> faults;
    const Json json = ParseJson(text);
    JsonReader reader;
    for (const auto& [name, value] : json.items()) {
        reader.onFault = [&](const Json& badValue, const std::string&, const std::string& message) {
            faults.push_back(std::to_string(LineOf(text, json, badValue)) + ": " + name + ": " + message);
        };
        Color color;
        reader.Read(value, TypeOf<Color>(), &color);
        ThemeColors()[name] = color;
    }
    return faults;
}

namespace {

// Stores the value if `isValid` is true, and returns `isValid`.
template <class T>
bool StoreIfValid(const Json& json, bool isValid, void* value) {
    if (isValid) *static_cast<T*>(value) = json.get<T>();
    return isValid;
}

void ReadValue(const JsonReader& reader, const Json& json, const Type& type, void* value,
               const JsonPath& path) {
    auto reportFault = [&](const Json& badValue, const JsonPath& badPath, const std::string& message) {
        if (reader.onFault) reader.onFault(badValue, badPath.Text(), message);
    };
    bool isValid = false;
    switch (type.kind) {
    case Type::Kind::Bool: isValid = StoreIfValid<bool>(json, json.is_boolean(), value); break;
    case Type::Kind::Int32:
    case Type::Kind::UInt32:
    case Type::Kind::Int64:
    case Type::Kind::UInt64: isValid = ReadInteger(json, type, value); break;
    case Type::Kind::Enum: {
        long long enumValue = 0;
        if (json.is_string() && !type.enumeration->Find(json.get_ref<const std::string&>(), enumValue))
            return reportFault(json, path, type.name + " has no " + json.get<std::string>());
        if (json.is_string())
            type.SetInteger(value, enumValue);
        else if (!ReadInteger(json, type, value))
            return reportFault(json, path, "needs a name of " + type.name);
        return;
    }
    case Type::Kind::Single: isValid = StoreIfValid<float>(json, FitsFloat(json), value); break;
    case Type::Kind::Double: isValid = StoreIfValid<double>(json, json.is_number(), value); break;
    case Type::Kind::Text: isValid = StoreIfValid<std::string>(json, json.is_string(), value); break;
    case Type::Kind::Vector2: isValid = ReadNumbers(json, &static_cast<Vector2*>(value)->x, 2); break;
    case Type::Kind::Vector3: isValid = ReadNumbers(json, &static_cast<Vector3*>(value)->x, 3); break;
    case Type::Kind::Vector4: isValid = ReadNumbers(json, &static_cast<Vector4*>(value)->x, 4); break;
    case Type::Kind::Quaternion: {
        Vector3 angles;
        Vector4 quaternionParts;
        if (ReadNumbers(json, &angles.x, 3))
            *static_cast<Quaternion*>(value) = FromEuler(angles);
        else if (ReadNumbers(json, &quaternionParts.x, 4))
            *static_cast<Quaternion*>(value) = Normalized(
                Quaternion(quaternionParts.w, quaternionParts.x, quaternionParts.y, quaternionParts.z));
        else
            break;
        return;
    }
    case Type::Kind::Color: {
        auto& color = *static_cast<Color*>(value);
        float channels[4];
        if (json.is_string()) {
            const auto& colorText = json.get_ref<const std::string&>();
            auto themeColor = ThemeColors().find(colorText);
            isValid = themeColor != ThemeColors().end() ||
                      (colorText.starts_with('#') && ParseColor(colorText.c_str(), color));
            if (themeColor != ThemeColors().end()) color = themeColor->second;
        } else if ((isValid = ReadNumbers(json, channels, 4))) {
            color = {channels[0], channels[1], channels[2], channels[3]};
        }
        break;
    }
    case Type::Kind::List: {
        if (!json.is_array()) break;
        type.list->resize(value, 0);
        type.list->resize(value, json.size());
        for (size_t i = 0; i < json.size(); ++i)
            ReadValue(reader, json[i], *type.element(), type.list->at(value, i),
                      {path.prefix, &path, nullptr, i});
        return;
    }
    case Type::Kind::Record: {
        if (!json.is_object()) break;
        const RecordType& recordType = type.record();
        for (const auto& [name, fieldJson] : json.get_ref<const Json::object_t&>()) {
            // Other programs write null for missing values.
            if (fieldJson.is_null() && !reader.unknownFieldsAreFaults) continue;
            const JsonPath fieldPath{path.prefix, &path, &name};
            if (const Field* field = recordType.FindField(name))
                ReadValue(reader, fieldJson, *field->type, field->In(value), fieldPath);
            else if (reader.unknownFieldsAreFaults)
                reportFault(fieldJson, fieldPath, type.name + " has no such field");
        }
        return;
    }
    case Type::Kind::Written: {
        std::string text = json.is_string() ? json.get<std::string>() : "";
        if (!json.is_string() && !json.is_null())
            return reportFault(json, path, "needs the text of a " + type.name);
        if (!type.text->parse(value, text))
            reportFault(json, path, "there is no " + type.name + " \"" + text + "\"");
        return;
    }
    case Type::Kind::Reference:
        if (reader.onReference) reader.onReference(json, type, value, path.Text());
        return;
    case Type::Kind::Event: return;
    }
    if (!isValid) reportFault(json, path, std::string("needs ") + ExpectedFormat(type));
}

} // namespace

void JsonReader::Read(const Json& json, const Type& type, void* value, const std::string& path) const {
    ReadValue(*this, json, type, value, {path});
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
    case Type::Kind::Single: return NumberToJson(*static_cast<const float*>(value));
    case Type::Kind::Double: return *static_cast<const double*>(value);
    case Type::Kind::Text: return *static_cast<const std::string*>(value);
    case Type::Kind::Vector2: return NumbersToJson(&static_cast<const Vector2*>(value)->x, 2);
    case Type::Kind::Vector3: return NumbersToJson(&static_cast<const Vector3*>(value)->x, 3);
    case Type::Kind::Vector4: return NumbersToJson(&static_cast<const Vector4*>(value)->x, 4);
    case Type::Kind::Quaternion: {
        const auto& rotation = *static_cast<const Quaternion*>(value);
        const float quaternionParts[] = {rotation.x, rotation.y, rotation.z, rotation.w};
        return NumbersToJson(quaternionParts, 4);
    }
    case Type::Kind::Color: return NumbersToJson(&static_cast<const Color*>(value)->r, 4);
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
        reader.onFault = [&](const Json& badValue, const std::string& path, const std::string& message) {
            faults.push_back(std::to_string(LineOf(text, json, badValue)) + ": " +
                             (path.empty() ? "" : path + ": ") + message);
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
