#include "engine/ui/painting/UiAtlas.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstring>

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#include <stb_rect_pack.h>

#include "engine/frame/Runtime.h"
#include "engine/render/pictures/Resize.h"
#include "engine/render/pictures/Texture.h"

namespace engine {

namespace {

constexpr int kPageSize = 2048;
constexpr int kWhiteSpotSize = 4; // pixels; the spot is in the lower left corner
constexpr size_t kMaxPages = 3;   // 16 MB each
// A sprite is copied in at most this many sizes. If it needs more, it is being animated, and from then on the
// graphics card scales it.
constexpr int kMaxSizesPerSprite = 12;     // for sprites in the atlas
constexpr int kMaxSizesPerLargeSprite = 8; // for large sprites, which have their own texture
constexpr float kMaxLargePixels = 4e6f;
constexpr int kVisibilityCellSize = 32; // pixels

// Masks the first and the third byte of a pixel, so that one multiplication handles both.
constexpr uint32_t kBytePairMask = 0x00FF00FF;

// Returns a pixel with its colours multiplied by its opacity, rounded.
uint32_t PremultipliedPixel(uint32_t pixel) {
    const uint32_t alpha = pixel >> 24;
    if (alpha == 255) return pixel;
    auto dividedBy255 = [](uint32_t bytePair) {
        return (bytePair + kBytePairMask / 255 + (bytePair >> 8 & kBytePairMask)) >> 8 & kBytePairMask;
    };
    const uint32_t roundingOffset = kBytePairMask / 255 * 127;
    const uint32_t redBlue = dividedBy255((pixel & kBytePairMask) * alpha + roundingOffset);
    const uint32_t green = dividedBy255((pixel >> 8 & 0xFF) * alpha + roundingOffset);
    return redBlue | (green & 0xFF) << 8 | alpha << 24;
}

// Returns the sprite's part of its picture, scaled, with colours multiplied by their opacity.
Picture ScaledPicture(const Sprite& sprite, int width, int height) {
    Picture picture(sprite.width, sprite.height);
    for (int y = 0; y < sprite.height; ++y) {
        const uint8_t* sourceBytes = sprite.picture->At(sprite.x, sprite.y + y);
        uint8_t* targetBytes = picture.At(0, y);
        for (int x = 0; x < sprite.width; ++x, sourceBytes += 4, targetBytes += 4) {
            uint32_t pixel;
            std::memcpy(&pixel, sourceBytes, 4);
            pixel = PremultipliedPixel(pixel);
            std::memcpy(targetBytes, &pixel, 4);
        }
    }
    if (width == picture.width && height == picture.height) return picture;
    // `Resized` reads each pixel of a large picture many times, so it is halved first.
    while (picture.width >= width * 4 && picture.height >= height * 4 && picture.width % 2 == 0 &&
           picture.height % 2 == 0)
        picture = Halved(picture);
    return Resized(picture, width, height);
}

// Returns the parts of the picture that aren't fully transparent. Adjacent cells in a row are one part.
std::vector<Rect> VisibleParts(const Picture& picture) {
    const Vector2 pictureSize(picture.width, picture.height);
    std::vector<Rect> parts;
    for (int bottom = 0; bottom < picture.height; bottom += kVisibilityCellSize) {
        const int top = std::min(bottom + kVisibilityCellSize, picture.height);
        auto isCellVisible = [&](int left) {
            const int right = std::min(left + kVisibilityCellSize, picture.width);
            for (int y = bottom; y < top; ++y)
                for (int x = left; x < right; ++x)
                    if (picture.At(x, y)[3]) return true;
            return false;
        };
        for (int x = 0; x < picture.width; x += kVisibilityCellSize) {
            const int partLeft = x;
            while (x < picture.width && isCellVisible(x)) x += kVisibilityCellSize;
            if (x == partLeft) continue;
            const Vector2 min(partLeft, bottom), max(std::min(x, picture.width), top);
            parts.push_back({min.x / pictureSize.x, min.y / pictureSize.y, (max.x - min.x) / pictureSize.x,
                             (max.y - min.y) / pictureSize.y});
        }
    }
    return parts;
}

// Returns the bounds of everything that isn't opaque.
Rect SeeThroughAreaOf(const Picture& picture) {
    int left = picture.width, right = 0, bottom = picture.height, top = 0;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            if (picture.At(x, y)[3] == 255) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            bottom = std::min(bottom, y);
            top = y + 1;
        }
    if (!top) return {};
    const Vector2 pictureSize(picture.width, picture.height), min(left, bottom), max(right, top);
    return {min.x / pictureSize.x, min.y / pictureSize.y, (max.x - min.x) / pictureSize.x,
            (max.y - min.y) / pictureSize.y};
}

} // namespace

