// Skinning on the CPU, for ray casts and decals.
#pragma once

#include <vector>

#include "engine/render/models/Mesh.h"

namespace engine {

// Moves each vertex with its joints. `pose` has one matrix per joint: the joint's transform, relative to the
// space of the result, times its bind pose. `normals` may be null. The vertices of a mesh without bones are
// copied unchanged. The mesh's joint indices must be within `pose`; loading a model checks that.
void Skin(const Mesh& mesh, const std::vector<Matrix4>& pose, std::vector<Vector3>& positions,
          std::vector<Vector3>* normals = nullptr);

} // namespace engine
