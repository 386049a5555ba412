#include "engine/render/Renderer.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/render/Painter.h"

namespace engine {

std::shared_ptr<Material> Renderer::SharedMaterial(size_t index) const {
    return materials.empty() ? nullptr : materials[std::min(index, materials.size() - 1)];
}

std::shared_ptr<Material> Renderer::OwnMaterial(size_t index) {
    if (materials.empty()) return nullptr;
    index = std::min(index, materials.size() - 1);
    ownMaterials_.resize(materials.size());
    // `ownMaterials_` may be outdated: another material has been set, or the object has been copied.
    if (materials[index] && ownMaterials_[index] != materials[index])
        ownMaterials_[index] = materials[index] = std::make_shared<Material>(*materials[index]);
    return materials[index];
}

std::vector<std::shared_ptr<Material>> Renderer::OwnMaterials() {
    for (size_t i = 0; i < materials.size(); ++i) OwnMaterial(i);
    return materials;
}

void Renderer::SetMaterial(std::shared_ptr<Material> material, size_t index) {
    if (index >= materials.size()) materials.resize(index + 1);
    materials[index] = std::move(material);
}

bool Renderer::WasSeen() const {
    return lastSeenFrame_ >= 0 && lastSeenFrame_ >= Time::frame - 1;
}

void Renderer::OnEnabled() {
    Painter::Current().Add(this);
}
void Renderer::OnDisabled() {
    Painter::Current().Remove(this);
}

} // namespace engine