struct UiAtlas::AtlasPage {
    std::shared_ptr<Texture> texture;
    stbrp_context packer;
    std::vector<stbrp_node> packerNodes;

    AtlasPage() : texture(std::make_shared<Texture>(kPageSize, kPageSize)), packerNodes(kPageSize) {
        stbrp_init_target(&packer, kPageSize, kPageSize, packerNodes.data(), kPageSize);
        stbrp_rect whiteSpot{0, kWhiteSpotSize + 1, kWhiteSpotSize + 1, 0, 0, 0};
        stbrp_pack_rects(&packer, &whiteSpot, 1);
        texture->Write(0, 0, Picture(kWhiteSpotSize, kWhiteSpotSize, {1, 1, 1, 1}));
    }
};

UiAtlas::UiAtlas() = default;
UiAtlas::~UiAtlas() = default;
UiAtlas& UiAtlas::Current() {
    return Runtime::Current().Part<UiAtlas>();
}

Texture& UiAtlas::Page(int index) {
    if (pages_.empty()) pages_.push_back(std::make_unique<AtlasPage>());
    return *pages_[static_cast<size_t>(index)]->texture;
}

bool UiAtlas::CanSnapToPixels(const Matrix4& localToWorld) {
    return std::abs(localToWorld[0].x - 1) < 0.002f && std::abs(localToWorld[1].y - 1) < 0.002f &&
           std::abs(localToWorld[0].y) < 0.0005f && std::abs(localToWorld[1].x) < 0.0005f;
}

Vector2 UiAtlas::WhiteUv() {
    return Vector2(kWhiteSpotSize * 0.5f / kPageSize);
}

void UiAtlas::Tidy() {
    std::erase_if(largeSprites_, [](const auto& each) { return each.second.sprite.expired(); });
    // Textures are lost with the display that they were made for.
    const auto isTextureLost = [](const auto& each) {
        return each.second.largeSprite.texture && !each.second.largeSprite.texture->IsUploaded();
    };
    const bool isFull = pages_.size() > kMaxPages;
    if (!isFull && (pages_.empty() || pages_[0]->texture->IsUploaded()) &&
        std::ranges::none_of(largeSprites_, isTextureLost))
        return;
    pages_.clear();
    regionsByKey_.clear();
    largeSprites_.clear();
    copyCounts_.clear();
    ++generation_;
}

// Copies a picture to a page. `repeatsEdge` puts its outermost pixels around it once more, so that a
// stretched sprite stays solid up to its edge.
UiAtlas::Region UiAtlas::CopyToPage(const Picture& picture, bool repeatsEdge) {
    Region region;
    region.width = picture.width;
    region.height = picture.height;
    if (picture.width <= 0 || picture.height <= 0) return region;
    stbrp_rect packedRect{0, picture.width + 2, picture.height + 2, 0, 0, 0};
    for (size_t page = 0;; ++page) {
        if (page == pages_.size()) pages_.push_back(std::make_unique<AtlasPage>());
        if (!stbrp_pack_rects(&pages_[page]->packer, &packedRect, 1)) continue;
        region.page = static_cast<int>(page);
        break;
    }
    Picture framedPicture(picture.width + 2, picture.height + 2);
    for (int y = 0; y < framedPicture.height; ++y) {
        int sourceRow = std::clamp(y - 1, 0, picture.height - 1);
        if (!repeatsEdge && sourceRow != y - 1) continue;
        std::memcpy(framedPicture.At(1, y), picture.At(0, sourceRow), static_cast<size_t>(picture.width) * 4);
        if (!repeatsEdge) continue;
        std::memcpy(framedPicture.At(0, y), picture.At(0, sourceRow), 4);
        std::memcpy(framedPicture.At(framedPicture.width - 1, y), picture.At(picture.width - 1, sourceRow),
                    4);
    }
    Page(region.page).Write(packedRect.x, packedRect.y, framedPicture);
    constexpr float kUvPerPixel = 1.0f / kPageSize;
    region.uv = {static_cast<float>(packedRect.x + 1) * kUvPerPixel,
                 static_cast<float>(packedRect.y + 1) * kUvPerPixel,
                 static_cast<float>(picture.width) * kUvPerPixel,
                 static_cast<float>(picture.height) * kUvPerPixel};
    return region;
}

