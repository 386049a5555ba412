#include "engine/ui/RawImage.h"

#include "engine/render/RenderTexture.h"

namespace engine {

REGISTER_COMPONENT(RawImage)

void RawImage::Build(UiMesh& mesh) {
    shown_ = texture;
    shownPart_ = part;
    if (!texture) return;
    // What cameras drew over nothing is multiplied by its opacity already.
    mesh.Use(texture, !dynamic_cast<RenderTexture*>(texture.get()));
    mesh.Quad(Rectangle()->LocalRect(), color, {part.x, part.y, part.z, part.w});
}

} // namespace engine
