#include "engine/render/DrawList.h"

#include <algorithm>
#include <tuple>

#include "engine/render/Renderer.h"
#include "engine/render/models/MeshBuffers.h"

namespace engine {

namespace {
enum Pass { Opaque, Background, Transparent, Overlay };

Pass PassOf(const DrawList::Item& item) {
    if (item.kind == Shaders::Sky) return Background;
    if (item.kind == Shaders::Ghost) return Overlay;
    return item.IsSolid() ? Opaque : Transparent;
}
} // namespace

void DrawList::Add(const Renderer& renderer, const Mesh& mesh, const Matrix4& localToWorld,
                   const std::vector<Matrix4>* pose) {
    VertexBuffer& buffer = MeshBuffers::Of(mesh).buffer;
    Bounds bounds = renderer.WorldBounds();
    float distance = glm::length(bounds.Centre() - sight.eye);
    if (mesh.parts.empty()) {
        if (auto material = renderer.SharedMaterial())
            Add(buffer, 0, static_cast<uint32_t>(mesh.indices.size()), *material, localToWorld, distance,
                pose);
        return;
    }
    for (size_t i = 0; i < mesh.parts.size(); ++i)
        if (auto material = renderer.SharedMaterial(i))
            Add(buffer, mesh.parts[i].firstIndex, mesh.parts[i].indexCount, *material, localToWorld, distance,
                pose);
}

void DrawList::Add(VertexBuffer& buffer, uint32_t firstIndex, uint32_t indexCount, const Material& material,
                   const Matrix4& localToWorld, float distance, const std::vector<Matrix4>* pose) {
    Shaders::Kind shaderKind = Shaders::Find(material.Shader());
    const Material::Look& look = material.CurrentLook();
    const bool isDissolved = look.dissolved >= 1 && look.hole.w <= 0;
    if (!indexCount || isDissolved || (shaderKind == Shaders::Ghost && look.alpha <= 0)) return;
    if (sight.ofSun) {
        bool hasSolidShader =
            shaderKind == Shaders::Lit || shaderKind == Shaders::Unlit || shaderKind == Shaders::Glossy;
        if (!hasSolidShader || !material.throwsShadow || material.blended || look.tint.a < 1) return;
        shaderKind = Shaders::Shadow;
    }
    items_.push_back({&buffer, firstIndex, indexCount, &material, shaderKind, localToWorld, pose, distance});
}

void DrawList::SetAmbientLight(size_t firstItem, Vector3 lightFraction) {
    for (size_t i = firstItem; i < items_.size(); ++i) items_[i].ambientLight = lightFraction;
}

void DrawList::SetLightMap(size_t firstItem, int lightMapIndex, Vector4 scaleAndOffset) {
    for (size_t i = firstItem; i < items_.size(); ++i) {
        items_[i].lightMap = lightMapIndex;
        items_[i].lightMapPlace = scaleAndOffset;
    }
}

void DrawList::Immerse(size_t firstItem, float waterLevel) {
    for (size_t i = firstItem; i < items_.size(); ++i) {
        items_[i].waterLevel = waterLevel;
        items_[i].isWading = true;
    }
}

void DrawList::Mirror(size_t firstItem, float waterLevel, bool hasRipples) {
    Immerse(firstItem, waterLevel);
    for (size_t i = firstItem; i < items_.size(); ++i) {
        items_[i].isReflection = true;
        if (hasRipples && items_[i].kind == Shaders::Lit) items_[i].kind = Shaders::Mirrored;
    }
}

const std::vector<DrawList::Item>& DrawList::Sorted() {
    if (sight.ofSun) return items_;
    std::ranges::stable_sort(items_, [this](const Item& a, const Item& b) {
        Pass passA = PassOf(a), passB = PassOf(b);
        if (passA != passB) return passA < passB;
        if (passA == Opaque && sight.magnified && a.IsLand() != b.IsLand()) return a.IsLand();
        if (passA == Opaque) return a.distance < b.distance;
        if (passA == Background) return a.material->order < b.material->order;
        return std::tuple(a.material->order, -a.distance) < std::tuple(b.material->order, -b.distance);
    });
    return items_;
}

} // namespace engine
