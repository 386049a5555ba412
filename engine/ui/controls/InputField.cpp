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
    if (edge) edgeColor_ = edge->color;
    text_ = FromUtf8(value->text);
    align_ = value->align;
    value->plain = true; // typed text can't contain markup
    value->wrap = false;
    value->smallestSize = 0; // long texts are scrolled instead
    value->object->GetOrAdd<RectMask>();
    caret_ = anchor_ = static_cast<int>(text_.size());
    Show();
}

void InputField::OnDisabled() {
    Control::OnDisabled();
    EndEdit();
}

std::string InputField::Written() const {
    return ToUtf8(text_);
}

void InputField::Write(const std::string& text) {
    std::u32string before = text_;
    WriteSilently(text);
    if (text_ != before) Tell();
}

void InputField::WriteSilently(const std::string& text) {
    const std::u32string before = std::exchange(text_, {});
    for (char32_t character : FromUtf8(text))
        if (Allows(character)) text_ += character;
    if (limit > 0 && text_.size() > static_cast<size_t>(limit)) text_.resize(static_cast<size_t>(limit));
    size_t caret = text_.size();
    // If the game corrects the text while the player types, the caret stays after the same characters, as far
    // as they are still there.
    if (IsFocused()) {
        caret = 0;
        for (char32_t character : before.substr(0, static_cast<size_t>(caret_)))
            if (caret < text_.size() && text_[caret] == character) ++caret;
    }
    caret_ = anchor_ = static_cast<int>(caret);
    Show();
}

bool InputField::Allows(char32_t character) const {
    if (character < ' ' || character == 127) return false;
    bool digit = character >= '0' && character <= '9';
    if (kind == InputKind::Digits) return digit;
    if (kind == InputKind::Number) return digit || character == '-' || character == '.';
    return true;
}

void InputField::Tell() {
    onChanged.Raise(Written());
}

// ---- Focus ----

bool InputField::IsFocused() const {
    return EventSystem::Current().Focus() == this;
}

void InputField::Focus() {
    if (IsFocused() || !IsInteractable()) return;
    EventSystem& events = EventSystem::Current();
    if (Ref<InputField> other = events.Focus()) other->EndEdit();
    events.SetFocus(this);
    moved_ = Time::realTime;
    if (SDL_GetKeyboardFocus() || SDL_HasScreenKeyboardSupport()) SDL_StartTextInput();
    Show();
}

void InputField::EndEdit() {
    if (!World::Exists() || !IsFocused()) return;
    EventSystem::Current().SetFocus(nullptr);
    if (SDL_HasScreenKeyboardSupport()) SDL_StopTextInput();
    anchor_ = caret_;
    Show();
    onEndEdit.Raise(Written());
}

// ---- Writing ----

void InputField::Replace(const std::u32string& text) {
    int first = std::min(caret_, anchor_), last = std::max(caret_, anchor_);
    std::u32string added;
    for (char32_t character : text)
        if (Allows(character)) added += character;
    if (limit > 0) {
        int room = limit - static_cast<int>(text_.size()) + last - first;
        added.resize(std::min(added.size(), static_cast<size_t>(std::max(room, 0))));
    }
    std::u32string before = text_;
    text_.replace(static_cast<size_t>(first), static_cast<size_t>(last - first), added);
    MoveTo(first + static_cast<int>(added.size()), false);
    if (text_ != before) Tell();
}

void InputField::MoveTo(int offset, bool selects) {
    caret_ = std::clamp(offset, 0, static_cast<int>(text_.size()));
    if (!selects) anchor_ = caret_;
    moved_ = Time::realTime;
    Show();
}

void InputField::Type(const std::string& text) {
    Replace(FromUtf8(text));
}

