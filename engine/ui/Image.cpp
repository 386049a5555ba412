#include "engine/ui/Image.h"

#include <algorithm>
#include <cmath>

#include "engine/render/pictures/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/painting/Prepare.h"
#include "engine/ui/painting/UiAtlas.h"

namespace engine {

REGISTER_COMPONENT(Image)

namespace {

// A position along one axis of the rectangle, and the position in the picture that belongs there (0..1).
struct Stop {
    float position, uv;
};
using Stops = std::vector<Stop>;

Stops SlicedStops(float start, float length, float lowBorder, float highBorder, float pictureLength) {
    // Shrinks the borders if there is no room for both, so that the shape stays intact while a window opens.
    float borderScale = lowBorder + highBorder > length ? length / (lowBorder + highBorder) : 1;
    return {{start, 0},
            {start + lowBorder * borderScale, lowBorder / pictureLength},
            {start + length - highBorder * borderScale, 1 - highBorder / pictureLength},
            {start + length, 1}};
}

Stops TiledStops(float start, float length, float pictureLength) {
    Stops uvStops;
    for (float tileStart = 0; tileStart < length && uvStops.size() < 2000; tileStart += pictureLength) {
        float tileEnd = std::min(tileStart + pictureLength, length);
        uvStops.push_back({start + tileStart, 0});
        uvStops.push_back({start + tileEnd, (tileEnd - tileStart) / pictureLength});
    }
    return uvStops;
}

// Keeps only the part between `start` and `end`.
void CropStops(Stops& uvStops, float start, float end) {
    auto stopAt = [&](float position) {
        for (size_t i = 1; i < uvStops.size(); ++i) {
            const Stop &previous = uvStops[i - 1], &next = uvStops[i];
            if (position <= next.position && next.position > previous.position)
                return Stop{position, previous.uv + (next.uv - previous.uv) * (position - previous.position) /
                                                        (next.position - previous.position)};
        }
        return uvStops.back();
    };
    Stop firstStop = stopAt(start), lastStop = stopAt(end);
    std::erase_if(uvStops, [&](const Stop& stop) { return stop.position <= start || stop.position >= end; });
    uvStops.insert(uvStops.begin(), firstStop);
    uvStops.push_back(lastStop);
}

// Extends both ends by half a pixel, into the transparent pixels around the picture. This makes soft edges.
void SoftenEdges(Stops& uvStops, float margin, float uvMargin) {
    uvStops.front().position -= margin;
    uvStops.front().uv -= uvMargin;
    uvStops.back().position += margin;
    uvStops.back().uv += uvMargin;
}

const std::shared_ptr<Sprite>& WhiteSquare() {
    static const std::shared_ptr<Sprite> square = Sprite::Of(Picture(8, 8, {1, 1, 1, 1}), Vector4(2));
    return square;
}

bool CanSnapToPixels(const Image& image) {
    return UiAtlas::CanSnapToPixels(image.Rectangle()->transform->LocalToWorld());
}

int PackedSettings(const Image& image) {
    return static_cast<int>(image.fillFrom) * 16 + CanSnapToPixels(image) * 8 + image.covers * 4 +
           image.keepsShape * 2 + image.tiled;
}

// Returns the sprite's rectangle in the node's coordinates.
Rect SpriteRect(const Image& image) {
    const Rect rect = image.Rectangle()->LocalRect();
    if (!image.sprite || (!image.keepsShape && !image.covers)) return rect;
    const Vector2 spriteSize = image.sprite->size;
    if (spriteSize.x <= 0 || spriteSize.y <= 0) return rect;
    const Vector2 fittingScale = rect.Size() / spriteSize;
    const Vector2 scaledSize = spriteSize * (image.covers ? std::max(fittingScale.x, fittingScale.y)
                                                          : std::min(fittingScale.x, fittingScale.y));
    const Vector2 pivot = image.covers ? image.Rectangle()->Pivot() : Vector2(0.5f);
    const Vector2 min = rect.Min() + (rect.Size() - scaledSize) * pivot;
    return {min.x, min.y, scaledSize.x, scaledSize.y};
}

Vector2 SizeInPixels(const Image& image, const Sprite& sprite, float pixelsPerUnit) {
    const Vector2 sizeInUnits = sprite.IsSliced() || image.tiled ? sprite.size : SpriteRect(image).Size();
    return glm::max(glm::round(sizeInUnits * pixelsPerUnit), Vector2(1));
}

// Returns the picture's size in pixels at `pixelsPerUnit`, or at the canvas' scale if that is larger. So
// while a window grows to its normal size, its pictures needn't be scaled again in each frame.
Vector2 SizeInPixelsAtRest(const Image& image, const Sprite& sprite, float pixelsPerUnit = 0) {
    return SizeInPixels(image, sprite,
                        Canvas::Main() ? std::max(pixelsPerUnit, Canvas::Main()->Scale()) : pixelsPerUnit);
}

} // namespace

bool Prepare(const Image& image) {
    if (!image.sprite || !image.sprite->picture) return false;
    const Vector2 sizeInPixels = SizeInPixelsAtRest(image, *image.sprite);
    return UiAtlas::IsLarge(sizeInPixels) && UiAtlas::Current().Prepare(image.sprite, sizeInPixels);
}

bool Image::LooksDifferent() {
    return sprite != shownSprite_ || fill != shownFill_ || PackedSettings(*this) != shownSettings_;
}

void Image::Build(UiMesh& mesh) {
    shownSprite_ = sprite;
    shownFill_ = fill;
    shownSettings_ = PackedSettings(*this);
    const Rect spriteRect = SpriteRect(*this);
    float fillFraction = Clamp01(fill);
    if (spriteRect.width <= 0 || spriteRect.height <= 0 || fillFraction <= 0 || (needsSprite && !sprite))
        return;

    Stops xStops{{spriteRect.x, 0}, {spriteRect.x + spriteRect.width, 1}},
        yStops{{spriteRect.y, 0}, {spriteRect.y + spriteRect.height, 1}};
    Rect uvArea{UiAtlas::WhiteUv().x, UiAtlas::WhiteUv().y, 0, 0};
    const std::shared_ptr<Sprite>& drawnSprite = !sprite && mesh.isRotated ? WhiteSquare() : sprite;
    if (drawnSprite && drawnSprite->picture) {
        const Vector2 spriteSize = drawnSprite->size;
        if (drawnSprite->IsSliced()) {
            xStops = SlicedStops(spriteRect.x, spriteRect.width, drawnSprite->slice.x, drawnSprite->slice.z,
                                 spriteSize.x);
            yStops = SlicedStops(spriteRect.y, spriteRect.height, drawnSprite->slice.w, drawnSprite->slice.y,
                                 spriteSize.y);
        } else if (tiled) {
            xStops = TiledStops(spriteRect.x, spriteRect.width, spriteSize.x);
            yStops = TiledStops(spriteRect.y, spriteRect.height, spriteSize.y);
        }
        const Vector2 sizeAtRest = SizeInPixelsAtRest(*this, *drawnSprite, mesh.pixelsPerUnit);
        if (UiAtlas::IsLarge(sizeAtRest)) {
            const UiAtlas::LargeSprite& largeSprite =
                UiAtlas::Current().LargeSpriteOf(drawnSprite, sizeAtRest);
            mesh.Use(largeSprite.texture, false);
            const bool isExactSize =
                largeSprite.texture->Size() == sizeAtRest && !drawnSprite->IsSliced() && !tiled;
            largeSprite.texture->SetFilter(isExactSize && CanSnapToPixels(*this) ? Texture::Filter::Nearest
                                                                                 : Texture::Filter::Linear);
            if (fillFraction == 1 && !drawnSprite->IsSliced() && !tiled)
                mesh.seeThroughArea = {spriteRect.x + largeSprite.seeThroughArea.x * spriteRect.width,
                                       spriteRect.y + largeSprite.seeThroughArea.y * spriteRect.height,
                                       largeSprite.seeThroughArea.width * spriteRect.width,
                                       largeSprite.seeThroughArea.height * spriteRect.height};
            if (isExactSize && fillFraction == 1) {
                for (const Rect& visiblePart : largeSprite.visibleParts)
                    mesh.Quad({spriteRect.x + visiblePart.x * spriteRect.width,
                               spriteRect.y + visiblePart.y * spriteRect.height,
                               visiblePart.width * spriteRect.width, visiblePart.height * spriteRect.height},
                              color, visiblePart);
                return;
            }
            uvArea = {0, 0, 1, 1};
        } else {
            const Vector2 sizeInPixels = SizeInPixels(*this, *drawnSprite, mesh.pixelsPerUnit);
            const UiAtlas::Region& region =
                UiAtlas::Current().SpriteOf(drawnSprite, static_cast<int>(sizeInPixels.x),
                                            static_cast<int>(sizeInPixels.y), mesh.isRotated);
            uvArea = region.uv;
            mesh.UsePage(region.page);
            if (mesh.isRotated) {
                SoftenEdges(xStops, 0.5f / mesh.pixelsPerUnit, 0.5f / static_cast<float>(region.width));
                SoftenEdges(yStops, 0.5f / mesh.pixelsPerUnit, 0.5f / static_cast<float>(region.height));
            }
        }
    }
    if (fillFraction < 1) {
        bool isFillHorizontal = fillFrom == FillFrom::Left || fillFrom == FillFrom::Right;
        bool growsFromEnd = fillFrom == FillFrom::Right || fillFrom == FillFrom::Top;
        Stops& fillAxisStops = isFillHorizontal ? xStops : yStops;
        float start = fillAxisStops.front().position, length = fillAxisStops.back().position - start;
        CropStops(fillAxisStops, growsFromEnd ? start + length * (1 - fillFraction) : start,
                  growsFromEnd ? start + length : start + length * fillFraction);
    }
    for (size_t y = 1; y < yStops.size(); ++y)
        for (size_t x = 1; x < xStops.size(); ++x) {
            const Stop &left = xStops[x - 1], &right = xStops[x], &bottom = yStops[y - 1], &top = yStops[y];
            if (right.position <= left.position || top.position <= bottom.position) continue;
            mesh.Quad({left.position, bottom.position, right.position - left.position,
                       top.position - bottom.position},
                      color,
                      {uvArea.x + left.uv * uvArea.width, uvArea.y + bottom.uv * uvArea.height,
                       (right.uv - left.uv) * uvArea.width, (top.uv - bottom.uv) * uvArea.height});
        }
}

LayoutSizes Image::Sizes(int axis) {
    if (!sprite) return {};
    return {0,
            sprite->IsSliced()
                ? (axis == 0 ? sprite->slice.x + sprite->slice.z : sprite->slice.y + sprite->slice.w)
                : sprite->size[axis],
            -1};
}

} // namespace engine
