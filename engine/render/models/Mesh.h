// Triangles in main memory, for renderers (which upload them), colliders and skinning.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/base/Math.h"

namespace engine {

class MeshBuffers;

class Mesh : public Asset {
  public:
    struct Part { // triangles that share a material
        uint32_t firstIndex = 0, indexCount = 0;
        std::string material;
    };
    struct Bones { // of one vertex
        uint16_t joint[4] = {0, 0, 0, 0};
        float weight[4] = {1, 0, 0, 0};
    };

    std::string name;
    std::vector<Vector3> positions, normals;
    std::vector<Vector2> uvs;  // may be empty
    std::vector<Color> colors; // may be empty; as displayed (sRGB), not linear
    std::vector<Bones> bones;  // empty if the mesh isn't skinned
    // How far the wind moves each vertex: 0 = not at all, 1 = like the top of a plant. May be empty.
    std::vector<float> wind;
    std::vector<uint32_t> indices;
    std::vector<Part> parts;
    std::vector<Matrix4> bindPoses; // of each joint: from the mesh's space to the joint's

    Vector3 boundsMin{0}, boundsMax{0};
    void UpdateBounds();
    // Call after changing vertices of a mesh that may have been drawn already.
    void Touch() { ++version; }
    uint32_t version = 1;

    // The mesh's buffers on the graphics card, created when it is first drawn. A copy starts without them.
    struct GpuCopy {
        std::shared_ptr<MeshBuffers> buffers;
        GpuCopy() = default;
        GpuCopy(const GpuCopy&) {}
        GpuCopy& operator=(const GpuCopy&) {
            buffers = nullptr;
            return *this;
        }
    };
    mutable GpuCopy gpuCopy;
};

} // namespace engine
