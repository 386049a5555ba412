// The pages that glyphs and sprites are copied to, each at the size in which it is shown: so a whole window
// is drawn in a few goes, and everything is sharp. White pages hold colours multiplied by their opacity.
#pragma once

#include <cstdint>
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
    // Pictures that are too large for a page have a texture of their own: then the page is -1.
    // `soft`: with a transparent pixel around it instead of its own edge again.
    const Place& SpriteOf(const std::shared_ptr<Sprite>& sprite, int width, int height, bool soft = false);
    // The sprite as it looks when stretched to this size, with its borders `scale` pixels a unit.
    const Place& StretchedOf(const std::shared_ptr<Sprite>& sprite, int width, int height, float scale);
    std::shared_ptr<Texture> TextureOf(const std::shared_ptr<Sprite>& sprite);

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
        std::shared_ptr<Texture> texture;
    };
    Place Put(const Picture& picture, bool spreads);

    std::vector<std::unique_ptr<OnePage>> pages_;
    std::map<Key, Entry> entries_;
    std::map<const void*, int> copies_; // of each sprite
    uint32_t generation_ = 1;
};

} // namespace engine
