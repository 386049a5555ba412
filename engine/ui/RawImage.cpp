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
    Vector2 partMin(part.x, part.y), partSize(part.z, part.w);
    if (covers && texture->Width() > 0 && texture->Height() > 0 && rect.width > 0 && rect.height > 0) {
        const Vector2 scale = rect.Size() / (texture->Size() * partSize);
        const Vector2 croppedSize = partSize * scale / std::max(scale.x, scale.y);
        partMin += (partSize - croppedSize) * 0.5f;
        partSize = croppedSize;
    }
    mesh.Quad(rect, color, {partMin.x, partMin.y, partSize.x, partSize.y});
}

bool RawImage::IsOpaque() const {
    const auto* renderTexture = dynamic_cast<const RenderTexture*>(texture.get());
    return renderTexture && renderTexture->IsOpaque();
}

} // namespace engine
