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

constexpr float kLinePixels = 64; // height of a line in the picture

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
        lines.back().width += lines.back().glyphs.back().advance * kLinePixels;
    }
    return lines;
}

void DrawGlyph(Picture& picture, const Picture& glyph, int left, int bottom) {
    for (int y = 0; y < glyph.height; ++y)
        for (int x = 0; x < glyph.width; ++x) {
            const int targetX = left + x, targetY = bottom + y;
            if (targetX < 0 || targetY < 0 || targetX >= picture.width || targetY >= picture.height) continue;
            uint8_t& opacity = picture.At(targetX, targetY)[3];
            opacity = std::max(opacity, glyph.At(x, y)[3]);
        }
}

} // namespace

void TextMesh::BuildMesh() {
    drawnText_ = text;
    const std::shared_ptr<Font> face = Font::Named(font);
    mesh_ = Mesh();
    if (!face || text.empty()) return;
    const std::vector<Line> lines = LinesOf(text, *face);
    const float lineHeight = face->LineHeight() * kLinePixels;
    const float textWidth = std::ranges::max(lines, {}, &Line::width).width;
    const auto lineCount = static_cast<float>(lines.size());
    Picture picture(static_cast<int>(std::ceil(textWidth)) + 2,
                    static_cast<int>(std::ceil(lineHeight * lineCount)) + 2, {1, 1, 1, 0});
    float baseline = lineHeight * lineCount - face->Ascent() * kLinePixels;
    for (const Line& line : lines) {
        float penX = (textWidth - line.width) / 2 + 1;
        for (const Font::Glyph& glyph : line.glyphs) {
            const float wholePenX = std::floor(penX);
            const Font::Drawing drawing = glyph.font->Draw(glyph.index, kLinePixels, 0, penX - wholePenX);
            DrawGlyph(picture, drawing.picture, static_cast<int>(wholePenX) + drawing.left,
                      static_cast<int>(baseline) + drawing.bottom + 1);
            penX += glyph.advance * kLinePixels;
        }
        baseline -= lineHeight;
    }

    const float metresPerPixel = size / lineHeight;
    const Vector2 halfSize = Vector2(picture.width, picture.height) * metresPerPixel / 2.0f;
    mesh_.positions = {{-halfSize.x, -halfSize.y, 0},
                       {halfSize.x, -halfSize.y, 0},
                       {halfSize.x, halfSize.y, 0},
                       {-halfSize.x, halfSize.y, 0}};
    mesh_.normals.assign(4, -kForward);
    mesh_.uvs = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    mesh_.indices = {0, 2, 1, 0, 3, 2};
    mesh_.UpdateBounds();
    material_->SetTexture("_MainTex", std::make_shared<Texture>(std::move(picture), Texture::Filter::Smooth));
    material_->blended = material_->onSurface = true;
}

Bounds TextMesh::WorldBounds() const {
    if (drawnText_ != text) const_cast<TextMesh*>(this)->BuildMesh();
    return Bounds{mesh_.boundsMin, mesh_.boundsMax}.Under(transform->LocalToWorld());
}

void TextMesh::Draw(DrawList& list) {
    if (drawnText_ != text) BuildMesh();
    if (mesh_.indices.empty()) return;
    material_->SetTint(color);
    materials = {material_};
    list.Add(*this, mesh_, transform->LocalToWorld());
}

} // namespace engine
