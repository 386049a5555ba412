// Vertices and indices on the graphics card.
//
//     VertexBuffer buffer({{0, 3, offsetof(Corner, position)},
//                          {1, 4, offsetof(Corner, color), VertexBuffer::Bytes}},
//                         sizeof(Corner));
//     buffer.SetVertices(corners.data(), corners.size());
//     buffer.SetIndices(indices.data(), indices.size());
//     buffer.Draw(0, 6);
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/render/GraphicsName.h"

namespace engine {

class VertexBuffer {
  public:
    enum Numbers {
        Floats,
        Bytes,       // 0..255 arrive as 0..1
        SignedBytes, // -127..127 arrive as -1..1
        WholeBytes,  // arrive as whole numbers (uvec)
    };
    struct Attribute {
        int location; // as in the shader: layout(location = n)
        int count;    // 1 to 4
        size_t offset;
        Numbers numbers = Floats;
    };

    VertexBuffer(std::vector<Attribute> attributes, size_t vertexSize);
    ~VertexBuffer();
    VertexBuffer(const VertexBuffer&) = delete;

    // `SetVertices` and `SetIndices` can be called again at any time, even in each frame. Closing the display
    // destroys the buffer; `Exists` is false until they are called again.
    bool Exists() const { return vertexArray_ != 0; }
    void SetVertices(const void* vertices, size_t count);
    void SetIndices(const uint32_t* indices, size_t count);

    void Draw(size_t firstIndex, size_t indexCount);
    // Draws several ranges of indices, each given as (first, count).
    void Draw(const std::vector<std::pair<uint32_t, uint32_t>>& ranges);

  private:
    void CreateOrBindVertexArray();

    std::vector<Attribute> attributes_;
    size_t vertexSize_, vertexCapacityBytes_ = 0, indexCapacityBytes_ = 0;
    GraphicsName vertexArray_, vertexBuffer_, indexBuffer_;
};

} // namespace engine
