// A typeface, and those that stand in for characters it lacks.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/render/pictures/Picture.h"

namespace engine {

class Font : public Asset {
  public:
    ~Font() override;

    // "strong", "text" or "chinese", as the look calls them, or the location of a font. The three come from
    // the built-in resources; while those lack them, from the system's own files. None, with a log line, if
    // nothing is found.
    static std::shared_ptr<Font> Named(const std::string& name);
    static std::shared_ptr<Font> FromBytes(std::string bytes, int face = 0); // throws AssetError

    // ---- Lengths at size 1 ----
    float LineHeight() const { return lineHeight_; }
    float Ascent() const { return ascent_; }
    float CapHeight() const { return capHeight_; } // of "H" above the base line

    struct Glyph {
        const Font* font; // this one or a stand-in
        uint32_t index;   // in that font; 0 draws its sign for missing ones
        float advance;    // to the next character
    };
    const Glyph& GlyphOf(char32_t character) const;

    // A glyph's opacity as a white picture, and where it lies: pixels from the pen to its lower left corner.
    // `outline` makes it that much fatter on all sides; `shift` (0..1 pixel) moves it to the right.
    struct Drawing {
        Picture picture;
        int left = 0, bottom = 0;
    };
    Drawing Draw(uint32_t index, float pixels, float outline, float shift) const;

  private:
    struct Face;
    Font();
    static std::shared_ptr<Font> FromFile(const std::string& path, int face);
    void Measure();

    std::unique_ptr<Face> face_;
    float lineHeight_ = 1, ascent_ = 1, capHeight_ = 0.7f;
    mutable std::unordered_map<char32_t, Glyph> glyphs_;
};

} // namespace engine