const UiAtlas::Region& UiAtlas::GlyphOf(const Font& font, uint32_t glyphIndex, float sizeInPixels,
                                        float outlinePixels, int shiftInQuarterPixels) {
    Key key{&font, uint64_t{glyphIndex} << 2 | static_cast<uint64_t>(shiftInQuarterPixels),
            static_cast<uint64_t>(std::lround(sizeInPixels * 64)) << 32 |
                static_cast<uint64_t>(std::lround(outlinePixels * 64))};
    auto [keyAndEntry, isNew] = regionsByKey_.try_emplace(key);
    Region& region = keyAndEntry->second.region;
    if (isNew) {
        Font::Drawing drawing = font.Draw(glyphIndex, sizeInPixels, outlinePixels,
                                          static_cast<float>(shiftInQuarterPixels) * 0.25f);
        region = CopyToPage(drawing.picture, false);
        region.left = drawing.left;
        region.bottom = drawing.bottom;
    }
    return region;
}

const UiAtlas::Region& UiAtlas::SpriteOf(const std::shared_ptr<Sprite>& sprite, int width, int height,
                                         bool hasTransparentBorder) {
    if (IsLarge({width, height})) {
        static const Region kNoRegion{-1, 0, 0, {0, 0, 1, 1}};
        return kNoRegion;
    }
    int& copyCount = copyCounts_[sprite.get()];
    if (copyCount >= kMaxSizesPerSprite) {
        // A sprite whose size keeps changing is copied at its original size, or at a half, a quarter and so
        // on, as long as that is large enough.
        int halvingCount = 0;
        while (sprite->width >> (halvingCount + 1) >= width && sprite->height >> (halvingCount + 1) >= height)
            ++halvingCount;
        width = std::max(sprite->width >> halvingCount, 1);
        height = std::max(sprite->height >> halvingCount, 1);
    }
    RegionEntry& regionEntry =
        regionsByKey_[{sprite.get(), hasTransparentBorder ? 3u : 0u,
                       static_cast<uint64_t>(width) << 32 | static_cast<uint64_t>(height)}];
    if (regionEntry.sprite.lock() != sprite) {
        regionEntry.sprite = sprite;
        regionEntry.region = CopyToPage(ScaledPicture(*sprite, width, height), !hasTransparentBorder);
        ++copyCount;
    }
    return regionEntry.region;
}

UiAtlas::LargeSpriteEntry& UiAtlas::BeginScalingIfNeeded(const std::shared_ptr<Sprite>& sprite,
                                                         Vector2 sizeInPixels) {
    LargeSpriteEntry& spriteEntry = largeSprites_[sprite.get()];
    if (spriteEntry.sprite.lock() != sprite) spriteEntry = {.sprite = sprite};
    const bool usesOriginalSize = sizeInPixels.x * sizeInPixels.y > kMaxLargePixels ||
                                  spriteEntry.requestedSizeCount >= kMaxSizesPerLargeSprite;
    const int width = usesOriginalSize ? sprite->width : static_cast<int>(sizeInPixels.x),
              height = usesOriginalSize ? sprite->height : static_cast<int>(sizeInPixels.y);
    if (width == spriteEntry.width && height == spriteEntry.height) return spriteEntry;
    spriteEntry.width = width;
    spriteEntry.height = height;
    ++spriteEntry.requestedSizeCount;
    spriteEntry.largeSprite = {};
    spriteEntry.pendingPicture =
        std::async(std::launch::async, [capturedSprite = sprite, width, height]() mutable {
            // Moves the sprite out of the lambda, which exists until the result is fetched. If the window is
            // closed, nothing fetches it, and the sprite would stay in memory.
            const std::shared_ptr<Sprite> ownSprite = std::move(capturedSprite);
            Picture picture = ScaledPicture(*ownSprite, width, height);
            std::vector<Rect> visibleParts = VisibleParts(picture);
            const Rect seeThroughArea = SeeThroughAreaOf(picture);
            return UnsentPicture{std::move(picture), std::move(visibleParts), seeThroughArea};
        });
    return spriteEntry;
}

