// The vertices and indices of a mesh on the graphics card.
#pragma once

#include <memory>

#include "engine/render/VertexBuffer.h"
#include "engine/render/models/Mesh.h"

namespace engine {

class MeshBuffers {
  public:
    struct Vertex {
        Vector3 position;
        int8_t normal[4]; // the last one is how far the wind moves the vertex
        uint8_t color[4];
        Vector2 uv;
        Vertex() = default;
        Vertex(Vector3 point, Vector3 surfaceNormal, Color tint, Vector2 texturePoint, float wind = 0);
    };
    struct BoneVertex : Vertex {
        uint8_t joint[4], weight[4]; // the weights add up to 255
    };

    // Returns the buffers of `mesh`. Uploads it if it has changed.
    static MeshBuffers& Of(const Mesh& mesh);

    // Returns how far the wind moves a vertex (0 to 1) if the mesh is drawn at this scale. Tall plants sway
    // farther than small ones, but less than in proportion to their height.
    static float Wind(const Mesh& mesh, size_t vertexIndex, float scale);

    // For triangles that are computed in each frame, and for many copies of a mesh in one buffer.
    MeshBuffers();
    VertexBuffer buffer;

  private:
    explicit MeshBuffers(bool hasBones);
    void UploadMesh(const Mesh& mesh);
    uint32_t uploadedMeshVersion_ = 0;
    bool hasBones_ = false;
};

} // namespace engine
