// A soft dark patch on the land below an animal, on devices that draw no shadows, and in air that swallows
// them: without one heavy animals float.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/models/MeshBuffers.h"
#include "game/core/Common.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace game {

class SoftShade : public engine::Renderer {
  public:
    SoftShade();
    static std::shared_ptr<engine::Material> Dark();

    void OnLateUpdate() override;
    engine::Bounds WorldBounds() const override { return bounds_; }
    void Draw(engine::DrawList& list) override;

    REFLECT(SoftShade, engine::Renderer)

  private:
    void LieBelow(const engine::SkinnedMeshRenderer& body);

    engine::Bounds bounds_{};
    std::vector<engine::MeshBuffers::Vertex> vertices_; // none: nothing is below it
    engine::MeshBuffers buffers_;
};

} // namespace game
