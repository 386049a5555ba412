#include "engine/ui/EventSystem.h"

#include <algorithm>

#include <glm/geometric.hpp>

#include "engine/base/Guard.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/services/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/SpriteMask.h"
#include "engine/ui/controls/InputField.h"

namespace engine {

namespace {

// ---- Calling handlers ----

template <class H>
H* AsHandler(Component& component) {
    auto* handler = component.ActiveAndEnabled() ? dynamic_cast<H*>(&component) : nullptr;
    auto* control = handler ? dynamic_cast<Control*>(&component) : nullptr;
    return control && !control->IsOperable() ? nullptr : handler;
}

template <class H>
bool Handles(const SceneObject& node) {
    for (const auto& component : node.Components())
        if (AsHandler<H>(*component)) return true;
    return false;
}

template <class... H>
Ref<SceneObject> Nearest(const Ref<SceneObject>& from) {
    for (SceneObject* node = from.Get(); node; node = node->Parent())
        if ((Handles<H>(*node) || ...)) return node;
    return nullptr;
}

// Calls the handler on every component of the node that has one. An error in one doesn't stop the others.
template <class H>
void Tell(const Ref<SceneObject>& node, const char* what, void (H::*call)(PointerEvent&),
          PointerEvent& event) {
    if (!node) return;
    std::vector<Ref<Component>> receivers;
    for (const auto& component : node->Components())
        if (AsHandler<H>(*component)) receivers.push_back(component.get());
    for (const Ref<Component>& receiver : receivers)
        if (receiver)
            Guarded(what, receiver.Get(), [&] { (dynamic_cast<H*>(receiver.Get())->*call)(event); });
}

// ---- Hit test ----

Vector2 Local(const SceneObject& node, Vector2 point) {
    return Vector2(node.transform->InverseTransformPoint(Vector3(point, node.transform->Position().z)));
}

bool IsMasked(const CanvasNode& mask, Vector2 local) {
    Rect rect = mask.rect->LocalRect();
    if (mask.rectMask && mask.rectMask->Enabled()) {
        Vector4 inset = mask.rectMask->inset;
        Rect open{rect.x + inset.x, rect.y + inset.w, rect.width - inset.x - inset.z,
                  rect.height - inset.y - inset.w};
        if (!open.Contains(local)) return true;
    }
    if (mask.spriteMask && mask.spriteMask->Enabled()) {
        if (!rect.Contains(local)) return true;
        auto sprite = mask.spriteMask->Shape();
        if (sprite && sprite->AlphaAt((local - rect.Min()) / rect.Size()) < 0.5f) return true;
    }
    return false;
}

// Returns whether all groups, masks and touch filters at and above the node let the touch through.
bool Reaches(const std::vector<CanvasNode>& nodes, int index, Vector2 point) {
    bool groupsCount = true;
    for (int i = index; i >= 0; i = nodes[static_cast<size_t>(i)].parent) {
        const CanvasNode& node = nodes[static_cast<size_t>(i)];
        if (groupsCount && node.group && node.group->Enabled()) {
            if (!node.group->blocksTouches) return false;
            groupsCount = !node.group->ignoresParents;
        }
        if (!node.graphic && !node.filters && !node.rectMask && !node.spriteMask) continue;
        Vector2 local = Local(*node.object, point);
        if (node.rect && IsMasked(node, local)) return false;
        for (const auto& component : node.object->Components())
            if (auto* filter = dynamic_cast<TouchFilter*>(component.get()))
                if (component->Enabled() && !filter->HitTest(local)) return false;
    }
    return true;
}

} // namespace

Vector2 PointerEvent::OnCanvas() const {
    const Canvas* canvas = Canvas::Main();
    return canvas ? canvas->ScreenToCanvas(position) : position;
}

Vector2 PointerEvent::In(const RectTransform& node) const {
    return Local(*node.object, OnCanvas());
}

Ref<Graphic> EventSystem::Hit(Vector2 screen) {
    const auto& canvases = Canvas::All();
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        Vector2 point = (*canvas)->ScreenToCanvas(screen);
        const auto& nodes = (*canvas)->Nodes();
        for (int i = static_cast<int>(nodes.size()) - 1; i >= 0; --i) {
            const CanvasNode& node = nodes[static_cast<size_t>(i)];
            if (!node.graphic || !node.graphic->Enabled() || !node.graphic->catchesTouches || !node.rect)
                continue;
            if (node.rect->LocalRect().Contains(Local(*node.object, point)) && Reaches(nodes, i, point))
                return node.graphic;
        }
    }
    return nullptr;
}

