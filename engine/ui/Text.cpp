#include "engine/ui/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

#include "engine/base/Utf8.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/painting/Font.h"
#include "engine/ui/painting/UiAtlas.h"

namespace engine {

REGISTER_COMPONENT(Text)

struct TextLayout {
    struct Piece { // a character or an inline sprite
        char32_t character;
        const Font* font;
        uint32_t glyph;
        float fontSize, advance; // in canvas units, before the text is shrunk to fit
        Color color;
        bool hasColor;
        std::shared_ptr<Sprite> sprite;
        float x = 0;
        int lineIndex = 0;
    };
    struct Line {
        size_t firstPiece, endPiece; // indices of its pieces
        float width, baseline = 0, left = 0, fontSize = 0;
    };
    // What the pieces were made from.
    struct Source {
        std::string text, font;
        float size = -1;
        bool plain = false;
        const SpriteAtlas* sprites = nullptr;
        bool operator==(const Source&) const = default;
    } source;
    // What the positions of the pieces depend on.
    struct Placement {
        Rect rect;
        TextAlign align;
        TextVertical vertical;
        bool wrap;
        float lineSpacing, smallestSize;
        bool operator==(const Placement&) const = default;
    } placement;
    bool isPlaced = false;
    int version = 0, drawnVersion = -1; // `version` rises whenever the characters get new positions
    float drawnOutline = 0;
    Color drawnOutlineColor;

    std::shared_ptr<Font> font;
    std::vector<Piece> pieces;
    std::vector<Line> lines;
    float scale = 1; // below 1 if the text is shrunk to fit
    float height = 0;

