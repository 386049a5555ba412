// A mesh as the graphics card has it.
#pragma once

#include <memory>

#include "engine/render/Mesh.h"
#include "engine/render/VertexBuffer.h"

namespace engine {

class MeshBuffers {
  public:
    struct Vertex {
        Vector3 position;
        int8_t normal[4];
        uint8_t color[4];
        Vector2 uv;
        Vertex() = default;
        Vertex(Vector3 at, Vector3 facing, Color tint, Vector2 texture);
    };
    struct BoneVertex : Vertex {
        uint8_t joint[4], weight[4]; // the weights add up to 255
    };

    // Up to date with the mesh.
    static MeshBuffers& Of(const Mesh& mesh);

    // For triangles that are computed anew each frame, and for meshes repeated at many places.
    MeshBuffers();
    VertexBuffer buffer;

  private:
    explicit MeshBuffers(bool bones);
    void Send(const Mesh& mesh);
    uint32_t version_ = 0;
    bool bones_ = false;
};

} // namespace engine
