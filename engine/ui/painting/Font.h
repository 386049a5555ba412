// A font, with fallback fonts for characters that it lacks.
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

    // Returns the font "strong", "text" or "chinese", or the one at the given location. The three come from
    // the built-in resources or, if they aren't there, from the system's fonts. If there is no such font,
    // logs an error and returns null.
    static std::shared_ptr<Font> Named(const std::string& name);
    static std::shared_ptr<Font> FromBytes(std::string bytes, int faceIndex = 0); // throws AssetError

    // ---- Lengths at size 1 ----
    float LineHeight() const { return lineHeight_; }
    float Ascent() const { return ascent_; }
    float CapHeight() const { return capHeight_; } // of "H" above the base line

    struct Glyph {
        const Font* font; // this font or a fallback
        uint32_t index;   // in that font; 0 = its sign for missing characters
        float advance;    // to the next character
    };
    const Glyph& GlyphOf(char32_t character) const;

    // A rendered glyph in white, and the distance from the pen to the lower left corner of its picture, in
    // pixels. `outlinePixels` extends the glyph on all sides; `shiftPixels` (0..1) moves it to the right.
    struct Drawing {
        Picture picture;
        int left = 0, bottom = 0;
    };
    Drawing Draw(uint32_t glyphIndex, float sizeInPixels, float outlinePixels, float shiftPixels) const;

  private:
    struct Face;
    Font();
    static std::shared_ptr<Font> FromFile(const std::string& path, int faceIndex);
    void ReadMetrics();

    std::unique_ptr<Face> face_;
    float lineHeight_ = 1, ascent_ = 1, capHeight_ = 0.7f;
    mutable std::unordered_map<char32_t, Glyph> glyphs_;
};

} // namespace engine
