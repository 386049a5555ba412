// Large textures ("pages") with copies of all glyphs and sprites, each at the size in which it is shown. This
// keeps everything sharp, and a whole window needs only a few draw calls. Colours are multiplied by their
// opacity.
#pragma once

#include <cstdint>
#include <future>
#include <map>
#include <memory>
#include <vector>

#include "engine/base/Math.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/painting/Font.h"

namespace engine {

class Texture;

class UiAtlas {
  public:
    UiAtlas();
    ~UiAtlas();
    static UiAtlas& Current();

    struct Region {
        int page = 0;
        int width = 0, height = 0; // pixels
        Rect uv;
        int left = 0, bottom = 0; // of glyphs: pixels from the pen
    };

    const Region& GlyphOf(const Font& font, uint32_t glyphIndex, float sizeInPixels, float outlinePixels,
                          int shiftInQuarterPixels);
    // Large sprites have no place in the atlas; their page is -1. Soft edges have a transparent pixel around
    // the sprite instead of a repetition of its edge.
    const Region& SpriteOf(const std::shared_ptr<Sprite>& sprite, int width, int height,
                           bool hasTransparentBorder = false);
    // Returns the sprite stretched to this size, with borders of `pixelsPerUnit` pixels per canvas unit.
    const Region& StretchedOf(const std::shared_ptr<Sprite>& sprite, int width, int height,
                              float pixelsPerUnit);

    // Large sprites have their own texture.
    static bool IsLarge(Vector2 sizeInPixels) { return sizeInPixels.x * sizeInPixels.y > 640 * 420; }
    struct LargeSprite {
        std::shared_ptr<Texture> texture;
        std::vector<Rect> visibleParts; // 0..1; everything outside of them is fully transparent
        Rect seeThroughArea;            // 0..1; everything outside of it is opaque
    };
    // Returns the sprite at this size, or at its original size if it would be huge or its size keeps
    // changing. The atlas only keeps the last size. A graphic that shows an earlier one holds that texture
    // itself.
    const LargeSprite& LargeSpriteOf(const std::shared_ptr<Sprite>& sprite, Vector2 sizeInPixels);
    // Scales the sprite on another thread, then sends it to the graphics card in parts, one per call. Returns
    // false when it is complete. Call it once per frame.
    bool Prepare(const std::shared_ptr<Sprite>& sprite, Vector2 sizeInPixels);

    // Returns whether a node is neither rotated nor scaled, so that its content can be aligned to pixels.
    static bool CanSnapToPixels(const Matrix4& localToWorld);

    Texture& Page(int index);
    static Vector2 WhiteUv(); // of a white spot, which is at the same place on every page

    // Clears the atlas if it has become too large or its textures are lost. Call it once per frame, before
    // anything is built.
    void Tidy();
    // Rises whenever the atlas is cleared, which makes all regions invalid.
    uint32_t Generation() const { return generation_; }

  private:
    struct AtlasPage;
    // Identifies a copy of a glyph or sprite. `variant` is the glyph and its shift, or how the sprite was
    // copied.
    struct Key {
        const void* owner;
        uint64_t variant, size;
        auto operator<=>(const Key&) const = default;
    };
    struct RegionEntry {
        Region region;
        std::weak_ptr<const void> sprite; // tells it from a later one at the same address
    };
    struct UnsentPicture {
        Picture picture;
        std::vector<Rect> visibleParts;
        Rect seeThroughArea;
        int nextRow = 0; // to send
    };
    struct LargeSpriteEntry {
        std::weak_ptr<const void> sprite;
        int width = 0, height = 0, requestedSizeCount = 0;
        std::future<UnsentPicture> pendingPicture; // valid until the result is fetched
        UnsentPicture unsentPicture;
        LargeSprite largeSprite;
    };
    LargeSpriteEntry& BeginScalingIfNeeded(const std::shared_ptr<Sprite>& sprite, Vector2 sizeInPixels);
    static bool SendNextRows(LargeSpriteEntry& spriteEntry);
    Region CopyToPage(const Picture& picture, bool repeatsEdge);

    std::vector<std::unique_ptr<AtlasPage>> pages_;
    std::map<Key, RegionEntry> regionsByKey_;
    std::map<const void*, LargeSpriteEntry> largeSprites_;
    std::map<const void*, int> copyCounts_; // of each sprite
    uint32_t generation_ = 1;
};

} // namespace engine
