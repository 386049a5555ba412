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
    float at, picture;
};
using Stops = std::vector<Stop>;

Stops Sliced(float start, float length, float low, float high, float pictureLength) {
    // Shrinks the borders if there is no room for both, so that the shape stays intact while a window opens.
    float shrunk = low + high > length ? length / (low + high) : 1;
    return {{start, 0},
            {start + low * shrunk, low / pictureLength},
            {start + length - high * shrunk, 1 - high / pictureLength},
            {start + length, 1}};
}

Stops Tiled(float start, float length, float pictureLength) {
    Stops stops;
    for (float at = 0; at < length && stops.size() < 2000; at += pictureLength) {
        float end = std::min(at + pictureLength, length);
        stops.push_back({start + at, 0});
        stops.push_back({start + end, (end - at) / pictureLength});
    }
    return stops;
}

// Keeps only the part between `from` and `to`.
void Cut(Stops& stops, float from, float to) {
    auto at = [&](float place) {
        for (size_t i = 1; i < stops.size(); ++i) {
            const Stop &a = stops[i - 1], &b = stops[i];
            if (place <= b.at && b.at > a.at)
                return Stop{place, a.picture + (b.picture - a.picture) * (place - a.at) / (b.at - a.at)};
        }
        return stops.back();
    };
    Stop first = at(from), last = at(to);
    std::erase_if(stops, [&](const Stop& stop) { return stop.at <= from || stop.at >= to; });
    stops.insert(stops.begin(), first);
    stops.push_back(last);
}

// Extends both ends by half a pixel, into the transparent pixels around the picture. This makes soft edges.
void Soften(Stops& stops, float length, float picture) {
    stops.front().at -= length;
    stops.front().picture -= picture;
    stops.back().at += length;
    stops.back().picture += picture;
}

const std::shared_ptr<Sprite>& WhiteSquare() {
    static const std::shared_ptr<Sprite> square = Sprite::Of(Picture(8, 8, {1, 1, 1, 1}), Vector4(2));
    return square;
}

bool IsOnPixels(const Image& image) {
    return UiAtlas::IsOnPixels(image.Rectangle()->transform->LocalToWorld());
}

int FlagsOf(const Image& image) {
    return static_cast<int>(image.fillFrom) * 16 + IsOnPixels(image) * 8 + image.covers * 4 +
           image.keepsShape * 2 + image.tiled;
}

// Returns the sprite's rectangle in the node's coordinates.
Rect PlaceOf(const Image& image) {
    const Rect rect = image.Rectangle()->LocalRect();
    if (!image.sprite || (!image.keepsShape && !image.covers)) return rect;
    const Vector2 spriteSize = image.sprite->size;
    if (spriteSize.x <= 0 || spriteSize.y <= 0) return rect;
    const Vector2 scale = rect.Size() / spriteSize;
    const Vector2 size =
        spriteSize * (image.covers ? std::max(scale.x, scale.y) : std::min(scale.x, scale.y));
    const Vector2 hold = image.covers ? image.Rectangle()->Pivot() : Vector2(0.5f);
    const Vector2 min = rect.Min() + (rect.Size() - size) * hold;
    return {min.x, min.y, size.x, size.y};
}

Vector2 PixelsOf(const Image& image, const Sprite& picture, float scale) {
    const Vector2 size = picture.IsSliced() || image.tiled ? picture.size : PlaceOf(image).Size();
    return glm::max(glm::round(size * scale), Vector2(1));
}

// Returns the picture's size in pixels at `scale`, or at the canvas' scale if that is larger. So while a
// window grows to its normal size, its pictures needn't be scaled again in each frame.
Vector2 PixelsAtRest(const Image& image, const Sprite& picture, float scale = 0) {
    return PixelsOf(image, picture, Canvas::Main() ? std::max(scale, Canvas::Main()->Scale()) : scale);
}

} // namespace

bool Prepare(const Image& image) {
    if (!image.sprite || !image.sprite->picture) return false;
    const Vector2 pixels = PixelsAtRest(image, *image.sprite);
    return UiAtlas::IsLarge(pixels) && UiAtlas::Current().Prepare(image.sprite, pixels);
}

