// The pose of a skinned mesh on the CPU: the one place that computes it, for ray casts, decals and bounds.
#pragma once

#include <vector>

#include "engine/render/models/Mesh.h"

namespace engine {

// Moves each vertex with its joints. `pose` holds for each joint the matrix from the mesh at rest to its
// place now (its node's placement times its bind pose), in the space the result is wanted in. `normals` may
// be null. A mesh without bones is copied as it is. Joint numbers must lie within `pose`: whoever loads a
// mesh sees to that.
void Skin(const Mesh& mesh, const std::vector<Matrix4>& pose, std::vector<Vector3>& positions,
          std::vector<Vector3>* normals = nullptr);

} // namespace engine
