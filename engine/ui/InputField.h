// One line of text to write in, with keyboard, caret and clipboard.
#pragma once

#include <string>

#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace engine {

REFLECT_ENUM(InputKind, Any, Digits, Number, Password)

class InputField : public Control, public PointerClickHandler, public BeginDragHandler, public DragHandler {
  public:
    Ref<Text> value;     // shows what is written
    MaybeRef<Text> hint; // shown while nothing is
    InputKind kind = InputKind::Any;
    int limit = 0; // characters; 0: as many as one likes
    Event<std::string> onChanged, onEndEdit;

    const std::string& Written() const { return text_; }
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
    void OnUpdate() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent&) override {}
    void OnBeginDrag(PointerEvent&) override {}
    void OnDrag(PointerEvent& event) override;

    REFLECT(InputField, Control, text_, value, hint, kind, limit, onChanged, onEndEdit)

  private:
    friend class EventSystem;
    void Changed(bool tell);
    void Show();
    void Replace(const std::string& text); // what is selected, or nothing at the caret
    std::string text_, before_;
    int caret_ = 0, anchor_ = 0; // in characters; between both lies what is selected
    float blink_ = 0;
    Ref<Image> caretImage_, selection_;
};

} // namespace engine
