// Custom properties of a model's node ("extras" in glTF), such as "walk_speed" or the light of a ground.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

class Extras : public Component {
  public:
    struct Entry {
        std::string name, text; // numbers are stored as text, too
        REFLECT(Entry, void, name, text)
    };
    std::vector<Entry> entries;

    bool Has(std::string_view name) const;
    std::string Text(std::string_view name, std::string_view fallback = {}) const;
    float Number(std::string_view name, float fallback = 0) const;
    Color ColorOf(std::string_view name, Color fallback = {}) const; // written "#RRGGBB"

    REFLECT(Extras, Component, entries)
};

} // namespace engine
