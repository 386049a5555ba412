// What renderers want drawn in one view, and the order in which it is.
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
        Matrix4 place;
        const std::vector<Matrix4>* pose; // null for what has no joints
        float distance;
        Vector3 around{1};       // what of the light without direction reaches it
        float surface = 0;       // of the water
        bool wades = false;      // in it, and ends there
        bool upsideDown = false; // is seen in it
        int lightMap = -1;       // with its place there
        Vector4 lightMapPlace{1, 1, 0, 0};

        bool IsLand() const { // in plain colours, and at rest
            return kind == Shaders::Lit && !pose && !material->CurrentLook().texture.texture;
        }
        bool IsSolid() const { // nothing behind it shines through
            return kind != Shaders::Ghost && kind != Shaders::Sky && kind != Shaders::Additive &&
                   !material->blended && material->CurrentLook().tint.a >= 1;
        }
        int Triangles() const { return static_cast<int>(indexCount / 3); }
    };

    explicit DrawList(const Sight& view) : sight(view) {}
    const Sight& sight;

    // Each part of the mesh in the renderer's material for it.
    void Add(const Renderer& renderer, const Mesh& mesh, const Matrix4& place,
             const std::vector<Matrix4>* pose = nullptr);
    void Add(VertexBuffer& buffer, uint32_t firstIndex, uint32_t indexCount, const Material& material,
             const Matrix4& place, float distance, const std::vector<Matrix4>* pose = nullptr);

    // All that was added from `first` on stands in that light.
    size_t Size() const { return items_.size(); }
    void SetAround(size_t first, Vector3 light);
    void SetLightMap(size_t first, int lightMap, Vector4 place);
    // Or in water up to that height.
    void Immerse(size_t first, float height);
    // Or is seen in it upside down; ice shows it without ripples.
    void Mirror(size_t first, float height, bool ripples);

    // Solid things near to far (through a scope, the land first), the sky, then see-through ones far to near.
    const std::vector<Item>& Sorted();

  private:
    std::vector<Item> items_;
};

} // namespace engine
