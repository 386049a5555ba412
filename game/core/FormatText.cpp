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
static std::string PadWithZeros(std::string value, size_t minDigits) {
    size_t signLength = value.starts_with('-');
    if (value.size() - signLength < minDigits)
        value.insert(signLength, minDigits - (value.size() - signLength), '0');
    return value;
}

// Returns the text for the placeholder "0", "0:D2" or "0:one|many". Returns nullopt if it isn't a placeholder
// or has no value.
static std::optional<std::string> PlaceholderText(std::string_view placeholder,
                                                  std::initializer_list<std::string> values) {
    constexpr size_t kMaxDigits = 19;
    const char* placeholderEnd = placeholder.data() + placeholder.size();
    size_t valueIndex = 0, minDigits = 0;
    auto [indexEnd, error] = std::from_chars(placeholder.data(), placeholderEnd, valueIndex);
    if (error != std::errc() || valueIndex >= values.size() ||
        (indexEnd != placeholderEnd && *indexEnd != ':'))
        return {};
    const std::string& value = *(values.begin() + valueIndex);
    const std::string_view format(indexEnd == placeholderEnd ? placeholderEnd : indexEnd + 1, placeholderEnd);
    if (size_t barIndex = format.find('|'); barIndex != format.npos)
        return std::string(value == "1" ? format.substr(0, barIndex) : format.substr(barIndex + 1));
    if (format.size() > 1 && format[0] == 'D') std::from_chars(format.data() + 1, placeholderEnd, minDigits);
    return PadWithZeros(value, std::min(minDigits, kMaxDigits));
}

std::string FillPlaceholders(std::string_view pattern, std::initializer_list<std::string> values) {
    std::string text;
    for (size_t position = 0; position < pattern.size();) {
        size_t closingBrace = pattern[position] == '{' ? pattern.find('}', position) : std::string_view::npos;
        std::optional<std::string> value;
        if (closingBrace != std::string_view::npos)
            value = PlaceholderText(pattern.substr(position + 1, closingBrace - position - 1), values);
        text += value ? *value : std::string(1, pattern[position]);
        position = value ? closingBrace + 1 : position + 1;
    }
    return text;
}

std::string Grouped(int64_t number) {
    std::string text = std::to_string(number);
    const size_t firstDigit = number < 0 ? 1 : 0;
    for (size_t commaPosition = text.size(); commaPosition > firstDigit + 3;)
        text.insert(commaPosition -= 3, ",");
    return text;
}

} // namespace game
