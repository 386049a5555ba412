// Shows a text on the canvas. Markup: <color=#rrggbb>…</color>, <size=n>…</size>, <sprite name=x>. Other tags
// are shown as they are. Texts from outside, such as a player's name, should be `plain`, so that they can't
// contain markup.
#pragma once

#include <memory>
#include <string>

#include "engine/ui/Graphic.h"
#include "engine/ui/layout/LayoutElement.h"
#include "engine/ui/painting/SpriteAtlas.h"

namespace engine {

REFLECT_ENUM(TextAlign, Left, Centre, Right)
REFLECT_ENUM(TextVertical, Top, Middle, Bottom)

struct TextLayout;

class Text : public Graphic, public LayoutSource {
  public:
    std::string text;
    std::string font = "strong"; // "strong", "text" or the location of a font
    float size = 36;
    float outline = 0; // width in canvas units
    Color outlineColor{16 / 255.0f, 34 / 255.0f, 42 / 255.0f, 1};
    TextAlign align = TextAlign::Left;
    TextVertical vertical = TextVertical::Middle;
    bool wrap = false;      // breaks lines at the rectangle's width
    bool plain = false;     // shows markup as ordinary text
    float lineSpacing = 1;  // relative to the font's line height
    float smallestSize = 0; // if above 0, shrinks the text down to this size to fit it into the rectangle
    std::shared_ptr<SpriteAtlas> sprites; // for <sprite>; null = `SpriteAtlas::Common`

    Text();
    ~Text() override;

    // The width of the longest line without wrapping; the height of all lines at the current width.
    float PreferredWidth();
    float PreferredHeight();

    // Returns the number of visible characters, without markup. Inline sprites and line breaks count as one.
    int CharacterCount();
    // Returns the rectangle of a character in the node's coordinates, as high as its line. For
    // `CharacterCount()` returns the end of the text, with a width of 0.
    Rect CharacterRect(int index);
    int CharacterAt(Vector2 localPoint); // the nearest gap between characters: 0 to CharacterCount()

    void Build(UiMesh& mesh) override;
    bool LooksDifferent() override;
    LayoutSizes Sizes(int axis) override;

    REFLECT(Text, Graphic, text, font, size, outline, outlineColor, align, vertical, wrap, plain, lineSpacing,
            smallestSize, sprites)

  private:
    TextLayout& ReadCharacters();  // updates the characters
    TextLayout& PlaceCharacters(); // also updates their positions
    std::unique_ptr<TextLayout> layout_;
};

} // namespace engine
