// The pages that glyphs and sprites are copied to, each at the size in which it is shown: so a whole window
// is drawn in a few goes, and everything is sharp. White pages hold colours multiplied by their opacity.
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
    // What is large has no place: then the page is -1.
    // `soft`: with a transparent pixel around it instead of its own edge again.
    const Place& SpriteOf(const std::shared_ptr<Sprite>& sprite, int width, int height, bool soft = false);
    // The sprite as it looks when stretched to this size, with its borders `scale` pixels a unit.
    const Place& StretchedOf(const std::shared_ptr<Sprite>& sprite, int width, int height, float scale);

    // What is large has a texture of its own.
    static bool IsLarge(Vector2 pixels) { return pixels.x * pixels.y > 640 * 420; }
    struct Large {
        std::shared_ptr<Texture> texture;
        std::vector<Rect> parts; // 0..1: all that isn't see-through lies there
        Rect open;               // 0..1: all that isn't opaque
    };
    // At that size, or else at the sprite's own: where it is enormous, or keeps growing. One size at a time:
    // who still shows another one keeps its texture.
    const Large& LargeOf(const std::shared_ptr<Sprite>& sprite, Vector2 pixels);
    // Makes it beside the game and then sends it bit by bit, once a frame; false when all is there.
    bool Prepare(const std::shared_ptr<Sprite>& sprite, Vector2 pixels);

    // Of a node that is neither turned nor scaled: what it shows can lie exactly on pixels.
    static bool IsOnPixels(const Matrix4& world);

    Texture& Page(int index);
    static Vector2 WhiteUv(); // a white spot, at the same place on every page

    // Once a frame, before anything is built: throws everything out when there is too much of it.
    void Tidy();
    uint32_t Generation() const { return generation_; } // rises then: all places are void

  private:
    struct OnePage;
    struct Key {
        const void* owner;
        uint64_t a, b;
        auto operator<=>(const Key&) const = default;
    };
    struct Entry {
        Place place;
        std::weak_ptr<const void> life; // of the sprite: another may come to lie where it was
    };
    struct Unsent {
        Picture picture;
        std::vector<Rect> parts;
        Rect open;
        int row = 0; // the next one
    };
    struct LargeEntry {
        std::weak_ptr<const void> life;
        int width = 0, height = 0, sizes = 0;
        std::future<Unsent> making; // until somebody takes it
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
