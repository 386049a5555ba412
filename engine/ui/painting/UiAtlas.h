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

    struct Place {
        int page = 0;
        int width = 0, height = 0; // pixels
        Rect uv;
        int left = 0, bottom = 0; // of glyphs: pixels from the pen
    };

    const Place& GlyphOf(const Font& font, uint32_t index, float pixels, float outline, int quarterShift);
    // Large sprites have no place in the atlas; their page is -1. `soft` puts a transparent pixel around the
    // sprite instead of repeating its edge.
    const Place& SpriteOf(const std::shared_ptr<Sprite>& sprite, int width, int height, bool soft = false);
    // Returns the sprite stretched to this size, with borders of `scale` pixels per canvas unit.
    const Place& StretchedOf(const std::shared_ptr<Sprite>& sprite, int width, int height, float scale);

    // Large sprites have their own texture.
    static bool IsLarge(Vector2 pixels) { return pixels.x * pixels.y > 640 * 420; }
    struct Large {
        std::shared_ptr<Texture> texture;
        std::vector<Rect> parts; // 0..1; everything outside of them is fully transparent
        Rect open;               // 0..1; everything outside of it is opaque
    };
    // Returns the sprite at this size, or at its original size if it would be huge or its size keeps
    // changing. The atlas only keeps the last size. A graphic that shows an earlier one holds that texture
    // itself.
    const Large& LargeOf(const std::shared_ptr<Sprite>& sprite, Vector2 pixels);
    // Scales the sprite on another thread, then sends it to the graphics card in parts, one per call. Returns
    // false when it is complete. Call it once per frame.
    bool Prepare(const std::shared_ptr<Sprite>& sprite, Vector2 pixels);

    // Returns whether a node is neither rotated nor scaled, so that its content can be aligned to pixels.
    static bool IsOnPixels(const Matrix4& world);

    Texture& Page(int index);
    static Vector2 WhiteUv(); // of a white spot, which is at the same place on every page

    // Clears the atlas if it has become too large or its textures are lost. Call it once per frame, before
    // anything is built.
    void Tidy();
    // Rises whenever the atlas is cleared, which makes all places invalid.
    uint32_t Generation() const { return generation_; }

  private:
    struct OnePage;
    // Identifies a copy of a glyph or sprite. `a` is the glyph and its shift, or how the sprite was copied;
    // `b` is the size.
    struct Key {
        const void* owner;
        uint64_t a, b;
        auto operator<=>(const Key&) const = default;
    };
    struct Entry {
        Place place;
        std::weak_ptr<const void> life; // of the sprite, because a later one may get the same address
    };
    struct Unsent {
        Picture picture;
        std::vector<Rect> parts;
        Rect open;
        int row = 0; // the next row to send
    };
    struct LargeEntry {
        std::weak_ptr<const void> life;
        int width = 0, height = 0, sizes = 0;
        std::future<Unsent> making; // valid until the result is fetched
        Unsent unsent;
        Large made;
    };
    LargeEntry& Begin(const std::shared_ptr<Sprite>& sprite, Vector2 pixels);
    static bool Send(LargeEntry& entry);
    Place Put(const Picture& picture, bool spreads);

    std::vector<std::unique_ptr<OnePage>> pages_;
    std::map<Key, Entry> entries_;
    std::map<const void*, LargeEntry> large_;
    std::map<const void*, int> copies_; // of each sprite
    uint32_t generation_ = 1;
};

} // namespace engine
