#include "engine/ui/RawImage.h"

#include <algorithm>

#include "engine/render/pictures/RenderTexture.h"

namespace engine {

REGISTER_COMPONENT(RawImage)

void RawImage::Build(UiMesh& mesh) {
    shown_ = texture;
    shownPart_ = part;
    if (!texture) return;
    // Colours in the picture of a camera are already multiplied by their opacity.
    mesh.Use(texture, !dynamic_cast<RenderTexture*>(texture.get()));
    const Rect rect = Rectangle()->LocalRect();
    Vector2 min(part.x, part.y), size(part.z, part.w);
    if (covers && texture->Width() > 0 && texture->Height() > 0 && rect.width > 0 && rect.height > 0) {
        const Vector2 needed = rect.Size() / (texture->Size() * size);
        const Vector2 shown = size * needed / std::max(needed.x, needed.y);
        min += (size - shown) * 0.5f;
        size = shown;
    }
    mesh.Quad(rect, color, {min.x, min.y, size.x, size.y});
}

bool RawImage::IsOpaque() const {
    const auto* drawn = dynamic_cast<const RenderTexture*>(texture.get());
    return drawn && drawn->IsOpaque();
}

} // namespace engine
