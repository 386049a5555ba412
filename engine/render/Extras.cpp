#include "engine/render/Extras.h"

#include <charconv>

namespace engine {

REGISTER_COMPONENT(Extras)

bool Extras::Has(std::string_view name) const {
    for (const Entry& entry : entries)
        if (entry.name == name) return true;
    return false;
}

std::string Extras::Text(std::string_view name, std::string_view fallback) const {
    for (const Entry& entry : entries)
        if (entry.name == name) return entry.text;
    return std::string(fallback);
}

float Extras::Number(std::string_view name, float fallback) const {
    std::string text = Text(name);
    float number = fallback;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

Color Extras::ColorOf(std::string_view name, Color fallback) const {
    Color color = fallback;
    ParseColor(Text(name).c_str(), color);
    return color;
}

} // namespace engine
