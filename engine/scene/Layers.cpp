#include "engine/scene/Layers.h"

#include <array>

namespace engine {

namespace {
std::array<std::string, 32>& LayerNames() {
    static std::array<std::string, 32> names{"Default", "TransparentFX", "Ignore Raycast", "", "Water", "UI"};
    return names;
}
} // namespace

void Layers::Define(int index, std::string_view name) {
    LayerNames().at(static_cast<size_t>(index)) = name;
}

int Layers::Index(std::string_view name) {
    for (int i = 0; i < 32; ++i)
        if (!name.empty() && LayerNames()[static_cast<size_t>(i)] == name) return i;
    return -1;
}

const std::string& Layers::Name(int index) {
    return LayerNames().at(static_cast<size_t>(index));
}

uint32_t Layers::Mask(std::initializer_list<std::string_view> names) {
    uint32_t mask = 0;
    for (std::string_view name : names)
        if (int index = Index(name); index >= 0) mask |= 1u << index;
    return mask;
}

} // namespace engine
