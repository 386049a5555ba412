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
        float size, advance; // in canvas units, before the text is shrunk to fit
        Color color;
        bool hasColor;
        std::shared_ptr<Sprite> sprite;
        float x = 0;
        int line = 0;
    };
    struct Line {
        size_t first, end; // indices of its pieces
        float width, baseline = 0, left = 0, size = 0;
    };
    // What the pieces were made from.
    struct Source {
        std::string text, font;
        float size = -1;
        bool plain = false;
        const SpriteAtlas* sprites = nullptr;
        bool operator==(const Source&) const = default;
    } source;
    struct Frame {
        Rect rect;
        TextAlign align;
        TextVertical vertical;
        bool wrap;
        float lineSpacing, smallestSize;
        bool operator==(const Frame&) const = default;
    } frame;
    bool placed = false;
    int version = 0, drawnVersion = -1; // `version` rises whenever the characters get new positions
    float outline = 0;
    Color outlineColor;

    std::shared_ptr<Font> font;
    std::vector<Piece> pieces;
    std::vector<Line> lines;
    float shrunk = 1, height = 0;

    void Read(const SpriteAtlas* sprites);
    void Break(float width);
    float Widest() const;
};

namespace {

constexpr float kSpriteHeight = 1.15f; // relative to the font size
constexpr float kSpriteGap = 0.08f;

// Returns the tag at the start of `rest`, such as "color=#ff0000", or an empty string.
std::string_view TagAt(std::string_view rest) {
    size_t end = rest.find('>');
    return rest.empty() || rest[0] != '<' || end == std::string_view::npos ? std::string_view()
                                                                           : rest.substr(1, end - 1);
}

bool IsIdeograph(char32_t c) {
    return c >= 0x2E80 && c < 0xFB00;
}

// Punctuation that must not begin a line.
bool Closes(char32_t c) {
    return std::u32string_view(U"，。、；：？！）》」』”’…·%,.;:?!)").find(c) != std::u32string_view::npos;
}

// Punctuation that must not end a line.
bool Opens(char32_t c) {
    return std::u32string_view(U"（《「『“‘(").find(c) != std::u32string_view::npos;
}

} // namespace

void TextLayout::Read(const SpriteAtlas* sprites) {
    pieces.clear();
    font = Font::Named(source.font);
    if (!font) return;
    std::vector<Color> colors;
    std::vector<float> sizes{source.size};

    auto add = [&](std::string_view words) {
        for (char32_t character : FromUtf8(words)) {
            if (character == '\r') continue;
            const Font::Glyph& glyph = font->GlyphOf(character == '\t' ? ' ' : character);
            float advance = character == '\n' ? 0 : glyph.advance * sizes.back();
            pieces.push_back({character, glyph.font, glyph.index, sizes.back(), advance,
                              colors.empty() ? Color() : colors.back(), !colors.empty(), nullptr});
        }
    };
    std::string_view rest = source.text;
    while (!rest.empty()) {
        size_t open = source.plain ? std::string_view::npos : rest.find('<');
        add(rest.substr(0, open));
        if (open == std::string_view::npos) break;
        rest.remove_prefix(open);
        std::string_view tag = TagAt(rest);
        Color color;
        size_t name = tag.find("name=");
        if (tag.starts_with("color=") && ParseColor(std::string(tag.substr(6)).c_str(), color)) {
            colors.push_back(color);
        } else if (tag == "/color" && !colors.empty()) {
            colors.pop_back();
        } else if (tag.starts_with("size=") && std::atof(std::string(tag.substr(5)).c_str()) > 0) {
            sizes.push_back(
                std::min(static_cast<float>(std::atof(std::string(tag.substr(5)).c_str())), 1000.0f));
        } else if (tag == "/size" && sizes.size() > 1) {
            sizes.pop_back();
        } else if (tag.starts_with("sprite") && name != std::string_view::npos) {
            std::string_view wanted = tag.substr(name + 5);
            if (wanted.size() > 1 && wanted.front() == '"') wanted = wanted.substr(1, wanted.size() - 2);
            auto sprite = sprites ? sprites->Find(wanted) : nullptr;
            if (sprite) {
                float height = sizes.back() * kSpriteHeight;
                float width =
                    height * sprite->size.x / std::max(sprite->size.y, 1.0f) + 2 * kSpriteGap * sizes.back();
                pieces.push_back({0xFFFC, font.get(), 0, sizes.back(), width, Color(), false, sprite});
            }
        } else {
            add("<");
            rest.remove_prefix(1);
            continue;
        }
        rest.remove_prefix(tag.size() + 2);
    }
}

