// Draws a soft dark patch on the ground below an animal. Used on devices without shadows and in mist, where
// shadows can't be seen. Without it, heavy animals seem to float.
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
    void FitTo(const engine::SkinnedMeshRenderer& body);

    engine::Bounds bounds_{};
    std::vector<engine::MeshBuffers::Vertex> vertices_; // empty if there is nothing to draw
    engine::MeshBuffers buffers_;
};

} // namespace game
