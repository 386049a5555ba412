// Draws one mesh at many places that never move: grass, trees, rocks. Skips the copies that are out of view.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/models/Mesh.h"

namespace engine {

class Instances : public Asset {
  public:
    ~Instances() override;
    std::vector<Matrix4> placements; // relative to the renderer's object
    void Touch() { ++version; }      // call it after changing `placements`
    uint32_t version = 1;

  private:
    friend class InstancedMeshRenderer;
    struct CombinedMesh;
    std::shared_ptr<CombinedMesh> combinedMesh_;
};

class InstancedMeshRenderer : public Renderer {
  public:
    std::shared_ptr<Mesh> mesh;
    std::shared_ptr<Instances> instances; // shared with copies of the object

    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(InstancedMeshRenderer, Renderer, mesh, instances)

  private:
    const Instances::CombinedMesh& CurrentCombinedMesh() const;
    std::vector<std::pair<uint32_t, uint32_t>> visibleIndexRanges_; // first index, count
};

} // namespace engine