// ---- The frame ----

EventSystem::EventSystem(Runtime& runtime) {
    Input::SetCanvas([](Vector2 point) {
        const Canvas* canvas = Canvas::Main();
        return canvas ? canvas->CanvasToScreen(point) : point;
    });
    runtime.Each(Phase::Input, [this] { Run(); });
}

EventSystem& EventSystem::Current() {
    return Runtime::Current().Part<EventSystem>();
}

void EventSystem::Run() {
    for (Canvas* canvas : Canvas::All()) canvas->Fit();
    for (const TouchEvent& touch : std::vector(Input::TouchEvents())) Follow(touch);
    for (const WheelEvent& wheel : std::vector(Input::WheelEvents())) Turn(wheel);
    for (const KeyEvent& key : std::vector(Input::KeyEvents())) Type(key);
}

void EventSystem::Follow(const TouchEvent& touch) {
    auto known =
        std::ranges::find_if(fingers_, [&](const Finger& finger) { return finger.event.finger == touch.id; });
    if (touch.phase == TouchPhase::Began) {
        if (!enabled || known != fingers_.end()) return;
        Finger finger;
        finger.event.finger = touch.id;
        finger.event.position = finger.event.pressPosition = touch.position;
        finger.event.pressTime = Time::realTime;
        Press(finger);
        fingers_.push_back(finger);
        return;
    }
    if (known == fingers_.end()) return;
    // Works on a copy, because handlers may change the list. Stores it only if the finger is still there.
    Finger finger = *known;
    finger.event.delta = touch.position - finger.event.position;
    finger.event.position = touch.position;
    bool lifted = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
    if (lifted) fingers_.erase(known);
    if (touch.phase == TouchPhase::Cancelled)
        Cancel(finger);
    else if (lifted) {
        Move(finger); // it may have moved since the last event
        Release(finger);
    } else {
        Move(finger);
        for (Finger& kept : fingers_)
            if (kept.event.finger == touch.id) kept = finger;
    }
}

void EventSystem::Enter(Finger& finger, Ref<SceneObject> target) {
    finger.event.target = target;
    Ref<SceneObject> next = Nearest<PointerEnterHandler, PointerExitHandler>(target);
    if (next == finger.entered) return;
    Ref<SceneObject> left = std::exchange(finger.entered, next);
    Tell(left, "OnPointerExit", &PointerExitHandler::OnPointerExit, finger.event);
    Tell(next, "OnPointerEnter", &PointerEnterHandler::OnPointerEnter, finger.event);
}

void EventSystem::Press(Finger& finger) {
    PointerEvent& event = finger.event;
    Ref<Graphic> hit = Hit(event.position);
    Ref<SceneObject> target = hit ? hit->object : nullptr;
    if (focus_ && (!target || !target->IsBelow(*focus_->object))) focus_->EndEdit();
    Enter(finger, target);

    finger.clicks = Nearest<PointerClickHandler>(target);
    if (event.finger < Input::kFirstScriptFinger) SkipSecondClick(finger);
    finger.drags = Nearest<DragHandler>(target);
    Tell(finger.drags, "OnDragPossible", &DragHandler::OnDragPossible, event);
    if (event.stopped) {
        finger.clicks = nullptr;
        return;
    }
    event.pressed = Nearest<PointerDownHandler>(target);
    if (!event.pressed) event.pressed = Nearest<PointerUpHandler, PointerClickHandler>(target);
    Tell(event.pressed, "OnPointerDown", &PointerDownHandler::OnPointerDown, event);
}

// Ignores the second click of a double click if a different node has appeared there in the meantime, because
// the player meant the previous node.
void EventSystem::SkipSecondClick(Finger& finger) {
    constexpr double kSoon = 0.35;
    const Click first = std::exchange(lastClick_, {});
    if (finger.clicks == first.node || finger.event.pressTime - first.time > kSoon) return;
    if (first.place.Contains(finger.event.OnCanvas())) finger.clicks = nullptr;
}

void EventSystem::NoteClick(const Finger& finger) {
    constexpr float kThumb = 100; // canvas units
    const RectTransform* area = RectOf(finger.clicks.Get());
    if (!area || finger.event.finger >= Input::kFirstScriptFinger) return;
    const Vector2 corner = finger.event.OnCanvas() - kThumb;
    const Rect around{corner.x, corner.y, 2 * kThumb, 2 * kThumb};
    lastClick_ = {finger.clicks, around.Common(OnCanvas(*area)), Time::realTime};
}

