#include "engine/render/Extras.h"

#include <charconv>

namespace engine {

REGISTER_COMPONENT(Extras)

bool Extras::Has(std::string_view name) const {
    for (const Entry& entry : entries)
        if (entry.name == name) return true;
    return false;
}

std::string Extras::Text(std::string_view name, std::string_view otherwise) const {
    for (const Entry& entry : entries)
        if (entry.name == name) return entry.text;
    return std::string(otherwise);
}

float Extras::Number(std::string_view name, float otherwise) const {
    std::string text = Text(name);
    float number = otherwise;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

Color Extras::ColorOf(std::string_view name, Color otherwise) const {
    ParseColor(Text(name).c_str(), otherwise);
    return otherwise;
}

} // namespace engine
