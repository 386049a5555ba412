// Builds widgets in the game's style without templates, for the pictures that tests compare.
#pragma once

#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"

namespace engine {

class Gallery {
  public:
    explicit Gallery(std::string folder) : folder_(std::move(folder)) {}

    static Color Hex(const char* text) {
        Color color;
        if (!ParseColor(text, color)) throw std::runtime_error(std::string("no colour: ") + text);
        return color;
    }
    // Positions are measured from the parent's upper left corner.
    static Ref<RectTransform> Node(const Ref<RectTransform>& parent, float x, float y, float width,
                                   float height, const char* name = "Node") {
        auto rect = Create(name, parent->object)->Add<RectTransform>();
        rect->SetAnchors({0, 1}, {0, 1});
        rect->SetPivot({0.5f, 0.5f});
        rect->SetSizeDelta({width, height});
        rect->SetAnchoredPosition({x + width / 2, -y - height / 2});
        return rect;
    }
    Ref<Image> Picture(const Ref<RectTransform>& parent, const char* sprite, const char* tint, float x,
                       float y, float width, float height, float alpha = 1) {
        auto image = Node(parent, x, y, width, height, sprite)->object->Add<Image>();
        if (*sprite) image->sprite = Load(sprite);
        image->color = Hex(tint);
        image->color.a = alpha;
        return image;
    }
    static Ref<Text> Label(const Ref<RectTransform>& parent, const std::string& words, float size,
                           const char* color, float x, float y, float width, float height,
                           TextAlign align = TextAlign::Left, const char* font = "strong") {
        auto text = Node(parent, x, y, width, height, "Text")->object->Add<Text>();
        text->text = words;
        text->size = size;
        text->font = font;
        text->color = Hex(color);
        text->align = align;
        return text;
    }
    Ref<Button> MakeButton(const Ref<RectTransform>& parent, const char* tint, const std::string& words,
                           const char* textColor, float size, float x, float y, float width, float height,
                           bool hasStripes = false) {
        auto background = Picture(parent, "button_flat", tint, x, y, width, height);
        auto button = background->object->Add<Button>();
        button->sink = 8;
        if (hasStripes)
            Picture(background->Get<RectTransform>(), "tape", "#B7CC2B", width - 16 - (height - 10) * 0.62f,
                    0, (height - 10) * 0.62f, height - 10, 0.75f);
        Label(background->Get<RectTransform>(), words, size, textColor, 0, 0, width, height - 10,
              TextAlign::Centre);
        return button;
    }

    std::shared_ptr<Sprite> Load(const std::string& name) {
        auto& sprite = sprites_[name];
        if (sprite) return sprite;
        std::ifstream file(folder_ + "/" + name + ".png", std::ios::binary);
        std::stringstream bytes;
        bytes << file.rdbuf();
        static const std::map<std::string, Vector4> slices{
            {"slab", {40, 40, 12, 12}},   {"slab_line", {40, 40, 12, 12}}, {"chip", {18, 18, 4, 4}},
            {"tag_head", {64, 0, 14, 0}}, {"tag_body", {14, 8, 14, 14}},   {"button_flat", {24, 24, 14, 16}},
            {"bar", {8, 8, 8, 8}}};
        auto slice = slices.find(name);
        sprite = Sprite::Of(Picture::Read(bytes.str()), slice == slices.end() ? Vector4(0) : slice->second);
        sprite->name = name;
        return sprite;
    }

  private:
    std::string folder_;
    std::map<std::string, std::shared_ptr<Sprite>> sprites_;
};

} // namespace engine
