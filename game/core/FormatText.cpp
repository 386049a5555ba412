#include "game/core/FormatText.h"

#include <charconv>

#include <fmt/format.h>

namespace game {

std::string ToText(double value) {
    return fmt::format("{:.15g}", value);
}
std::string ToText(float value) {
    return fmt::format("{:.7g}", value);
}

std::string FillPlaces(std::string_view pattern, std::initializer_list<std::string> values) {
    std::string text;
    for (size_t at = 0; at < pattern.size();) {
        size_t open = pattern.find('{', at), close = pattern.find('}', open);
        text += pattern.substr(at, open == std::string_view::npos ? open : open - at);
        if (open == std::string_view::npos) break;
        if (close == std::string_view::npos) close = pattern.size() - 1;
        std::string_view place = pattern.substr(open, close + 1 - open);
        size_t index = 0, digits = 0;
        const char* end = place.data() + place.size();
        auto [behind, error] = std::from_chars(place.data() + 1, end, index);
        if (error == std::errc() && index < values.size() && (*behind == '}' || *behind == ':')) {
            const std::string& value = *(values.begin() + index);
            if (end - behind > 3 && behind[1] == 'D') std::from_chars(behind + 2, end, digits);
            size_t sign = !value.empty() && value[0] == '-';
            text += value.substr(0, sign);
            if (digits < 20 && value.size() - sign < digits) text.append(digits - (value.size() - sign), '0');
            text += value.substr(sign);
            at = close + 1;
        } else { // a brace of the text's own
            text += '{';
            at = open + 1;
        }
    }
    return text;
}

} // namespace game