// Sends some more rows to the graphics card, in a fraction of a frame. Returns false if all are sent.
bool UiAtlas::SendNextRows(LargeSpriteEntry& spriteEntry) {
    constexpr int kPixelsPerCall = 512 * 1024;
    if (spriteEntry.pendingPicture.valid()) {
        spriteEntry.unsentPicture = spriteEntry.pendingPicture.get();
        spriteEntry.largeSprite = {std::make_shared<Texture>(spriteEntry.width, spriteEntry.height),
                                   std::move(spriteEntry.unsentPicture.visibleParts),
                                   spriteEntry.unsentPicture.seeThroughArea};
    }
    int& nextRow = spriteEntry.unsentPicture.nextRow;
    const Picture& picture = spriteEntry.unsentPicture.picture;
    if (nextRow == picture.height) return false;
    Picture rows(picture.width,
                 std::min(std::max(kPixelsPerCall / picture.width, 1), picture.height - nextRow));
    std::memcpy(rows.rgba.data(), picture.At(0, nextRow), rows.rgba.size());
    spriteEntry.largeSprite.texture->Write(0, nextRow, rows);
    nextRow += rows.height;
    if (nextRow == picture.height) spriteEntry.unsentPicture = {};
    return !spriteEntry.unsentPicture.picture.rgba.empty();
}

const UiAtlas::LargeSprite& UiAtlas::LargeSpriteOf(const std::shared_ptr<Sprite>& sprite,
                                                   Vector2 sizeInPixels) {
    LargeSpriteEntry& spriteEntry = BeginScalingIfNeeded(sprite, sizeInPixels);
    for (bool hasMoreRows = true; hasMoreRows;) hasMoreRows = SendNextRows(spriteEntry);
    return spriteEntry.largeSprite;
}

bool UiAtlas::Prepare(const std::shared_ptr<Sprite>& sprite, Vector2 sizeInPixels) {
    LargeSpriteEntry& spriteEntry = BeginScalingIfNeeded(sprite, sizeInPixels);
    const bool isScaling =
        spriteEntry.pendingPicture.valid() &&
        spriteEntry.pendingPicture.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    return isScaling || SendNextRows(spriteEntry);
}

const UiAtlas::Region& UiAtlas::StretchedOf(const std::shared_ptr<Sprite>& sprite, int width, int height,
                                            float pixelsPerUnit) {
    if (!sprite->IsSliced()) return SpriteOf(sprite, width, height);
    RegionEntry& regionEntry =
        regionsByKey_[{sprite.get(), 2, static_cast<uint64_t>(width) << 32 | static_cast<uint64_t>(height)}];
    if (regionEntry.sprite.lock() == sprite) return regionEntry.region;
    regionEntry.sprite = sprite;
    Vector2 spritePixelsPerUnit =
        Vector2(sprite->width, sprite->height) / sprite->size; // of the sprite per canvas unit
    Picture originalPicture = ScaledPicture(*sprite, sprite->width, sprite->height),
            stretchedPicture(width, height);
    // Maps a pixel of the stretched picture to one of the sprite, along one axis.
    auto sourcePixel = [](int targetPixel, int targetPixels, float lowBorder, float highBorder,
                          float sourcePixelsPerUnit, float targetPixelsPerUnit, int sourcePixels) {
        float targetPosition = (static_cast<float>(targetPixel) + 0.5f) / targetPixelsPerUnit,
              targetUnits = static_cast<float>(targetPixels) / targetPixelsPerUnit;
        float sourceUnits = static_cast<float>(sourcePixels) / sourcePixelsPerUnit;
        float sourcePosition = targetPosition < lowBorder ? targetPosition
                               : targetPosition > targetUnits - highBorder
                                   ? sourceUnits - (targetUnits - targetPosition)
                                   : lowBorder + (targetPosition - lowBorder) /
                                                     std::max(targetUnits - lowBorder - highBorder, 0.01f) *
                                                     (sourceUnits - lowBorder - highBorder);
        return std::clamp(static_cast<int>(sourcePosition * sourcePixelsPerUnit), 0, sourcePixels - 1);
    };
    for (int y = 0; y < height; ++y) {
        int sourceRow = sourcePixel(y, height, sprite->slice.w, sprite->slice.y, spritePixelsPerUnit.y,
                                    pixelsPerUnit, originalPicture.height);
        for (int x = 0; x < width; ++x)
            std::memcpy(
                stretchedPicture.At(x, y),
                originalPicture.At(sourcePixel(x, width, sprite->slice.x, sprite->slice.z,
                                               spritePixelsPerUnit.x, pixelsPerUnit, originalPicture.width),
                                   sourceRow),
                4);
    }
    return regionEntry.region = CopyToPage(stretchedPicture, true);
}

} // namespace engine