// Divides the pieces into lines. With a width of 0, lines only end at line breaks in the text.
void TextLayout::Break(float width) {
    lines.clear();
    size_t first = 0, canBreak = 0; // index after the last piece that may end a line
    float at = 0, size = 0;
    auto end = [&](size_t last) {
        Line line{first, last, 0};
        for (size_t i = first; i < last; ++i) {
            Piece& piece = pieces[i];
            piece.x = line.width;
            piece.line = static_cast<int>(lines.size());
            line.width += piece.advance * shrunk;
            line.size = std::max(line.size, piece.size * shrunk);
        }
        // Spaces at the end of a wrapped line take no room.
        float seen = line.width;
        for (size_t i = last; i > first && last < pieces.size() && pieces[i - 1].character == ' '; --i)
            seen = pieces[i - 1].x;
        line.width = seen;
        if (line.size == 0) line.size = size > 0 ? size : source.size * shrunk;
        size = line.size;
        lines.push_back(line);
        first = canBreak = last;
        at = 0;
    };
    for (size_t i = 0; i < pieces.size(); ++i) {
        const Piece& piece = pieces[i];
        if (piece.character == '\n') {
            end(i + 1);
            continue;
        }
        if (width > 0 && i > first) {
            bool afterBlank = pieces[i - 1].character == ' ' && piece.character != ' ';
            bool betweenIdeographs = (IsIdeograph(piece.character) || IsIdeograph(pieces[i - 1].character)) &&
                                     !Closes(piece.character) && !Opens(pieces[i - 1].character) &&
                                     piece.character != ' ';
            if (afterBlank || betweenIdeographs) canBreak = i;
        }
        if (width > 0 && piece.character != ' ' && i > first && at + piece.advance * shrunk > width + 0.01f) {
            size_t from = canBreak > first ? canBreak : i; // a word longer than the line breaks anywhere
            end(from);
            i = from - 1; // continues with the next line
            continue;
        }
        at += piece.advance * shrunk;
    }
    end(pieces.size());

    height = 0;
    for (Line& line : lines) height += line.size * (font ? font->LineHeight() : 1) * frame.lineSpacing;
}

float TextLayout::Widest() const {
    float widest = 0, at = 0;
    for (const Piece& piece : pieces) {
        at = piece.character == '\n' ? 0 : at + piece.advance;
        widest = std::max(widest, at);
    }
    return widest;
}

Text::Text() = default;
Text::~Text() = default;

TextLayout& Text::Read() {
    if (!layout_) layout_ = std::make_unique<TextLayout>();
    const SpriteAtlas* atlas = sprites ? sprites.get() : SpriteAtlas::Common().get();
    TextLayout::Source& known = layout_->source;
    if (known.text == text && known.size == size && known.font == font && known.plain == plain &&
        known.sprites == atlas)
        return *layout_;
    known = {text, font, size, plain, atlas};
    layout_->Read(atlas);
    layout_->placed = false;
    return *layout_;
}

TextLayout& Text::Place() {
    TextLayout& layout = Read();
    TextLayout::Frame wanted{Rectangle()->LocalRect(), align, vertical, wrap, lineSpacing, smallestSize};
    if (layout.placed && layout.frame == wanted) return layout;
    layout.frame = wanted;
    layout.placed = true;
    ++layout.version;
    const Rect& rect = wanted.rect;
    float width = wrap ? std::max(rect.width, 1.0f) : 0;
    layout.shrunk = 1;
    layout.Break(width);
    if (smallestSize > 0 && smallestSize < size) {
        float least = smallestSize / size;
        if (!wrap) {
            layout.shrunk = std::clamp(rect.width / std::max(layout.Widest(), 0.01f), least, 1.0f);
            if (layout.shrunk < 1) layout.Break(0);
        }
        while (wrap && layout.height > rect.height && layout.shrunk > least) {
            layout.shrunk = std::max(layout.shrunk * 0.95f, least);
            layout.Break(width);
        }
    }

    const Font* face = layout.font.get();
    float line = face ? face->LineHeight() : 1, ascent = face ? face->Ascent() : 1,
          pitch = line * lineSpacing;
    std::vector<TextLayout::Line>& lines = layout.lines;
    float below = 0; // from the first base line to the last
    for (size_t i = 1; i < lines.size(); ++i) below += lines[i].size * pitch;
    float free = rect.height - below - line * lines.front().size;
    float first =
        rect.y + rect.height - ascent * lines.front().size - free * 0.5f * static_cast<float>(vertical);
    for (size_t i = 0; i < lines.size(); ++i) {
        if (i > 0) first -= lines[i].size * pitch;
        lines[i].baseline = first;
        lines[i].left = rect.x + (rect.width - lines[i].width) * 0.5f * static_cast<float>(align);
    }
    return layout;
}

