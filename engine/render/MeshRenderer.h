// Draws a mesh where its object stands.
#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

class MeshRenderer : public Renderer {
  public:
    std::shared_ptr<Mesh> mesh;

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(MeshRenderer, Renderer, mesh)
};

} // namespace engine
