#include "engine/ui/controls/InputField.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include <SDL_keyboard.h>
#include <SDL_video.h>

#include "engine/base/Utf8.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"
#include "engine/services/Application.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/RectMask.h"

namespace engine {

REGISTER_COMPONENT(InputField)

void InputField::OnCreated() {
    if (!value) return;
    if (edge) unfocusedEdgeColor_ = edge->color;
    text_ = FromUtf8(value->text);
    normalAlign_ = value->align;
    value->plain = true; // typed text can't contain markup
    value->wrap = false;
    value->smallestSize = 0; // long texts are scrolled instead
    value->object->GetOrAdd<RectMask>();
    caretOffset_ = anchorOffset_ = static_cast<int>(text_.size());
    UpdateDisplay();
}

void InputField::OnDisabled() {
    Control::OnDisabled();
    EndEdit();
}

std::string InputField::Written() const {
    return ToUtf8(text_);
}

void InputField::Write(const std::string& text) {
    std::u32string oldText = text_;
    WriteSilently(text);
    if (text_ != oldText) ReportChange();
}

void InputField::WriteSilently(const std::string& text) {
    const std::u32string oldText = std::exchange(text_, {});
    for (char32_t character : FromUtf8(text))
        if (IsAllowed(character)) text_ += character;
    if (limit > 0 && text_.size() > static_cast<size_t>(limit)) text_.resize(static_cast<size_t>(limit));
    size_t newCaretOffset = text_.size();
    // If the game corrects the text while the player types, the caret stays after the same characters, as far
    // as they are still there.
    if (IsFocused()) {
        newCaretOffset = 0;
        for (char32_t character : oldText.substr(0, static_cast<size_t>(caretOffset_)))
            if (newCaretOffset < text_.size() && text_[newCaretOffset] == character) ++newCaretOffset;
    }
    caretOffset_ = anchorOffset_ = static_cast<int>(newCaretOffset);
    UpdateDisplay();
}

bool InputField::IsAllowed(char32_t character) const {
    if (character < ' ' || character == 127) return false;
    bool isDigit = character >= '0' && character <= '9';
    if (kind == InputKind::Digits) return isDigit;
    if (kind == InputKind::Number) return isDigit || character == '-' || character == '.';
    return true;
}

void InputField::ReportChange() {
    onChanged.Raise(Written());
}

// ---- Focus ----

bool InputField::IsFocused() const {
    return EventSystem::Current().Focus() == this;
}

void InputField::Focus() {
    if (IsFocused() || !IsInteractable()) return;
    EventSystem& eventSystem = EventSystem::Current();
    if (Ref<InputField> focusedField = eventSystem.Focus()) focusedField->EndEdit();
    eventSystem.SetFocus(this);
    caretMoveTime_ = Time::realTime;
    if (SDL_GetKeyboardFocus() || SDL_HasScreenKeyboardSupport()) SDL_StartTextInput();
    UpdateDisplay();
}

void InputField::EndEdit() {
    if (!World::Exists() || !IsFocused()) return;
    EventSystem::Current().SetFocus(nullptr);
    if (SDL_HasScreenKeyboardSupport()) SDL_StopTextInput();
    anchorOffset_ = caretOffset_;
    UpdateDisplay();
    onEndEdit.Raise(Written());
}

// ---- Writing ----

void InputField::ReplaceSelection(const std::u32string& text) {
    int selectionStart = std::min(caretOffset_, anchorOffset_),
        selectionEnd = std::max(caretOffset_, anchorOffset_);
    std::u32string allowedText;
    for (char32_t character : text)
        if (IsAllowed(character)) allowedText += character;
    if (limit > 0) {
        int freeLength = limit - static_cast<int>(text_.size()) + selectionEnd - selectionStart;
        allowedText.resize(std::min(allowedText.size(), static_cast<size_t>(std::max(freeLength, 0))));
    }
    std::u32string oldText = text_;
    text_.replace(static_cast<size_t>(selectionStart), static_cast<size_t>(selectionEnd - selectionStart),
                  allowedText);
    MoveCaret(selectionStart + static_cast<int>(allowedText.size()), false);
    if (text_ != oldText) ReportChange();
}

void InputField::MoveCaret(int offset, bool extendsSelection) {
    caretOffset_ = std::clamp(offset, 0, static_cast<int>(text_.size()));
    if (!extendsSelection) anchorOffset_ = caretOffset_;
    caretMoveTime_ = Time::realTime;
    UpdateDisplay();
}

void InputField::Type(const std::string& text) {
    ReplaceSelection(FromUtf8(text));
}

void InputField::Key(const std::string& keyName, bool isControlDown, bool isShiftDown) {
    int selectionStart = std::min(caretOffset_, anchorOffset_),
        selectionEnd = std::max(caretOffset_, anchorOffset_), textLength = static_cast<int>(text_.size());
    auto selectedText = [&] {
        return ToUtf8(std::u32string_view(text_).substr(static_cast<size_t>(selectionStart),
                                                        static_cast<size_t>(selectionEnd - selectionStart)));
    };
    if (keyName == "return" || keyName == "keypad enter" || keyName == "back") {
        EndEdit();
        if (keyName != "back") onEnter.Raise();
    } else if (keyName == "backspace" || keyName == "delete") {
        if (selectionStart == selectionEnd)
            anchorOffset_ = std::clamp(caretOffset_ + (keyName == "delete" ? 1 : -1), 0, textLength);
        ReplaceSelection({});
    } else if (keyName == "left") {
        MoveCaret(selectionStart != selectionEnd && !isShiftDown ? selectionStart : caretOffset_ - 1,
                  isShiftDown);
    } else if (keyName == "right") {
        MoveCaret(selectionStart != selectionEnd && !isShiftDown ? selectionEnd : caretOffset_ + 1,
                  isShiftDown);
    } else if (keyName == "home" || keyName == "end") {
        MoveCaret(keyName == "home" ? 0 : textLength, isShiftDown);
    } else if (isControlDown && keyName == "a") {
        anchorOffset_ = 0;
        MoveCaret(textLength, true);
    } else if (isControlDown && (keyName == "c" || keyName == "x")) {
        if (selectionStart != selectionEnd && kind != InputKind::Password)
            Application::SetClipboard(selectedText());
        if (selectionStart != selectionEnd && keyName == "x") ReplaceSelection({});
    } else if (isControlDown && keyName == "v") {
        Type(Application::Clipboard());
    }
}

void InputField::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!IsPressed() || !value) return;
    Focus();
    MoveCaret(value->CharacterAt(event.In(*value->Rectangle())), false);
}

