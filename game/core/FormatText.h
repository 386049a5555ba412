// Converts values to text, and fills the placeholders of a text: FormatText("{0} of {1}", 3, 5) gives "3 of
// 5". Never throws, because the texts come from language files. A placeholder without a value stays as it is.
#pragma once

#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

#include "game/core/DateTime.h"

namespace game {

std::string ToText(double value); // up to 15 digits, with "." in every locale
std::string ToText(float value);  // up to 7 digits
inline std::string ToText(bool value) {
    return value ? "True" : "False";
}
inline std::string ToText(char value) {
    return std::string(1, value);
}
inline std::string ToText(std::string_view value) {
    return std::string(value);
}
inline std::string ToText(const std::string& value) {
    return value;
}
inline std::string ToText(const char* value) {
    return value ? value : "";
}
inline std::string ToText(DateTime value) {
    return value.ToGeneralText();
}
template <std::integral T>
std::string ToText(T value) {
    return std::to_string(value);
}
template <class T>
    requires std::is_enum_v<T>
std::string ToText(T value) {
    return DescribeEnum(value).NameOf(static_cast<long long>(value));
}

// "{0}" becomes the value, "{0:D2}" an integer with at least two digits, and "{0:card|cards}" the first word
// if the value is 1, else the second.
std::string FillPlaceholders(std::string_view pattern, std::initializer_list<std::string> values);

template <class... A>
std::string FormatText(std::string_view pattern, const A&... values) {
    return FillPlaceholders(pattern, {ToText(values)...});
}

// Returns the number with thousands separators: 12,480.
std::string Grouped(int64_t number);

} // namespace game
