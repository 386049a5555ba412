// Reads and writes JSON for all types that describe their fields (see Type.h): templates, data objects,
// stored records.
//
//     Level level;
//     for (const std::string& fault : FromJson(text, level)) Log::Error("level 10001: " + fault);
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "engine/reflect/Type.h"

namespace engine {

using Json = nlohmann::ordered_json;

// Parses JSON, which may contain comments. If it is invalid or nested too deeply, throws std::runtime_error
// with a message that begins with the line number. Untrusted text must be parsed here, because copying,
// writing and reading recurse into each level and could overflow the stack.
Json ParseJson(std::string_view text);
void RefuseDeepJson(std::string_view text); // only checks the depth, for text that another library parses

// Returns the line on which `value` begins, or 0 if it isn't found. `value` must be a part of `root`, which
// was parsed from `text`.
int LineOf(std::string_view text, const Json& root, const Json& value);

// Defines the theme, {"paper": "#F3E9D2", …}: colours that JSON may use by name. Returns the mistakes in it,
// and throws like `ParseJson`.
std::vector<std::string> DefineColors(std::string_view text);

class JsonReader {
  public:
    // Called for each value that doesn't fit. `path` leads to it from the value that is read: "points[2].x".
    // The field keeps its old value, and the rest is read.
    std::function<void(const Json& value, const std::string& path, const std::string& message)> onFault;
    // Sets references. Without it, they keep their values.
    std::function<void(const Json& value, const Type& type, void* field, const std::string& path)>
        onReference;
    bool unknownFieldsAreFaults = true; // if false, fields that are null are ignored as well

    void Read(const Json& json, const Type& type, void* value, const std::string& path = {}) const;
};

enum class EnumsAs { Names, Numbers };

// Returns the JSON as one line. Replaces invalid UTF-8.
std::string OneLine(const Json& json);

// Writes references as null and leaves out events, because both only make sense in their template.
Json ToJson(const Type& type, const void* value, EnumsAs enums = EnumsAs::Names);

// Returns all mistakes, each with its line. Set `unknownFieldsAreFaults` to false for text from other
// programs: it may contain unknown fields, and null for missing ones.
std::vector<std::string> FromJson(std::string_view text, const Type& type, void* value,
                                  bool unknownFieldsAreFaults = true);
std::string ToJsonText(const Type& type, const void* value, int indent = -1, EnumsAs enums = EnumsAs::Names);

template <class T>
std::vector<std::string> FromJson(std::string_view text, T& value, bool unknownFieldsAreFaults = true) {
    return FromJson(text, TypeOf<T>(), &value, unknownFieldsAreFaults);
}
template <class T>
std::string ToJsonText(const T& value, int indent = -1, EnumsAs enums = EnumsAs::Names) {
    return ToJsonText(TypeOf<T>(), &value, indent, enums);
}

} // namespace engine