void InputField::OnDrag(PointerEvent& event) {
    if (IsFocused() && value) MoveCaret(value->CharacterAt(event.In(*value->Rectangle())), true);
}

// ---- Display ----

void InputField::UpdateDisplay() {
    if (!value) return;
    value->text = kind == InputKind::Password ? ToUtf8(std::u32string(text_.size(), U'•')) : Written();
    // While the player types, the end of a long text is visible.
    bool isTooLong = value->PreferredWidth() > value->Rectangle()->Width();
    value->align = isTooLong && IsFocused() ? TextAlign::Right : normalAlign_;
    if (hint) hint->object->SetActive(text_.empty());
    if (edge) edge->color = IsFocused() ? focusColor : unfocusedEdgeColor_;
}

void InputField::OnLateUpdate() {
    if (!value) return;
    bool isFocused = IsFocused();
    if (!isFocused && !caretImage_) return;
    if (!caretImage_) {
        auto addImage = [&](const char* name) {
            Ref<Image> image = Create(name, value->object)->Add<Image>();
            image->catchesTouches = false;
            return image;
        };
        selectionImage_ = addImage("Selection");
        caretImage_ = addImage("Caret");
    }
    caretImage_->object->SetActive(isFocused && std::fmod(Time::realTime - caretMoveTime_, 1.0) < 0.55);
    selectionImage_->object->SetActive(isFocused && caretOffset_ != anchorOffset_);
    if (!isFocused) return;
    RectTransform& textRect = *value->Rectangle();
    auto placeImage = [&](const Ref<Image>& image, float left, float right) {
        RectTransform& imageRect = *image->Rectangle();
        Rect lineRect = value->CharacterRect(0);
        imageRect.SetAnchors(textRect.Pivot(), textRect.Pivot());
        imageRect.SetSizeDelta({right - left, lineRect.height * 0.8f});
        imageRect.SetAnchoredPosition({(left + right) * 0.5f, lineRect.Centre().y});
    };
    float caretX = value->CharacterRect(caretOffset_).x;
    placeImage(caretImage_, caretX - 2, caretX + 2);
    placeImage(selectionImage_, value->CharacterRect(std::min(caretOffset_, anchorOffset_)).x,
               value->CharacterRect(std::max(caretOffset_, anchorOffset_)).x);
    caretImage_->color = value->color;
    selectionImage_->color = {focusColor.r, focusColor.g, focusColor.b, 0.35f};

    const Ref<Canvas> canvas = object->NearestAbove<Canvas>();
    if (!canvas) return;
    auto toScreen = [&](Vector2 localPoint) {
        return canvas->CanvasToScreen(
            Vector2(caretImage_->object->transform->TransformPoint(Vector3(localPoint, 0))));
    };
    const Rect caretRect = caretImage_->Rectangle()->LocalRect();
    Input::SetCaretRect(Rect::Between(toScreen(caretRect.Min()), toScreen(caretRect.Max())));
}

} // namespace engine