float Text::PreferredWidth() {
    return std::ceil(Read().Widest() * 100) / 100;
}
float Text::PreferredHeight() {
    return Place().height;
}

LayoutSizes Text::Sizes(int axis) {
    return {0, axis == 0 ? PreferredWidth() : PreferredHeight(), -1};
}

int Text::CharacterCount() {
    return static_cast<int>(Read().pieces.size());
}

Rect Text::CharacterRect(int index) {
    const TextLayout& layout = Place();
    int count = static_cast<int>(layout.pieces.size());
    if (index < 0 || index > count) return {};
    const TextLayout::Line* line = &layout.lines.back();
    float x = 0, width = 0;
    if (index < count) {
        const TextLayout::Piece& piece = layout.pieces[static_cast<size_t>(index)];
        line = &layout.lines[static_cast<size_t>(piece.line)];
        x = piece.x;
        width = piece.advance * layout.shrunk;
    } else if (line->end > line->first) {
        const TextLayout::Piece& last = layout.pieces[line->end - 1];
        x = last.x + last.advance * layout.shrunk;
    }
    const Font* face = layout.font.get();
    float height = line->size * (face ? face->LineHeight() : 1),
          ascent = line->size * (face ? face->Ascent() : 1);
    return {line->left + x, line->baseline + ascent - height, width, height};
}

int Text::CharacterAt(Vector2 point) {
    const TextLayout& layout = Place();
    int count = static_cast<int>(layout.pieces.size()), nearest = 0;
    float best = 1e30f;
    for (int i = 0; i <= count; ++i) {
        Rect rect = CharacterRect(i);
        // Vertical distances count more, so that the right line is found first.
        float away = std::abs(point.x - rect.x) + std::abs(point.y - rect.Centre().y) * 10;
        if (away < best) best = away, nearest = i;
    }
    return nearest;
}

bool Text::LooksDifferent() {
    TextLayout* before = layout_.get();
    if (!before || !before->placed || before->outline != outline || before->outlineColor != outlineColor)
        return true;
    Place(); // raises `version` if the text, its size or its alignment has changed
    return before->drawnVersion != before->version;
}

void Text::Build(UiMesh& mesh) {
    TextLayout& layout = Place();
    layout.outline = outline;
    layout.outlineColor = outlineColor;
    layout.drawnVersion = layout.version;
    mesh.snap = UiMesh::Snap::Whole;
    UiAtlas& atlas = UiAtlas::Current();
    float pixels = mesh.pixelsPerUnit;

    auto draw = [&](float border) {
        for (const TextLayout::Piece& piece : layout.pieces) {
            const TextLayout::Line& line = layout.lines[static_cast<size_t>(piece.line)];
            float x = (line.left + piece.x) * pixels, y = line.baseline * pixels,
                  size = piece.size * layout.shrunk;
            if (piece.sprite) {
                if (border > 0) continue;
                float height = size * kSpriteHeight,
                      width = height * piece.sprite->size.x / piece.sprite->size.y;
                Vector2 area = glm::max(glm::round(Vector2(width, height) * pixels), Vector2(1));
                const UiAtlas::Place& place =
                    atlas.SpriteOf(piece.sprite, static_cast<int>(area.x), static_cast<int>(area.y));
                if (place.page < 0) continue;
                mesh.UsePage(place.page);
                Vector2 min{std::round(x + kSpriteGap * size * pixels),
                            std::round(y + layout.font->CapHeight() * 0.5f * size * pixels - area.y * 0.5f)};
                mesh.Quad({min.x / pixels, min.y / pixels, area.x / pixels, area.y / pixels},
                          {1, 1, 1, color.a}, place.uv);
                continue;
            }
            if (piece.character <= ' ' || piece.character == 0x3000) continue;
            float left = std::floor(x * 4 + 0.5f) * 0.25f, whole = std::floor(left);
            const UiAtlas::Place& place =
                atlas.GlyphOf(*piece.font, piece.glyph, size * pixels, border * pixels,
                              static_cast<int>((left - whole) * 4));
            if (place.width == 0) continue;
            mesh.UsePage(place.page);
            Color tint = border > 0 ? outlineColor : piece.hasColor ? piece.color : color;
            if (border > 0 || piece.hasColor) tint.a *= color.a;
            Vector2 min{whole + static_cast<float>(place.left),
                        std::round(y) + static_cast<float>(place.bottom)};
            mesh.Quad({min.x / pixels, min.y / pixels, static_cast<float>(place.width) / pixels,
                       static_cast<float>(place.height) / pixels},
                      tint, place.uv);
        }
    };
    if (outline > 0) draw(outline);
    draw(0);
}

} // namespace engine