void EventSystem::Move(Finger& finger) {
    PointerEvent& event = finger.event;
    if (event.delta == Vector2(0)) return;
    // The mouse may move beyond the window's edge. The nearest point in the window is used then.
    Ref<Graphic> hit =
        Hit(glm::clamp(event.position, Vector2(1), Vector2(Screen::Width(), Screen::Height()) - 1.0f));
    Enter(finger, hit ? hit->object : nullptr);

    const float threshold = finger.clicks ? std::max(dragThreshold, kClickTolerance) : dragThreshold;
    if (!event.dragging && finger.drags && glm::distance(event.position, event.pressPosition) >= threshold) {
        for (Ref<SceneObject> node = finger.drags; node; node = Nearest<DragHandler>(node->Parent())) {
            bool wants = false;
            for (const Ref<DragHandler>& handler : node->All<DragHandler>())
                wants |= handler->WantsDrag(event);
            if (!wants) continue;
            finger.drags = node;
            break;
        }
        event.dragging = true;
        event.dragged = finger.drags;
        // Releases the pressed node and cancels the click. But if that node is dragged itself, it stays
        // pressed and can still be clicked.
        if (event.pressed != event.dragged) {
            Ref<SceneObject> pressed = std::exchange(event.pressed, nullptr);
            Tell(pressed, "OnPointerUp", &PointerUpHandler::OnPointerUp, event);
        }
        if (finger.clicks != event.dragged) finger.clicks = nullptr;
        Tell(event.dragged, "OnBeginDrag", &BeginDragHandler::OnBeginDrag, event);
    }
    if (event.dragging) Tell(event.dragged, "OnDrag", &DragHandler::OnDrag, event);
}

void EventSystem::Release(Finger& finger) {
    PointerEvent& event = finger.event;
    Tell(event.pressed, "OnPointerUp", &PointerUpHandler::OnPointerUp, event);
    Ref<Graphic> hit = Hit(event.position);
    if (finger.clicks && hit && Nearest<PointerClickHandler>(hit->object) == finger.clicks) {
        NoteClick(finger);
        Tell(finger.clicks, "OnPointerClick", &PointerClickHandler::OnPointerClick, event);
    }
    if (event.dragging) Tell(event.dragged, "OnEndDrag", &EndDragHandler::OnEndDrag, event);
    event.pressed = event.dragged = nullptr;
    event.dragging = false;
    Enter(finger, nullptr);
}

void EventSystem::Cancel(Finger& finger) {
    PointerEvent& event = finger.event;
    if (event.pressed)
        for (const Ref<CancelHandler>& handler : event.pressed->All<CancelHandler>())
            Guarded("OnCancel", event.pressed.Get(), [&] { handler->OnCancel(); });
    if (event.dragging) Tell(event.dragged, "OnEndDrag", &EndDragHandler::OnEndDrag, event);
    Enter(finger, nullptr);
}

void EventSystem::PressAgain(const SceneObject& node, double since) {
    for (Finger finger : std::vector(fingers_)) {
        if (finger.event.pressTime <= since) continue;
        const Ref<SceneObject> held = finger.event.pressed;
        if (held && held.Get() != &node && held->ActiveInScene()) continue;
        const Ref<Graphic> hit = Hit(finger.event.position);
        if (!hit || Nearest<PointerDownHandler>(hit->object).Get() != &node) continue;
        Cancel(finger);
        PointerEvent anew;
        anew.finger = finger.event.finger;
        anew.position = anew.pressPosition = finger.event.position;
        anew.pressTime = Time::realTime;
        finger = {.event = anew};
        Press(finger);
        for (Finger& kept : fingers_)
            if (kept.event.finger == anew.finger) kept = finger;
    }
}

void EventSystem::Turn(const WheelEvent& wheel) {
    Ref<Graphic> hit = enabled ? Hit(wheel.position) : nullptr;
    if (!hit) return;
    PointerEvent event;
    event.position = event.pressPosition = wheel.position;
    event.scroll = wheel.notches;
    event.target = hit->object;
    Tell(Nearest<ScrollHandler>(event.target), "OnScroll", &ScrollHandler::OnScroll, event);
}

void EventSystem::Type(const KeyEvent& key) {
    if (!focus_ || !key.down) return;
    Guarded("typing", focus_.Get(), [&] {
        if (key.text.empty())
            focus_->Key(key.name, key.control, key.shift);
        else
            focus_->Type(key.text);
    });
}

} // namespace engine