void InputField::Key(const std::string& name, bool control, bool shift) {
    int first = std::min(caret_, anchor_), last = std::max(caret_, anchor_),
        end = static_cast<int>(text_.size());
    auto selected = [&] {
        return ToUtf8(
            std::u32string_view(text_).substr(static_cast<size_t>(first), static_cast<size_t>(last - first)));
    };
    if (name == "return" || name == "keypad enter" || name == "back") {
        EndEdit();
        if (name != "back") onEnter.Raise();
    } else if (name == "backspace" || name == "delete") {
        if (first == last) anchor_ = std::clamp(caret_ + (name == "delete" ? 1 : -1), 0, end);
        Replace({});
    } else if (name == "left") {
        MoveTo(first != last && !shift ? first : caret_ - 1, shift);
    } else if (name == "right") {
        MoveTo(first != last && !shift ? last : caret_ + 1, shift);
    } else if (name == "home" || name == "end") {
        MoveTo(name == "home" ? 0 : end, shift);
    } else if (control && name == "a") {
        anchor_ = 0;
        MoveTo(end, true);
    } else if (control && (name == "c" || name == "x")) {
        if (first != last && kind != InputKind::Password) Application::SetClipboard(selected());
        if (first != last && name == "x") Replace({});
    } else if (control && name == "v") {
        Type(Application::Clipboard());
    }
}

void InputField::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!IsPressed() || !value) return;
    Focus();
    MoveTo(value->CharacterAt(event.In(*value->Rectangle())), false);
}

void InputField::OnDrag(PointerEvent& event) {
    if (IsFocused() && value) MoveTo(value->CharacterAt(event.In(*value->Rectangle())), true);
}

// ---- Display ----

void InputField::Show() {
    if (!value) return;
    value->text = kind == InputKind::Password ? ToUtf8(std::u32string(text_.size(), U'•')) : Written();
    // While the player types, the end of a long text is visible.
    bool tooLong = value->PreferredWidth() > value->Rectangle()->Width();
    value->align = tooLong && IsFocused() ? TextAlign::Right : align_;
    if (hint) hint->object->SetActive(text_.empty());
    if (edge) edge->color = IsFocused() ? focusColor : edgeColor_;
}

void InputField::OnLateUpdate() {
    if (!value) return;
    bool focused = IsFocused();
    if (!focused && !caretImage_) return;
    if (!caretImage_) {
        auto make = [&](const char* name) {
            Ref<Image> image = Create(name, value->object)->Add<Image>();
            image->catchesTouches = false;
            return image;
        };
        selection_ = make("Selection");
        caretImage_ = make("Caret");
    }
    caretImage_->object->SetActive(focused && std::fmod(Time::realTime - moved_, 1.0) < 0.55);
    selection_->object->SetActive(focused && caret_ != anchor_);
    if (!focused) return;
    RectTransform& area = *value->Rectangle();
    auto cover = [&](const Ref<Image>& image, float from, float to) {
        RectTransform& rect = *image->Rectangle();
        Rect line = value->CharacterRect(0);
        rect.SetAnchors(area.Pivot(), area.Pivot());
        rect.SetSizeDelta({to - from, line.height * 0.8f});
        rect.SetAnchoredPosition({(from + to) * 0.5f, line.Centre().y});
    };
    float at = value->CharacterRect(caret_).x;
    cover(caretImage_, at - 2, at + 2);
    cover(selection_, value->CharacterRect(std::min(caret_, anchor_)).x,
          value->CharacterRect(std::max(caret_, anchor_)).x);
    caretImage_->color = value->color;
    selection_->color = {focusColor.r, focusColor.g, focusColor.b, 0.35f};

    const Ref<Canvas> canvas = object->NearestAbove<Canvas>();
    if (!canvas) return;
    auto onScreen = [&](Vector2 point) {
        return canvas->CanvasToScreen(
            Vector2(caretImage_->object->transform->TransformPoint(Vector3(point, 0))));
    };
    const Rect caret = caretImage_->Rectangle()->LocalRect();
    Input::SetCaretRect(Rect::Between(onScreen(caret.Min()), onScreen(caret.Max())));
}

} // namespace engine
