#include "engine/render/models/MeshBuffers.h"

#include <algorithm>
#include <cmath>
#include <cstddef>

namespace engine {

namespace {
using Vertex = MeshBuffers::Vertex;
using BoneVertex = MeshBuffers::BoneVertex;

std::vector<VertexBuffer::Attribute> VertexAttributes(bool hasBones) {
    std::vector<VertexBuffer::Attribute> attributes{
        {0, 3, offsetof(Vertex, position)},
        {1, 4, offsetof(Vertex, normal), VertexBuffer::SignedBytes},
        {2, 4, offsetof(Vertex, color), VertexBuffer::Bytes},
        {3, 2, offsetof(Vertex, uv)}};
    if (hasBones) {
        attributes.push_back({4, 4, sizeof(Vertex), VertexBuffer::WholeBytes});
        attributes.push_back({5, 4, sizeof(Vertex) + 4, VertexBuffer::Bytes});
    }
    return attributes;
}

// Converts the weights to bytes. The largest one takes the rounding errors, so that they add up to 255.
void SetBones(BoneVertex& vertex, const Mesh::Bones& vertexBones) {
    int missingWeight = 255, heaviestBone = 0;
    for (int i = 0; i < 4; ++i) {
        vertex.joint[i] = static_cast<uint8_t>(std::min<int>(vertexBones.joint[i], 255));
        vertex.weight[i] = ToByte(vertexBones.weight[i]);
        missingWeight -= vertex.weight[i];
        if (vertexBones.weight[i] > vertexBones.weight[heaviestBone]) heaviestBone = i;
    }
    vertex.weight[heaviestBone] =
        static_cast<uint8_t>(std::clamp(vertex.weight[heaviestBone] + missingWeight, 0, 255));
}

// Returns the texture coordinates of a vertex. If the mesh has none, stretches the texture over its x and y,
// so that it is upright when seen from behind, as on the rear lens of a scope.
Vector2 TexturePoint(const Mesh& mesh, size_t vertexIndex) {
    if (vertexIndex < mesh.uvs.size()) return mesh.uvs[vertexIndex];
    Vector3 meshSize = glm::max(mesh.boundsMax - mesh.boundsMin, Vector3(1e-6f));
    return Vector2((mesh.positions[vertexIndex] - mesh.boundsMin) / meshSize);
}

template <class V>
std::vector<V> MakeVertices(const Mesh& mesh) {
    std::vector<V> vertices(mesh.positions.size());
    for (size_t i = 0; i < vertices.size(); ++i) {
        static_cast<Vertex&>(vertices[i]) =
            Vertex(mesh.positions[i], i < mesh.normals.size() ? mesh.normals[i] : kUp,
                   i < mesh.colors.size() ? mesh.colors[i] : Color(), TexturePoint(mesh, i),
                   MeshBuffers::Wind(mesh, i, 1));
        if constexpr (std::is_same_v<V, BoneVertex>) SetBones(vertices[i], mesh.bones[i]);
    }
    return vertices;
}
} // namespace

float MeshBuffers::Wind(const Mesh& mesh, size_t vertexIndex, float scale) {
    constexpr float kTallestPlant = 25; // metres
    if (vertexIndex >= mesh.wind.size()) return 0;
    return mesh.wind[vertexIndex] *
           std::pow(std::clamp(mesh.boundsMax.y * scale / kTallestPlant, 0.0f, 1.0f), 0.2f);
}

MeshBuffers::Vertex::Vertex(Vector3 point, Vector3 surfaceNormal, Color tint, Vector2 texturePoint,
                            float wind)
    : position(point), color{ToByte(tint.r), ToByte(tint.g), ToByte(tint.b), ToByte(tint.a)},
      uv(texturePoint) {
    for (int i = 0; i < 3; ++i)
        normal[i] = static_cast<int8_t>(std::lround(std::clamp(surfaceNormal[i], -1.0f, 1.0f) * 127));
    normal[3] = static_cast<int8_t>(std::lround(std::clamp(wind, 0.0f, 1.0f) * 127));
}

MeshBuffers::MeshBuffers() : MeshBuffers(false) {}
MeshBuffers::MeshBuffers(bool hasBones)
    : buffer(VertexAttributes(hasBones), hasBones ? sizeof(BoneVertex) : sizeof(Vertex)),
      hasBones_(hasBones) {}

void MeshBuffers::UploadMesh(const Mesh& mesh) {
    if (hasBones_) {
        auto vertices = MakeVertices<BoneVertex>(mesh);
        buffer.SetVertices(vertices.data(), vertices.size());
    } else {
        auto vertices = MakeVertices<Vertex>(mesh);
        buffer.SetVertices(vertices.data(), vertices.size());
    }
    buffer.SetIndices(mesh.indices.data(), mesh.indices.size());
    uploadedMeshVersion_ = mesh.version;
}

MeshBuffers& MeshBuffers::Of(const Mesh& mesh) {
    std::shared_ptr<MeshBuffers>& buffers = mesh.gpuCopy.buffers;
    bool hasBones = !mesh.bones.empty() && mesh.bones.size() == mesh.positions.size();
    if (!buffers || buffers->hasBones_ != hasBones) buffers.reset(new MeshBuffers(hasBones));
    if (buffers->uploadedMeshVersion_ != mesh.version || !buffers->buffer.Exists()) buffers->UploadMesh(mesh);
    return *buffers;
}

} // namespace engine
