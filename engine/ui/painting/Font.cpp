#include "engine/ui/painting/Font.h"

#include <cmath>
#include <map>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/base/Log.h"

namespace engine {

namespace {

FT_Library FreeTypeLibrary() {
    static FT_Library library = [] {
        FT_Library newLibrary = nullptr;
        FT_Init_FreeType(&newLibrary);
        return newLibrary;
    }();
    return library;
}

struct SystemFontFile {
    const char *name, *path;
    int faceIndex;
};
constexpr SystemFontFile kSystemFontFiles[] = {
    {"strong", "/usr/share/fonts/truetype/noto/NotoSans-CondensedExtraBold.ttf", 0},
    {"text", "/usr/share/fonts/truetype/noto/NotoSans-CondensedSemiBold.ttf", 0},
    {"chinese", "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc", 2},
};

std::shared_ptr<Asset> ReadFont(const AssetSource& source) {
    return Font::FromBytes(source.bytes);
}
REGISTER_ASSET(Font, "font", (".ttf", ".otf", ".ttc"), ReadFont, nullptr)

} // namespace

struct Font::Face {
    std::string bytes; // FreeType reads from them until the face is closed
    FT_Face handle = nullptr;
    ~Face() { FT_Done_Face(handle); }
};

Font::Font() : face_(std::make_unique<Face>()) {}
Font::~Font() = default;

std::shared_ptr<Font> Font::FromBytes(std::string bytes, int faceIndex) {
    std::shared_ptr<Font> font(new Font);
    font->face_->bytes = std::move(bytes);
    const std::string& ownBytes = font->face_->bytes;
    if (FT_New_Memory_Face(FreeTypeLibrary(), reinterpret_cast<const FT_Byte*>(ownBytes.data()),
                           static_cast<FT_Long>(ownBytes.size()), faceIndex, &font->face_->handle) != 0)
        throw AssetError("no font that can be read");
    font->ReadMetrics();
    return font;
}

// Opens a font file without loading all of it, because some are large. Returns null if it can't be read.
std::shared_ptr<Font> Font::FromFile(const std::string& path, int faceIndex) {
    std::shared_ptr<Font> font(new Font);
    if (FT_New_Face(FreeTypeLibrary(), path.c_str(), faceIndex, &font->face_->handle) != 0) return nullptr;
    font->ReadMetrics();
    return font;
}

std::shared_ptr<Font> Font::Named(const std::string& name) {
    if (name.find('/') != std::string::npos) return Assets::Load<Font>(name);
    static std::map<std::string, std::shared_ptr<Font>> fontsByName;
    auto [nameAndFont, isNew] = fontsByName.try_emplace(name);
    if (!isNew) return nameAndFont->second;
    nameAndFont->second = Assets::LoadBuiltIn<Font>("Fonts/" + name);
    for (const SystemFontFile& file : kSystemFontFiles)
        if (!nameAndFont->second && name == file.name)
            nameAndFont->second = FromFile(file.path, file.faceIndex);
    if (!nameAndFont->second) Log::Error("there is no font \"" + name + "\"");
    return nameAndFont->second;
}

void Font::ReadMetrics() {
    FT_Face face = face_->handle;
    if (!FT_IS_SCALABLE(face)) throw AssetError("a font of fixed sizes");
    auto unitsPerEm = static_cast<float>(face->units_per_EM);
    ascent_ = static_cast<float>(face->ascender) / unitsPerEm;
    lineHeight_ = static_cast<float>(face->height) / unitsPerEm;
    if (FT_Load_Char(face, 'H', FT_LOAD_NO_SCALE) == 0 && face->glyph->metrics.height > 0)
        capHeight_ = static_cast<float>(face->glyph->metrics.horiBearingY) / unitsPerEm;
}

const Font::Glyph& Font::GlyphOf(char32_t character) const {
    auto [characterAndGlyph, isNew] = glyphs_.try_emplace(character);
    if (!isNew) return characterAndGlyph->second;
    Glyph& glyph = characterAndGlyph->second;
    FT_Face face = face_->handle;
    glyph = {this, FT_Get_Char_Index(face, character), 0};
    if (glyph.index == 0 && character > ' ')
        for (const char* fallbackFontName : {"strong", "chinese"}) {
            auto fallbackFont = Named(fallbackFontName);
            if (fallbackFont && fallbackFont.get() != this &&
                FT_Get_Char_Index(fallbackFont->face_->handle, character))
                return glyph = fallbackFont->GlyphOf(character);
        }
    if (FT_Load_Glyph(face, glyph.index, FT_LOAD_NO_SCALE) == 0)
        glyph.advance =
            static_cast<float>(face->glyph->metrics.horiAdvance) / static_cast<float>(face->units_per_EM);
    return glyph;
}

Font::Drawing Font::Draw(uint32_t glyphIndex, float sizeInPixels, float outlinePixels,
                         float shiftPixels) const {
    Drawing drawing;
    FT_Face face = face_->handle;
    FT_Set_Char_Size(face, 0, std::lround(sizeInPixels * 64), 72, 72);
    FT_Glyph glyph = nullptr;
    // Vertical hinting only: lines of text are sharp and keep their width.
    if (FT_Load_Glyph(face, glyphIndex, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return drawing;
    if (FT_Get_Glyph(face->glyph, &glyph) != 0) return drawing;
    if (outlinePixels > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(FreeTypeLibrary(), &stroker);
        FT_Stroker_Set(stroker, std::lround(outlinePixels * 64), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_MITER_FIXED, 3 << 16);
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    FT_Vector origin{std::lround(shiftPixels * 64), 0};
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &origin, true) == 0) {
        auto* bitmapGlyph = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = bitmapGlyph->bitmap;
        int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
        drawing.left = bitmapGlyph->left;
        drawing.bottom = bitmapGlyph->top - height;
        drawing.picture = Picture(width, height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                uint8_t opacity = bitmap.buffer[(height - 1 - y) * bitmap.pitch + x];
                std::fill_n(drawing.picture.At(x, y), 4, opacity);
            }
    }
    FT_Done_Glyph(glyph);
    return drawing;
}

} // namespace engine
