// The draw calls of one view, and the order in which they are made.
#pragma once

#include <vector>

#include "engine/render/Material.h"
#include "engine/render/Sight.h"
#include "engine/render/VertexBuffer.h"
#include "engine/render/models/Mesh.h"
#include "engine/render/shaders/Shaders.h"

namespace engine {

class Renderer;

class DrawList {
  public:
    struct Item {
        VertexBuffer* buffer;
        uint32_t firstIndex, indexCount;
        const Material* material;
        Shaders::Kind kind;
        Matrix4 localToWorld;
        const std::vector<Matrix4>* pose; // joint matrices of a skinned mesh, otherwise null
        float distance;
        Vector3 ambientLight{1};           // fraction of the ambient light that reaches it
        float waterLevel = 0;              // height of the water that it stands in, or that reflects it
        bool isWading = false;             // stands in water, and is cut off at the surface
        bool isReflection = false;         // drawn as a reflection in the water
        int lightMap = -1;                 // index in `LightMaps()`; -1 = none
        Vector4 lightMapPlace{1, 1, 0, 0}; // scale and offset in the light map

        bool IsLand() const { // static and without a texture
            return kind == Shaders::Lit && !pose && !material->CurrentLook().texture.texture;
        }
        bool IsSolid() const { // opaque
            return kind != Shaders::Ghost && kind != Shaders::Sky && kind != Shaders::Additive &&
                   !material->blended && material->CurrentLook().tint.a >= 1;
        }
        int Triangles() const { return static_cast<int>(indexCount / 3); }
    };

    explicit DrawList(const Sight& viewToDraw) : sight(viewToDraw) {}
    const Sight& sight;

    // Adds each part of the mesh with the renderer's material for that part.
    void Add(const Renderer& renderer, const Mesh& mesh, const Matrix4& localToWorld,
             const std::vector<Matrix4>* pose = nullptr);
    void Add(VertexBuffer& buffer, uint32_t firstIndex, uint32_t indexCount, const Material& material,
             const Matrix4& localToWorld, float distance, const std::vector<Matrix4>* pose = nullptr);

    size_t Size() const { return items_.size(); }
    // ---- These change all items from index `firstItem` on ----
    void SetAmbientLight(size_t firstItem, Vector3 lightFraction); // the fraction that reaches the items
    void SetLightMap(size_t firstItem, int lightMapIndex, Vector4 scaleAndOffset);
    void Immerse(size_t firstItem, float waterLevel); // the items stand in water with this surface
    // Turns the items into their reflections in a surface at `waterLevel`. `hasRipples`: waves distort
    // them.
    void Mirror(size_t firstItem, float waterLevel, bool hasRipples);

    // Opaque items front to back (through a scope, the land first), the sky, transparent items back to front,
    // and last the overlays of the shader "Ghost".
    const std::vector<Item>& Sorted();

  private:
    std::vector<Item> items_;
};

} // namespace engine
