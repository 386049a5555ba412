// One line of text to write in, with keyboard, caret and clipboard.
#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Control.h"

namespace engine {

REFLECT_ENUM(InputKind, Any, Digits, Number, Password)

class InputField : public Control, public DragHandler {
  public:
    Ref<Text> value;        // shows what is written
    MaybeRef<Text> hint;    // shown while nothing is
    MaybeRef<Graphic> edge; // wears `focusColor` while it is written in
    Color focusColor{0xDD / 255.0f, 0xF2 / 255.0f, 0x47 / 255.0f, 1};
    InputKind kind = InputKind::Any;
    int limit = 0; // characters; 0: as many as one likes
    Event<std::string> onChanged, onEndEdit;
    Event<> onEnter; // after the latter

    std::string Written() const;
    void Write(const std::string& text);
    void WriteSilently(const std::string& text);

    bool IsFocused() const;
    void Focus();
    void EndEdit();

    // From the keyboard.
    void Type(const std::string& text);
    void Key(const std::string& name, bool control, bool shift);

    void OnCreated() override;
    void OnDisabled() override;
    void OnLateUpdate() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

    REFLECT(InputField, Control, value, hint, edge, focusColor, kind, limit, onChanged, onEndEdit)

  private:
    bool Allows(char32_t character) const;
    void Replace(const std::u32string& text); // what is selected, or nothing at the caret
    void MoveTo(int place, bool selects);
    void Tell();
    void Show();

    std::u32string text_;
    int caret_ = 0, anchor_ = 0; // what lies between them is selected
    Ref<Image> caretImage_, selection_;
    Color edgeColor_;
    TextAlign align_ = TextAlign::Left;
    double moved_ = 0; // the caret blinks from then on
};

} // namespace engine