    void ReadPieces(const SpriteAtlas* sprites);
    void BreakLines(float maxLineWidth);
    float UnwrappedWidth() const;
};

namespace {

constexpr float kSpriteHeight = 1.15f; // relative to the font size
constexpr float kSpriteGap = 0.08f;

// Returns the tag at the start of the text, such as "color=#ff0000", or an empty string.
std::string_view LeadingTag(std::string_view text) {
    size_t tagEnd = text.find('>');
    return text.empty() || text[0] != '<' || tagEnd == std::string_view::npos ? std::string_view()
                                                                              : text.substr(1, tagEnd - 1);
}

bool IsIdeograph(char32_t character) {
    return character >= 0x2E80 && character < 0xFB00;
}

// Punctuation that must not begin a line.
bool IsClosingPunctuation(char32_t character) {
    return std::u32string_view(U"，。、；：？！）》」』”’…·%,.;:?!)").find(character) !=
           std::u32string_view::npos;
}

// Punctuation that must not end a line.
bool IsOpeningPunctuation(char32_t character) {
    return std::u32string_view(U"（《「『“‘(").find(character) != std::u32string_view::npos;
}

} // namespace

void TextLayout::ReadPieces(const SpriteAtlas* sprites) {
    pieces.clear();
    font = Font::Named(source.font);
    if (!font) return;
    std::vector<Color> colorStack;
    std::vector<float> sizeStack{source.size};

    auto addCharacters = [&](std::string_view text) {
        for (char32_t character : FromUtf8(text)) {
            if (character == '\r') continue;
            const Font::Glyph& glyph = font->GlyphOf(character == '\t' ? ' ' : character);
            float advance = character == '\n' ? 0 : glyph.advance * sizeStack.back();
            pieces.push_back({character, glyph.font, glyph.index, sizeStack.back(), advance,
                              colorStack.empty() ? Color() : colorStack.back(), !colorStack.empty(),
                              nullptr});
        }
    };
    std::string_view remainingText = source.text;
    while (!remainingText.empty()) {
        size_t tagStart = source.plain ? std::string_view::npos : remainingText.find('<');
        addCharacters(remainingText.substr(0, tagStart));
        if (tagStart == std::string_view::npos) break;
        remainingText.remove_prefix(tagStart);
        std::string_view tag = LeadingTag(remainingText);
        Color tagColor;
        size_t namePosition = tag.find("name=");
        if (tag.starts_with("color=") && ParseColor(std::string(tag.substr(6)).c_str(), tagColor)) {
            colorStack.push_back(tagColor);
        } else if (tag == "/color" && !colorStack.empty()) {
            colorStack.pop_back();
        } else if (tag.starts_with("size=") && std::atof(std::string(tag.substr(5)).c_str()) > 0) {
            sizeStack.push_back(
                std::min(static_cast<float>(std::atof(std::string(tag.substr(5)).c_str())), 1000.0f));
        } else if (tag == "/size" && sizeStack.size() > 1) {
            sizeStack.pop_back();
        } else if (tag.starts_with("sprite") && namePosition != std::string_view::npos) {
            std::string_view spriteName = tag.substr(namePosition + 5);
            if (spriteName.size() > 1 && spriteName.front() == '"')
                spriteName = spriteName.substr(1, spriteName.size() - 2);
            auto sprite = sprites ? sprites->Find(spriteName) : nullptr;
            if (sprite) {
                float spriteHeight = sizeStack.back() * kSpriteHeight;
                float spriteWidth = spriteHeight * sprite->size.x / std::max(sprite->size.y, 1.0f) +
                                    2 * kSpriteGap * sizeStack.back();
                pieces.push_back(
                    {0xFFFC, font.get(), 0, sizeStack.back(), spriteWidth, Color(), false, sprite});
            }
        } else {
            addCharacters("<");
            remainingText.remove_prefix(1);
            continue;
        }
        remainingText.remove_prefix(tag.size() + 2);
    }
}

// Divides the pieces into lines. With a maximum of 0, lines only end at line breaks in the text.
void TextLayout::BreakLines(float maxLineWidth) {
    lines.clear();
    size_t lineStart = 0, breakIndex = 0; // index after the last piece that may end a line
    float lineWidth = 0, previousFontSize = 0;
    auto endLine = [&](size_t lineEnd) {
        Line line{lineStart, lineEnd, 0};
        for (size_t i = lineStart; i < lineEnd; ++i) {
            Piece& piece = pieces[i];
            piece.x = line.width;
            piece.lineIndex = static_cast<int>(lines.size());
            line.width += piece.advance * scale;
            line.fontSize = std::max(line.fontSize, piece.fontSize * scale);
        }
        // Spaces at the end of a wrapped line take no room.
        float visibleWidth = line.width;
        for (size_t i = lineEnd; i > lineStart && lineEnd < pieces.size() && pieces[i - 1].character == ' ';
             --i)
            visibleWidth = pieces[i - 1].x;
        line.width = visibleWidth;
        if (line.fontSize == 0) line.fontSize = previousFontSize > 0 ? previousFontSize : source.size * scale;
        previousFontSize = line.fontSize;
        lines.push_back(line);
        lineStart = breakIndex = lineEnd;
        lineWidth = 0;
    };
    for (size_t i = 0; i < pieces.size(); ++i) {
        const Piece& piece = pieces[i];
        if (piece.character == '\n') {
            endLine(i + 1);
            continue;
        }
        if (maxLineWidth > 0 && i > lineStart) {
            bool isAfterBlank = pieces[i - 1].character == ' ' && piece.character != ' ';
            bool isBetweenIdeographs =
                (IsIdeograph(piece.character) || IsIdeograph(pieces[i - 1].character)) &&
                !IsClosingPunctuation(piece.character) && !IsOpeningPunctuation(pieces[i - 1].character) &&
                piece.character != ' ';
            if (isAfterBlank || isBetweenIdeographs) breakIndex = i;
        }
        if (maxLineWidth > 0 && piece.character != ' ' && i > lineStart &&
            lineWidth + piece.advance * scale > maxLineWidth + 0.01f) {
            // A word longer than the line breaks anywhere.
            size_t nextLineStart = breakIndex > lineStart ? breakIndex : i;
            endLine(nextLineStart);
            i = nextLineStart - 1; // continues with the next line
            continue;
        }
        lineWidth += piece.advance * scale;
    }
    endLine(pieces.size());

    height = 0;
    for (Line& line : lines)
        height += line.fontSize * (font ? font->LineHeight() : 1) * placement.lineSpacing;
}

float TextLayout::UnwrappedWidth() const {
    float maxLineWidth = 0, lineWidth = 0;
    for (const Piece& piece : pieces) {
        lineWidth = piece.character == '\n' ? 0 : lineWidth + piece.advance;
        maxLineWidth = std::max(maxLineWidth, lineWidth);
    }
    return maxLineWidth;
}

Text::Text() = default;
Text::~Text() = default;

TextLayout& Text::ReadCharacters() {
    if (!layout_) layout_ = std::make_unique<TextLayout>();
    const SpriteAtlas* atlas = sprites ? sprites.get() : SpriteAtlas::Common().get();
    TextLayout::Source& source = layout_->source;
    if (source.text == text && source.size == size && source.font == font && source.plain == plain &&
        source.sprites == atlas)
        return *layout_;
    source = {text, font, size, plain, atlas};
    layout_->ReadPieces(atlas);
    layout_->isPlaced = false;
    return *layout_;
}

TextLayout& Text::PlaceCharacters() {
    TextLayout& layout = ReadCharacters();
    TextLayout::Placement placement{
        Rectangle()->LocalRect(), align, vertical, wrap, lineSpacing, smallestSize};
    if (layout.isPlaced && layout.placement == placement) return layout;
    layout.placement = placement;
    layout.isPlaced = true;
    ++layout.version;
    const Rect& textRect = placement.rect;
    float maxLineWidth = wrap ? std::max(textRect.width, 1.0f) : 0;
    layout.scale = 1;
    layout.BreakLines(maxLineWidth);
    if (smallestSize > 0 && smallestSize < size) {
        float minScale = smallestSize / size;
        if (!wrap) {
            layout.scale =
                std::clamp(textRect.width / std::max(layout.UnwrappedWidth(), 0.01f), minScale, 1.0f);
            if (layout.scale < 1) layout.BreakLines(0);
        }
        while (wrap && layout.height > textRect.height && layout.scale > minScale) {
            layout.scale = std::max(layout.scale * 0.95f, minScale);
            layout.BreakLines(maxLineWidth);
        }
    }

    const Font* face = layout.font.get();
    float lineHeight = face ? face->LineHeight() : 1, ascent = face ? face->Ascent() : 1,
          lineDistance = lineHeight * lineSpacing;
    std::vector<TextLayout::Line>& lines = layout.lines;
    float baselineSpan = 0; // from the first base line to the last
    for (size_t i = 1; i < lines.size(); ++i) baselineSpan += lines[i].fontSize * lineDistance;
    float freeHeight = textRect.height - baselineSpan - lineHeight * lines.front().fontSize;
    float baseline = textRect.y + textRect.height - ascent * lines.front().fontSize -
                     freeHeight * 0.5f * static_cast<float>(vertical);
    for (size_t i = 0; i < lines.size(); ++i) {
        if (i > 0) baseline -= lines[i].fontSize * lineDistance;
        lines[i].baseline = baseline;
        lines[i].left = textRect.x + (textRect.width - lines[i].width) * 0.5f * static_cast<float>(align);
    }
    return layout;
}

float Text::PreferredWidth() {
    return std::ceil(ReadCharacters().UnwrappedWidth() * 100) / 100;
}
float Text::PreferredHeight() {
    return PlaceCharacters().height;
}

LayoutSizes Text::Sizes(int axis) {
    return {0, axis == 0 ? PreferredWidth() : PreferredHeight(), -1};
}

int Text::CharacterCount() {
    return static_cast<int>(ReadCharacters().pieces.size());
}

Rect Text::CharacterRect(int index) {
    const TextLayout& layout = PlaceCharacters();
    int pieceCount = static_cast<int>(layout.pieces.size());
    if (index < 0 || index > pieceCount) return {};
    const TextLayout::Line* line = &layout.lines.back();
    float xInLine = 0, width = 0;
    if (index < pieceCount) {
        const TextLayout::Piece& piece = layout.pieces[static_cast<size_t>(index)];
        line = &layout.lines[static_cast<size_t>(piece.lineIndex)];
        xInLine = piece.x;
        width = piece.advance * layout.scale;
    } else if (line->endPiece > line->firstPiece) {
        const TextLayout::Piece& lastPiece = layout.pieces[line->endPiece - 1];
        xInLine = lastPiece.x + lastPiece.advance * layout.scale;
    }
    const Font* face = layout.font.get();
    float height = line->fontSize * (face ? face->LineHeight() : 1),
          ascent = line->fontSize * (face ? face->Ascent() : 1);
    return {line->left + xInLine, line->baseline + ascent - height, width, height};
}

int Text::CharacterAt(Vector2 localPoint) {
    const TextLayout& layout = PlaceCharacters();
    int pieceCount = static_cast<int>(layout.pieces.size()), nearestIndex = 0;
    float minDistance = 1e30f;
    for (int i = 0; i <= pieceCount; ++i) {
        Rect characterRect = CharacterRect(i);
        // Vertical distances count more, so that the right line is found first.
        float distance =
            std::abs(localPoint.x - characterRect.x) + std::abs(localPoint.y - characterRect.Centre().y) * 10;
        if (distance < minDistance) minDistance = distance, nearestIndex = i;
    }
    return nearestIndex;
}

bool Text::LooksDifferent() {
    TextLayout* layout = layout_.get();
    if (!layout || !layout->isPlaced || layout->drawnOutline != outline ||
        layout->drawnOutlineColor != outlineColor)
        return true;
    PlaceCharacters(); // raises `version` if the text, its size or its alignment has changed
    return layout->drawnVersion != layout->version;
}

void Text::Build(UiMesh& mesh) {
    TextLayout& layout = PlaceCharacters();
    layout.drawnOutline = outline;
    layout.drawnOutlineColor = outlineColor;
    layout.drawnVersion = layout.version;
    mesh.snap = UiMesh::Snap::Whole;
    UiAtlas& atlas = UiAtlas::Current();
    float pixelsPerUnit = mesh.pixelsPerUnit;

    auto drawPieces = [&](float outlineWidth) {
        for (const TextLayout::Piece& piece : layout.pieces) {
            const TextLayout::Line& line = layout.lines[static_cast<size_t>(piece.lineIndex)];
            float penX = (line.left + piece.x) * pixelsPerUnit, penY = line.baseline * pixelsPerUnit,
                  fontSize = piece.fontSize * layout.scale;
            if (piece.sprite) {
                if (outlineWidth > 0) continue;
                float spriteHeight = fontSize * kSpriteHeight,
                      spriteWidth = spriteHeight * piece.sprite->size.x / piece.sprite->size.y;
                Vector2 sizeInPixels =
                    glm::max(glm::round(Vector2(spriteWidth, spriteHeight) * pixelsPerUnit), Vector2(1));
                const UiAtlas::Region& region = atlas.SpriteOf(piece.sprite, static_cast<int>(sizeInPixels.x),
                                                               static_cast<int>(sizeInPixels.y));
                if (region.page < 0) continue;
                mesh.UsePage(region.page);
                Vector2 min{std::round(penX + kSpriteGap * fontSize * pixelsPerUnit),
                            std::round(penY + layout.font->CapHeight() * 0.5f * fontSize * pixelsPerUnit -
                                       sizeInPixels.y * 0.5f)};
                mesh.Quad({min.x / pixelsPerUnit, min.y / pixelsPerUnit, sizeInPixels.x / pixelsPerUnit,
                           sizeInPixels.y / pixelsPerUnit},
                          {1, 1, 1, color.a}, region.uv);
                continue;
            }
            if (piece.character <= ' ' || piece.character == 0x3000) continue;
            float quarterPixelX = std::floor(penX * 4 + 0.5f) * 0.25f,
                  wholePixelX = std::floor(quarterPixelX);
            const UiAtlas::Region& region = atlas.GlyphOf(
                *piece.font, piece.glyph, fontSize * pixelsPerUnit, outlineWidth * pixelsPerUnit,
                static_cast<int>((quarterPixelX - wholePixelX) * 4));
            if (region.width == 0) continue;
            mesh.UsePage(region.page);
            Color tint = outlineWidth > 0 ? outlineColor : piece.hasColor ? piece.color : color;
            if (outlineWidth > 0 || piece.hasColor) tint.a *= color.a;
            Vector2 min{wholePixelX + static_cast<float>(region.left),
                        std::round(penY) + static_cast<float>(region.bottom)};
            mesh.Quad({min.x / pixelsPerUnit, min.y / pixelsPerUnit,
                       static_cast<float>(region.width) / pixelsPerUnit,
                       static_cast<float>(region.height) / pixelsPerUnit},
                      tint, region.uv);
        }
    };
    if (outline > 0) drawPieces(outline);
    drawPieces(0);
}

} // namespace engine
