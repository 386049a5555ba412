// Words on the canvas. Markup: <color=#rrggbb>…</color>, <size=n>…</size>, <sprite name=x>; what is no tag of
// these is shown as it stands. Texts that came from outside (a player's name) are `plain`: they hold no
// markup.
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
    float outline = 0; // its width in canvas units
    Color outlineColor{16 / 255.0f, 34 / 255.0f, 42 / 255.0f, 1};
    TextAlign align = TextAlign::Left;
    TextVertical vertical = TextVertical::Middle;
    bool wrap = false;                    // breaks lines at the rectangle's width
    bool plain = false;                   // no markup
    float lineSpacing = 1;                // of the font's own line height
    float smallestSize = 0;               // above 0: shrinks down to this to fit into the rectangle
    std::shared_ptr<SpriteAtlas> sprites; // for <sprite>; none: the common one

    Text();
    ~Text() override;

    // As wide as its longest line would be without wrapping; as high as its lines at the present width.
    float PreferredWidth();
    float PreferredHeight();

    // The characters that are shown, without markup; an inline sprite counts as one, a line end too.
    int CharacterCount();
    // In the node's own coordinates, as high as its line; behind the last: no width.
    Rect CharacterRect(int index);
    int CharacterAt(Vector2 localPoint); // the nearest gap between characters: 0 to CharacterCount()

    void Build(UiMesh& mesh) override;
    bool LooksDifferent() override;
    LayoutSizes Sizes(int axis) override;

    REFLECT(Text, Graphic, text, font, size, outline, outlineColor, align, vertical, wrap, plain, lineSpacing,
            smallestSize, sprites)

  private:
    TextLayout& Read();  // what the text says is up to date
    TextLayout& Place(); // and where it stands, too
    std::unique_ptr<TextLayout> layout_;
};

} // namespace engine
