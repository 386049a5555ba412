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

class SoftShade : public Renderer {
  public:
    SoftShade();
    static std::shared_ptr<Material> DarkMaterial();

    void OnLateUpdate() override;
    Bounds WorldBounds() const override { return bounds_; }
    void Draw(DrawList& list) override;

    REFLECT(SoftShade, Renderer)

  private:
    void FitPatchTo(const SkinnedMeshRenderer& body);

    Bounds bounds_{};
    std::vector<MeshBuffers::Vertex> vertices_; // empty if there is nothing to draw
    MeshBuffers buffers_;
};

} // namespace game
