#include "engine/ui/painting/TextMesh.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/base/Utf8.h"
#include "engine/render/DrawList.h"
#include "engine/ui/painting/Font.h"

namespace engine {

REGISTER_COMPONENT(TextMesh)

namespace {

constexpr float kPixels = 64; // height of a line in the picture

struct Line {
    std::vector<Font::Glyph> glyphs;
    float width = 0;
};

std::vector<Line> LinesOf(const std::string& text, const Font& font) {
    std::vector<Line> lines(1);
    for (char32_t character : FromUtf8(text)) {
        if (character == U'\n') {
            lines.emplace_back();
            continue;
        }
        lines.back().glyphs.push_back(font.GlyphOf(character));
        lines.back().width += lines.back().glyphs.back().advance * kPixels;
    }
    return lines;
}

void Put(Picture& onto, const Picture& glyph, int left, int bottom) {
    for (int y = 0; y < glyph.height; ++y)
        for (int x = 0; x < glyph.width; ++x) {
            const int toX = left + x, toY = bottom + y;
            if (toX < 0 || toY < 0 || toX >= onto.width || toY >= onto.height) continue;
            uint8_t& there = onto.At(toX, toY)[3]; // its opacity
            there = std::max(there, glyph.At(x, y)[3]);
        }
}

} // namespace

void TextMesh::Build() {
    drawn_ = text;
    const std::shared_ptr<Font> face = Font::Named(font);
    board_ = Mesh();
    if (!face || text.empty()) return;
    const std::vector<Line> lines = LinesOf(text, *face);
    const float high = face->LineHeight() * kPixels;
    const float wide = std::ranges::max(lines, {}, &Line::width).width;
    const auto rows = static_cast<float>(lines.size());
    Picture picture(static_cast<int>(std::ceil(wide)) + 2, static_cast<int>(std::ceil(high * rows)) + 2,
                    {1, 1, 1, 0});
    float base = high * rows - face->Ascent() * kPixels;
    for (const Line& line : lines) {
        float pen = (wide - line.width) / 2 + 1;
        for (const Font::Glyph& glyph : line.glyphs) {
            const float left = std::floor(pen);
            const Font::Drawing drawing = glyph.font->Draw(glyph.index, kPixels, 0, pen - left);
            Put(picture, drawing.picture, static_cast<int>(left) + drawing.left,
                static_cast<int>(base) + drawing.bottom + 1);
            pen += glyph.advance * kPixels;
        }
        base -= high;
    }

    const float metres = size / high;
    const Vector2 half = Vector2(picture.width, picture.height) * metres / 2.0f;
    board_.positions = {
        {-half.x, -half.y, 0}, {half.x, -half.y, 0}, {half.x, half.y, 0}, {-half.x, half.y, 0}};
    board_.normals.assign(4, -kForward);
    board_.uvs = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    board_.indices = {0, 2, 1, 0, 3, 2};
    board_.UpdateBounds();
    look_->SetTexture("_MainTex", std::make_shared<Texture>(std::move(picture), Texture::Filter::Smooth));
    look_->blended = look_->onSurface = true;
}

Bounds TextMesh::WorldBounds() const {
    if (drawn_ != text) const_cast<TextMesh*>(this)->Build();
    return Bounds{board_.boundsMin, board_.boundsMax}.Under(transform->LocalToWorld());
}

void TextMesh::Draw(DrawList& list) {
    if (drawn_ != text) Build();
    if (board_.indices.empty()) return;
    look_->SetTint(color);
    materials = {look_};
    list.Add(*this, board_, transform->LocalToWorld());
}

} // namespace engine
