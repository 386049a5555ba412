// JSON in and out for everything that describes its fields (Type.h): templates, data objects, stored records.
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

// Comments are allowed. Throws std::runtime_error, whose text begins with the line, when it is no JSON, or
// one that nests too deeply. All text from outside comes in here: copying, writing and reading follow each
// level on the stack.
Json ParseJson(std::string_view text);
void RefuseDeepJson(std::string_view text); // the same bound, for text that another library parses

// The line on which `value`, a part of the `root` parsed from `text`, begins; 0 when it isn't there.
int LineOf(std::string_view text, const Json& root, const Json& value);

// Colours that JSON may name instead of writing them out: the theme, {"paper": "#F3E9D2", …}. Returns what is
// wrong.
std::vector<std::string> DefineColors(std::string_view text);

class JsonReader {
  public:
    // Hears each thing that doesn't fit; `place` leads from the value read to it: "points[2].x". The field
    // keeps what it had, and the rest is read.
    std::function<void(const Json& value, const std::string& place, const std::string& what)> onFault;
    // Aims references; without it they stay as they are.
    std::function<void(const Json& value, const Type& type, void* field, const std::string& place)>
        onReference;
    bool unknownFieldsAreFaults = true; // and null ones

    void Read(const Json& json, const Type& type, void* value, const std::string& place = {}) const;
};

enum class EnumsAs { Names, Numbers };

// In one line; bytes that are no text are replaced.
std::string OneLine(const Json& json);

// References and events have no form outside their template and are written as null.
Json ToJson(const Type& type, const void* value, EnumsAs enums = EnumsAs::Names);

// Returns what was wrong, each with its line. Text from outside may hold fields that we don't know, or null
// for one that is left out: pass false.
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
