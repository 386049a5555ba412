// Draws a mesh where its object stands.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/models/Mesh.h"

namespace engine {

class MeshRenderer : public Renderer {
  public:
    std::shared_ptr<Mesh> mesh;
    int lightMap = -1;                 // its light was baked into this one (LightMaps.h); -1: into none
    Vector4 lightMapPlace{1, 1, 0, 0}; // of its texture points there: scale, offset

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(MeshRenderer, Renderer, mesh, lightMap, lightMapPlace)
};

} // namespace engine
