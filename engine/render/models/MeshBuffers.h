// A mesh as the graphics card has it.
#pragma once

#include <memory>

#include "engine/render/VertexBuffer.h"
#include "engine/render/models/Mesh.h"

namespace engine {

class MeshBuffers {
  public:
    struct Vertex {
        Vector3 position;
        int8_t normal[4]; // and how far the wind moves it
        uint8_t color[4];
        Vector2 uv;
        Vertex() = default;
        Vertex(Vector3 at, Vector3 facing, Color tint, Vector2 texture, float wind = 0);
    };
    struct BoneVertex : Vertex {
        uint8_t joint[4], weight[4]; // the weights add up to 255
    };

    // Up to date with the mesh.
    static MeshBuffers& Of(const Mesh& mesh);

    // How far the wind moves a vertex of a mesh that is drawn so many times as large, as the buffer holds it:
    // a grown tree sways farther than a bush, though not as many times as it is taller.
    static float Wind(const Mesh& mesh, size_t vertex, float scale);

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
