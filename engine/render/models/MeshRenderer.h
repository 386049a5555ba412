// Draws a mesh at the place of its object.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/models/Mesh.h"

namespace engine {

class MeshRenderer : public Renderer {
  public:
    std::shared_ptr<Mesh> mesh;
    int lightMap = -1;                 // index of its light map (see LightMaps.h); -1 = none
    Vector4 lightMapPlace{1, 1, 0, 0}; // scale and offset of its texture coordinates there

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(MeshRenderer, Renderer, mesh, lightMap, lightMapPlace)
};

} // namespace engine
