// Tests markup, line breaks and measuring of texts, and text fields.
#include <SDL_events.h>
#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/InputField.h"

#include "engine/input/Input.h"
#include "engine/services/Screen.h"

using namespace engine;

namespace {

class TextTest : public testing::Test {
  protected:
    TextTest() {
        Screen::Resized(2160, 1080);
        canvas = Create("Canvas")->Add<Canvas>();
        text = Create("Text", canvas->object)->Add<Text>();
        text->Rectangle()->SetSizeDelta({400, 200});
        text->size = 40;
    }
    float WidthOf(const std::string& words) {
        text->text = words;
        return text->PreferredWidth();
    }
    Runtime runtime;
    Ref<Canvas> canvas;
    Ref<Text> text;
};

TEST_F(TextTest, OnlyKnownTagsAreMarkup) {
    float plainWidth = WidthOf("300 gold");
    EXPECT_GT(plainWidth, 100);
    EXPECT_EQ(WidthOf("<color=#ff0000>300</color> gold"), plainWidth);
    EXPECT_NEAR(WidthOf("<size=80>300 gold</size>"), plainWidth * 2, 0.1f);
    struct {
        const char* words;
        int characterCount;
    } cases[] = {{"a<b", 3},       {"<b>a</b>", 8}, {"<color=red>a", 12},  {"</color>a", 9},
                 {"<size=0>a", 9}, {"<", 1},        {"<color=#00ff00", 14}};
    for (const auto& [words, characterCount] : cases) {
        text->text = words;
        EXPECT_EQ(text->CharacterCount(), characterCount) << words;
    }
    text->text = "<sprite name=gold> 300";
    EXPECT_EQ(text->CharacterCount(), 4); // unknown sprites are left out
    auto atlas = std::make_shared<SpriteAtlas>();
    atlas->sprites.push_back(Sprite::Of(Picture(10, 10, {1, 1, 1, 1})));
    atlas->sprites[0]->name = "gold";
    text->sprites = atlas;
    text->text = "<sprite=0 name=gold> 300";
    EXPECT_EQ(text->CharacterCount(), 5);
    // Names of other players are shown as they are.
    text->plain = true;
    text->text = "<size=900>x";
    EXPECT_EQ(text->CharacterCount(), 11);
}

TEST_F(TextTest, LinesBreakBetweenWordsAndIdeographs) {
    text->wrap = true;
    text->align = TextAlign::Left;
    auto lineStarts = [&](const std::string& words, float width) {
        text->text = words;
        text->Rectangle()->SetWidth(width);
        std::string starts;
        float lastY = text->CharacterRect(0).y;
        for (int i = 0; i < text->CharacterCount(); ++i) {
            if (text->CharacterRect(i).y < lastY - 1) starts += std::to_string(i) + " ";
            lastY = text->CharacterRect(i).y;
        }
        return starts;
    };
    EXPECT_EQ(lineStarts("Gold pays the fees", 1000), "");
    EXPECT_EQ(lineStarts("Gold pays the fees", WidthOf("Gold pays") + 1), "10 ");
    EXPECT_EQ(lineStarts("Gold pays the fees", WidthOf("Gold pays") - 1), "5 14 ");
    EXPECT_EQ(lineStarts("one\ntwo", 1000), "4 ");
    EXPECT_EQ(lineStarts("开始狩猎，传说步枪", 170), "3 7 "); // four fit, but a comma can't begin a line
    EXPECT_EQ(lineStarts("开始“狩猎”", 130), "2 ");           // an opening quotation mark can't end a line
    EXPECT_EQ(lineStarts("WWWWWWWW", WidthOf("WWW") + 1), "3 6 ");
}

TEST_F(TextTest, CharactersHaveTheirPlaces) {
    text->align = TextAlign::Centre;
    text->text = "Start";
    float width = text->PreferredWidth();
    Rect first = text->CharacterRect(0), last = text->CharacterRect(4), end = text->CharacterRect(5);
    EXPECT_NEAR(first.x, -width / 2, 0.02f);
    EXPECT_NEAR(last.x + last.width, width / 2, 0.02f);
    EXPECT_NEAR(end.x, width / 2, 0.02f);
    EXPECT_NEAR(first.Centre().y, 0, 0.01f);
    EXPECT_EQ(text->CharacterAt({0, 0}), 2);
    EXPECT_EQ(text->CharacterAt({300, 0}), 5);

    text->smallestSize = 10;
    text->Rectangle()->SetWidth(width / 2);
    EXPECT_NEAR(text->CharacterRect(5).x - text->CharacterRect(0).x, width / 2, 0.1f);
    text->wrap = true;
    text->text = "Start Start Start";
    text->Rectangle()->SetSizeDelta({width, 60}); // too low for three lines
    EXPECT_LE(text->PreferredHeight(), 60);
}

TEST_F(TextTest, AFieldTakesTextFromKeyboardAndClipboard) {
    auto object = Create("Field", canvas->object);
    object->SetActive(false);
    object->Add<RectTransform>()->SetSizeDelta({800, 120});
    object->Add<Image>();
    auto field = object->Add<InputField>();
    field->value = text;
    field->limit = 8;
    std::string fieldEvents;
    field->onChanged.Add([&](std::string words) { fieldEvents += words + "|"; });
    field->onEndEdit.Add([&](std::string words) { fieldEvents += "end " + words; });
    object->SetActive(true);

    Input::Touch(0, TouchPhase::Began, {300, 0});
    Input::Touch(0, TouchPhase::Ended, {300, 0});
    Input::Type("Wr\xC3\xA9n");
    runtime.Step();
    Input::Press("backspace");
    Input::Press("left");
    Input::Type("<b");
    runtime.Step();
    EXPECT_EQ(fieldEvents, "Wr\xC3\xA9n|Wr\xC3\xA9|Wr<b\xC3\xA9|");
    EXPECT_EQ(text->CharacterCount(), 5);

    fieldEvents.clear();
    Input::Press("a", true);
    Input::Press("x", true);
    Input::Press("v", true);
    Input::Press("v", true); // cut off at the limit
    Input::Press("return");
    Input::Type("nobody listens");
    runtime.Step();
    EXPECT_EQ(fieldEvents, "|Wr<b\xC3\xA9|Wr<b\xC3\xA9Wr<|end Wr<b\xC3\xA9Wr<");
}

// Its keys produce no Latin letters, and send text even while Ctrl is held.
TEST_F(TextTest, ARussianKeyboardHasTheUsualShortcuts) {
    SDL_Event keyEvent{.type = SDL_KEYDOWN}, textEvent{.text = {.type = SDL_TEXTINPUT, .text = "\u043C"}};
    keyEvent.key.keysym = {.scancode = SDL_SCANCODE_V, .sym = 0x43C, .mod = KMOD_LCTRL};
    Input::Handle(keyEvent);
    Input::Handle(textEvent);
    runtime.Step();
    ASSERT_EQ(Input::KeyEvents().size(), 1u);
    EXPECT_EQ(Input::KeyEvents()[0].name, "v");
}

} // namespace