bool Image::LooksDifferent() {
    return sprite != shownSprite_ || fill != shownFill_ || FlagsOf(*this) != shownFlags_;
}

void Image::Build(UiMesh& mesh) {
    shownSprite_ = sprite;
    shownFill_ = fill;
    shownFlags_ = FlagsOf(*this);
    const Rect rect = PlaceOf(*this);
    float share = Clamp01(fill);
    if (rect.width <= 0 || rect.height <= 0 || share <= 0 || (needsSprite && !sprite)) return;

    Stops across{{rect.x, 0}, {rect.x + rect.width, 1}}, up{{rect.y, 0}, {rect.y + rect.height, 1}};
    Rect uv{UiAtlas::WhiteUv().x, UiAtlas::WhiteUv().y, 0, 0};
    const std::shared_ptr<Sprite>& picture = !sprite && mesh.turned ? WhiteSquare() : sprite;
    if (picture && picture->picture) {
        const Vector2 pictureSize = picture->size;
        if (picture->IsSliced()) {
            across = Sliced(rect.x, rect.width, picture->slice.x, picture->slice.z, pictureSize.x);
            up = Sliced(rect.y, rect.height, picture->slice.w, picture->slice.y, pictureSize.y);
        } else if (tiled) {
            across = Tiled(rect.x, rect.width, pictureSize.x);
            up = Tiled(rect.y, rect.height, pictureSize.y);
        }
        const Vector2 atRest = PixelsAtRest(*this, *picture, mesh.pixelsPerUnit);
        if (UiAtlas::IsLarge(atRest)) {
            const UiAtlas::Large& large = UiAtlas::Current().LargeOf(picture, atRest);
            mesh.Use(large.texture, false);
            const bool isExact = large.texture->Size() == atRest && !picture->IsSliced() && !tiled;
            large.texture->SetFilter(isExact && IsOnPixels(*this) ? Texture::Filter::Nearest
                                                                  : Texture::Filter::Linear);
            if (share == 1 && !picture->IsSliced() && !tiled)
                mesh.open = {rect.x + large.open.x * rect.width, rect.y + large.open.y * rect.height,
                             large.open.width * rect.width, large.open.height * rect.height};
            if (isExact && share == 1) {
                for (const Rect& part : large.parts)
                    mesh.Quad({rect.x + part.x * rect.width, rect.y + part.y * rect.height,
                               part.width * rect.width, part.height * rect.height},
                              color, part);
                return;
            }
            uv = {0, 0, 1, 1};
        } else {
            const Vector2 pixels = PixelsOf(*this, *picture, mesh.pixelsPerUnit);
            const UiAtlas::Place& place = UiAtlas::Current().SpriteOf(
                picture, static_cast<int>(pixels.x), static_cast<int>(pixels.y), mesh.turned);
            uv = place.uv;
            mesh.UsePage(place.page);
            if (mesh.turned) {
                Soften(across, 0.5f / mesh.pixelsPerUnit, 0.5f / static_cast<float>(place.width));
                Soften(up, 0.5f / mesh.pixelsPerUnit, 0.5f / static_cast<float>(place.height));
            }
        }
    }
    if (share < 1) {
        bool level = fillFrom == FillFrom::Left || fillFrom == FillFrom::Right;
        bool fromEnd = fillFrom == FillFrom::Right || fillFrom == FillFrom::Top;
        Stops& stops = level ? across : up;
        float start = stops.front().at, length = stops.back().at - start;
        Cut(stops, fromEnd ? start + length * (1 - share) : start,
            fromEnd ? start + length : start + length * share);
    }
    for (size_t y = 1; y < up.size(); ++y)
        for (size_t x = 1; x < across.size(); ++x) {
            const Stop &left = across[x - 1], &right = across[x], &low = up[y - 1], &high = up[y];
            if (right.at <= left.at || high.at <= low.at) continue;
            mesh.Quad({left.at, low.at, right.at - left.at, high.at - low.at}, color,
                      {uv.x + left.picture * uv.width, uv.y + low.picture * uv.height,
                       (right.picture - left.picture) * uv.width, (high.picture - low.picture) * uv.height});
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
