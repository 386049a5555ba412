#include "game/core/FormatText.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include <fmt/format.h>

namespace game {

std::string ToText(double value) {
    return fmt::format("{:.15g}", value);
}
std::string ToText(float value) {
    return fmt::format("{:.7g}", value);
}

// "-7" with three digits is "-007".
static std::string WithDigits(std::string value, size_t digits) {
    size_t sign = value.starts_with('-');
    if (value.size() - sign < digits) value.insert(sign, digits - (value.size() - sign), '0');
    return value;
}

// Returns the text for the placeholder "0", "0:D2" or "0:one|many". Returns nullopt if it isn't a placeholder
// or has no value.
static std::optional<std::string> Fill(std::string_view placeholder,
                                       std::initializer_list<std::string> values) {
    constexpr size_t kMostDigits = 19;
    const char* end = placeholder.data() + placeholder.size();
    size_t index = 0, digits = 0;
    auto [behind, error] = std::from_chars(placeholder.data(), end, index);
    if (error != std::errc() || index >= values.size() || (behind != end && *behind != ':')) return {};
    const std::string& value = *(values.begin() + index);
    const std::string_view form(behind == end ? end : behind + 1, end);
    if (size_t bar = form.find('|'); bar != form.npos)
        return std::string(value == "1" ? form.substr(0, bar) : form.substr(bar + 1));
    if (form.size() > 1 && form[0] == 'D') std::from_chars(form.data() + 1, end, digits);
    return WithDigits(value, std::min(digits, kMostDigits));
}

std::string FillPlaceholders(std::string_view pattern, std::initializer_list<std::string> values) {
    std::string text;
    for (size_t at = 0; at < pattern.size();) {
        size_t close = pattern[at] == '{' ? pattern.find('}', at) : std::string_view::npos;
        std::optional<std::string> value;
        if (close != std::string_view::npos) value = Fill(pattern.substr(at + 1, close - at - 1), values);
        text += value ? *value : std::string(1, pattern[at]);
        at = value ? close + 1 : at + 1;
    }
    return text;
}

std::string Grouped(int64_t number) {
    std::string text = std::to_string(number);
    const size_t first = number < 0 ? 1 : 0; // index of the first digit
    for (size_t comma = text.size(); comma > first + 3;) text.insert(comma -= 3, ",");
    return text;
}

} // namespace game
