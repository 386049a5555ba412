// A field to type a single line of text, with a caret and the clipboard.
#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Control.h"

namespace engine {

REFLECT_ENUM(InputKind, Any, Digits, Number, Password)

class InputField : public Control, public DragHandler {
  public:
    Ref<Text> value;        // shows the text
    MaybeRef<Text> hint;    // shown while the text is empty
    MaybeRef<Graphic> edge; // has `focusColor` while the field has the focus
    Color focusColor{0xDD / 255.0f, 0xF2 / 255.0f, 0x47 / 255.0f, 1};
    InputKind kind = InputKind::Any;
    int limit = 0; // in characters; 0 = unlimited
    Event<std::string> onChanged, onEndEdit;
    Event<> onEnter; // after `onEndEdit`, if the player pressed Enter

    std::string Written() const;
    void Write(const std::string& text);
    void WriteSilently(const std::string& text);

    bool IsFocused() const;
    void Focus();
    void EndEdit();

    // Called by the event system for keyboard input.
    void Type(const std::string& text);
    void Key(const std::string& keyName, bool isControlDown, bool isShiftDown);

    void OnCreated() override;
    void OnDisabled() override;
    void OnLateUpdate() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

    REFLECT(InputField, Control, value, hint, edge, focusColor, kind, limit, onChanged, onEndEdit)

  private:
    bool IsAllowed(char32_t character) const;
    void ReplaceSelection(const std::u32string& text); // replaces the selection, or inserts at the caret
    void MoveCaret(int offset, bool extendsSelection);
    void ReportChange();
    void UpdateDisplay();

    std::u32string text_;
    int caretOffset_ = 0, anchorOffset_ = 0; // the text between them is selected
    Ref<Image> caretImage_, selectionImage_;
    Color unfocusedEdgeColor_;
    TextAlign normalAlign_ = TextAlign::Left;
    double caretMoveTime_ = 0; // time of the caret's last move; it blinks from then on
};

} // namespace engine
