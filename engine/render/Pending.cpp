// Until the clips' side of it is there.
#include "engine/render/Skinning.h"

namespace engine {
[[gnu::weak]] void Skin(const Mesh& mesh, const std::vector<Matrix4>&, std::vector<Vector3>& positions,
                        std::vector<Vector3>* normals) {
    positions = mesh.positions;
    if (normals) *normals = mesh.normals;
}
} // namespace engine
