#include "engine/ui/painting/MeshGraphic.h"

namespace engine {

REGISTER_COMPONENT(MeshGraphic)

void MeshGraphic::Build(UiMesh& mesh) {
    if (draw) draw(mesh, Rectangle()->LocalRect());
}

} // namespace engine
