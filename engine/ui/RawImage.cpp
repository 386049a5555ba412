#include "engine/ui/RawImage.h"

#include <algorithm>

#include "engine/render/pictures/RenderTexture.h"

namespace engine {

REGISTER_COMPONENT(RawImage)

void RawImage::Build(UiMesh& mesh) {
    shownTexture_ = texture;
    shownPart_ = part;
    if (!texture) return;
    // Colours in the picture of a camera are already multiplied by their opacity.
    mesh.Use(texture, !dynamic_cast<RenderTexture*>(texture.get()));
    const Rect rect = Rectangle()->LocalRect();
    Vector2 min(part.x, part.y), size(part.z, part.w);
    if (covers && texture->Width() > 0 && texture->Height() > 0 && rect.width > 0 && rect.height > 0) {
        const Vector2 scale = rect.Size() / (texture->Size() * size);
        const Vector2 croppedSize = size * scale / std::max(scale.x, scale.y);
        min += (size - croppedSize) * 0.5f;
        size = croppedSize;
    }
    mesh.Quad(rect, color, {min.x, min.y, size.x, size.y});
}

bool RawImage::IsOpaque() const {
    const auto* renderTexture = dynamic_cast<const RenderTexture*>(texture.get());
    return renderTexture && renderTexture->IsOpaque();
}

} // namespace engine
