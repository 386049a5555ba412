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
bool HasHandler(const SceneObject& node) {
    for (const auto& component : node.Components())
        if (AsHandler<H>(*component)) return true;
    return false;
}

template <class... H>
Ref<SceneObject> NearestHandlerNode(const Ref<SceneObject>& startNode) {
    for (SceneObject* node = startNode.Get(); node; node = node->Parent())
        if ((HasHandler<H>(*node) || ...)) return node;
    return nullptr;
}

// Calls the handler on every component of the node that has one. An error in one doesn't stop the others.
template <class H>
void CallHandlers(const Ref<SceneObject>& node, const char* functionName, void (H::*function)(PointerEvent&),
                  PointerEvent& event) {
    if (!node) return;
    std::vector<Ref<Component>> receivers;
    for (const auto& component : node->Components())
        if (AsHandler<H>(*component)) receivers.push_back(component.get());
    for (const Ref<Component>& receiver : receivers)
        if (receiver)
            Guarded(functionName, receiver.Get(),
                    [&] { (dynamic_cast<H*>(receiver.Get())->*function)(event); });
}

// ---- Hit test ----

Vector2 ToLocal(const SceneObject& node, Vector2 canvasPoint) {
    return Vector2(node.transform->InverseTransformPoint(Vector3(canvasPoint, node.transform->Position().z)));
}

bool IsOutsideMask(const CanvasNode& mask, Vector2 localPoint) {
    Rect rect = mask.rect->LocalRect();
    if (mask.rectMask && mask.rectMask->Enabled()) {
        Vector4 inset = mask.rectMask->inset;
        Rect visibleArea{rect.x + inset.x, rect.y + inset.w, rect.width - inset.x - inset.z,
                         rect.height - inset.y - inset.w};
        if (!visibleArea.Contains(localPoint)) return true;
    }
    if (mask.spriteMask && mask.spriteMask->Enabled()) {
        if (!rect.Contains(localPoint)) return true;
        auto sprite = mask.spriteMask->Shape();
        if (sprite && sprite->AlphaAt((localPoint - rect.Min()) / rect.Size()) < 0.5f) return true;
    }
    return false;
}

// Returns whether all groups, masks and touch filters at and above the node let the touch through.
bool IsReachable(const std::vector<CanvasNode>& nodes, int nodeIndex, Vector2 canvasPoint) {
    bool doGroupsApply = true;
    for (int i = nodeIndex; i >= 0; i = nodes[static_cast<size_t>(i)].parentIndex) {
        const CanvasNode& node = nodes[static_cast<size_t>(i)];
        if (doGroupsApply && node.group && node.group->Enabled()) {
            if (!node.group->blocksTouches) return false;
            doGroupsApply = !node.group->ignoresParents;
        }
        if (!node.graphic && !node.hasTouchFilter && !node.rectMask && !node.spriteMask) continue;
        Vector2 localPoint = ToLocal(*node.object, canvasPoint);
        if (node.rect && IsOutsideMask(node, localPoint)) return false;
        for (const auto& component : node.object->Components())
            if (auto* filter = dynamic_cast<TouchFilter*>(component.get()))
                if (component->Enabled() && !filter->HitTest(localPoint)) return false;
    }
    return true;
}

} // namespace

Vector2 PointerEvent::OnCanvas() const {
    const Canvas* canvas = Canvas::Main();
    return canvas ? canvas->ScreenToCanvas(position) : position;
}

Vector2 PointerEvent::In(const RectTransform& node) const {
    return ToLocal(*node.object, OnCanvas());
}

Ref<Graphic> EventSystem::Hit(Vector2 screenPoint) {
    const auto& canvases = Canvas::All();
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        Vector2 canvasPoint = (*canvas)->ScreenToCanvas(screenPoint);
        const auto& nodes = (*canvas)->Nodes();
        for (int i = static_cast<int>(nodes.size()) - 1; i >= 0; --i) {
            const CanvasNode& node = nodes[static_cast<size_t>(i)];
            if (!node.graphic || !node.graphic->Enabled() || !node.graphic->catchesTouches || !node.rect)
                continue;
            if (node.rect->LocalRect().Contains(ToLocal(*node.object, canvasPoint)) &&
                IsReachable(nodes, i, canvasPoint))
                return node.graphic;
        }
    }
    return nullptr;
}

// ---- The frame ----

EventSystem::EventSystem(Runtime& runtime) {
    Input::SetCanvas([](Vector2 canvasPoint) {
        const Canvas* canvas = Canvas::Main();
        return canvas ? canvas->CanvasToScreen(canvasPoint) : canvasPoint;
    });
    runtime.Each(Phase::Input, [this] { HandleInput(); });
}

EventSystem& EventSystem::Current() {
    return Runtime::Current().Part<EventSystem>();
}

void EventSystem::HandleInput() {
    for (Canvas* canvas : Canvas::All()) canvas->Fit();
    for (const TouchEvent& touch : std::vector(Input::TouchEvents())) HandleTouch(touch);
    for (const WheelEvent& wheel : std::vector(Input::WheelEvents())) HandleWheel(wheel);
    for (const KeyEvent& key : std::vector(Input::KeyEvents())) HandleKey(key);
}

void EventSystem::HandleTouch(const TouchEvent& touch) {
    auto trackedFinger =
        std::ranges::find_if(fingers_, [&](const Finger& finger) { return finger.event.finger == touch.id; });
    if (touch.phase == TouchPhase::Began) {
        if (!enabled || trackedFinger != fingers_.end()) return;
        Finger finger;
        finger.event.finger = touch.id;
        finger.event.position = finger.event.pressPosition = touch.position;
        finger.event.pressTime = Time::realTime;
        HandlePress(finger);
        fingers_.push_back(finger);
        return;
    }
    if (trackedFinger == fingers_.end()) return;
    // Works on a copy, because handlers may change the list. Stores it only if the finger is still there.
    Finger finger = *trackedFinger;
    finger.event.delta = touch.position - finger.event.position;
    finger.event.position = touch.position;
    bool isLifted = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
    if (isLifted) fingers_.erase(trackedFinger);
    if (touch.phase == TouchPhase::Cancelled)
        HandleCancel(finger);
    else if (isLifted) {
        HandleMove(finger); // it may have moved since the last event
        HandleRelease(finger);
    } else {
        HandleMove(finger);
        for (Finger& storedFinger : fingers_)
            if (storedFinger.event.finger == touch.id) storedFinger = finger;
    }
}

void EventSystem::SetTarget(Finger& finger, Ref<SceneObject> target) {
    finger.event.target = target;
    Ref<SceneObject> newEnteredNode = NearestHandlerNode<PointerEnterHandler, PointerExitHandler>(target);
    if (newEnteredNode == finger.enteredNode) return;
    Ref<SceneObject> exitedNode = std::exchange(finger.enteredNode, newEnteredNode);
    CallHandlers(exitedNode, "OnPointerExit", &PointerExitHandler::OnPointerExit, finger.event);
    CallHandlers(newEnteredNode, "OnPointerEnter", &PointerEnterHandler::OnPointerEnter, finger.event);
}

void EventSystem::HandlePress(Finger& finger) {
    PointerEvent& event = finger.event;
    Ref<Graphic> hitGraphic = Hit(event.position);
    Ref<SceneObject> target = hitGraphic ? hitGraphic->object : nullptr;
    if (focusedField_ && (!target || !target->IsBelow(*focusedField_->object))) focusedField_->EndEdit();
    SetTarget(finger, target);

    finger.clickableNode = NearestHandlerNode<PointerClickHandler>(target);
    if (event.finger < Input::kFirstScriptFinger) SkipSecondClickOnNewNode(finger);
    finger.draggableNode = NearestHandlerNode<DragHandler>(target);
    CallHandlers(finger.draggableNode, "OnDragPossible", &DragHandler::OnDragPossible, event);
    if (event.stopped) {
        finger.clickableNode = nullptr;
        return;
    }
    event.pressed = NearestHandlerNode<PointerDownHandler>(target);
    if (!event.pressed) event.pressed = NearestHandlerNode<PointerUpHandler, PointerClickHandler>(target);
    CallHandlers(event.pressed, "OnPointerDown", &PointerDownHandler::OnPointerDown, event);
}

// Ignores the second click of a double click if a different node has appeared there in the meantime, because
// the player meant the previous node.
void EventSystem::SkipSecondClickOnNewNode(Finger& finger) {
    constexpr double kDoubleClickSeconds = 0.35;
    const Click firstClick = std::exchange(lastClick_, {});
    if (finger.clickableNode == firstClick.node ||
        finger.event.pressTime - firstClick.time > kDoubleClickSeconds)
        return;
    if (firstClick.doubleClickArea.Contains(finger.event.OnCanvas())) finger.clickableNode = nullptr;
}

void EventSystem::RememberClick(const Finger& finger) {
    constexpr float kThumbRadius = 100; // canvas units
    const RectTransform* clickedRect = RectOf(finger.clickableNode.Get());
    if (!clickedRect || finger.event.finger >= Input::kFirstScriptFinger) return;
    const Vector2 thumbCorner = finger.event.OnCanvas() - kThumbRadius;
    const Rect thumbArea{thumbCorner.x, thumbCorner.y, 2 * kThumbRadius, 2 * kThumbRadius};
    lastClick_ = {finger.clickableNode, thumbArea.Common(OnCanvas(*clickedRect)), Time::realTime};
}

void EventSystem::HandleMove(Finger& finger) {
    PointerEvent& event = finger.event;
    if (event.delta == Vector2(0)) return;
    // The mouse may move beyond the window's edge. The nearest point in the window is used then.
    Ref<Graphic> hitGraphic =
        Hit(glm::clamp(event.position, Vector2(1), Vector2(Screen::Width(), Screen::Height()) - 1.0f));
    SetTarget(finger, hitGraphic ? hitGraphic->object : nullptr);

    const float nodeDragThreshold =
        finger.clickableNode ? std::max(dragThreshold, kClickTolerance) : dragThreshold;
    if (!event.dragging && finger.draggableNode &&
        glm::distance(event.position, event.pressPosition) >= nodeDragThreshold) {
        for (Ref<SceneObject> node = finger.draggableNode; node;
             node = NearestHandlerNode<DragHandler>(node->Parent())) {
            bool wantsDrag = false;
            for (const Ref<DragHandler>& handler : node->All<DragHandler>())
                wantsDrag |= handler->WantsDrag(event);
            if (!wantsDrag) continue;
            finger.draggableNode = node;
            break;
        }
        event.dragging = true;
        event.dragged = finger.draggableNode;
        // Releases the pressed node and cancels the click. But if that node is dragged itself, it stays
        // pressed and can still be clicked.
        if (event.pressed != event.dragged) {
            Ref<SceneObject> pressedNode = std::exchange(event.pressed, nullptr);
            CallHandlers(pressedNode, "OnPointerUp", &PointerUpHandler::OnPointerUp, event);
        }
        if (finger.clickableNode != event.dragged) finger.clickableNode = nullptr;
        CallHandlers(event.dragged, "OnBeginDrag", &BeginDragHandler::OnBeginDrag, event);
    }
    if (event.dragging) CallHandlers(event.dragged, "OnDrag", &DragHandler::OnDrag, event);
}

void EventSystem::HandleRelease(Finger& finger) {
    PointerEvent& event = finger.event;
    CallHandlers(event.pressed, "OnPointerUp", &PointerUpHandler::OnPointerUp, event);
    Ref<Graphic> hitGraphic = Hit(event.position);
    if (finger.clickableNode && hitGraphic &&
        NearestHandlerNode<PointerClickHandler>(hitGraphic->object) == finger.clickableNode) {
        RememberClick(finger);
        CallHandlers(finger.clickableNode, "OnPointerClick", &PointerClickHandler::OnPointerClick, event);
    }
    if (event.dragging) CallHandlers(event.dragged, "OnEndDrag", &EndDragHandler::OnEndDrag, event);
    event.pressed = event.dragged = nullptr;
    event.dragging = false;
    SetTarget(finger, nullptr);
}

void EventSystem::HandleCancel(Finger& finger) {
    PointerEvent& event = finger.event;
    if (event.pressed)
        for (const Ref<CancelHandler>& handler : event.pressed->All<CancelHandler>())
            Guarded("OnCancel", event.pressed.Get(), [&] { handler->OnCancel(); });
    if (event.dragging) CallHandlers(event.dragged, "OnEndDrag", &EndDragHandler::OnEndDrag, event);
    SetTarget(finger, nullptr);
}

void EventSystem::PressAgain(const SceneObject& node, double earliestPressTime) {
    for (Finger finger : std::vector(fingers_)) {
        if (finger.event.pressTime <= earliestPressTime) continue;
        const Ref<SceneObject> pressedNode = finger.event.pressed;
        if (pressedNode && pressedNode.Get() != &node && pressedNode->ActiveInScene()) continue;
        const Ref<Graphic> hitGraphic = Hit(finger.event.position);
        if (!hitGraphic || NearestHandlerNode<PointerDownHandler>(hitGraphic->object).Get() != &node)
            continue;
        HandleCancel(finger);
        PointerEvent newEvent;
        newEvent.finger = finger.event.finger;
        newEvent.position = newEvent.pressPosition = finger.event.position;
        newEvent.pressTime = Time::realTime;
        finger = {.event = newEvent};
        HandlePress(finger);
        for (Finger& storedFinger : fingers_)
            if (storedFinger.event.finger == newEvent.finger) storedFinger = finger;
    }
}

void EventSystem::HandleWheel(const WheelEvent& wheel) {
    Ref<Graphic> hitGraphic = enabled ? Hit(wheel.position) : nullptr;
    if (!hitGraphic) return;
    PointerEvent event;
    event.position = event.pressPosition = wheel.position;
    event.scroll = wheel.notches;
    event.target = hitGraphic->object;
    CallHandlers(NearestHandlerNode<ScrollHandler>(event.target), "OnScroll", &ScrollHandler::OnScroll,
                 event);
}

void EventSystem::HandleKey(const KeyEvent& key) {
    if (!focusedField_ || !key.down) return;
    Guarded("typing", focusedField_.Get(), [&] {
        if (key.text.empty())
            focusedField_->Key(key.name, key.control, key.shift);
        else
            focusedField_->Type(key.text);
    });
}

} // namespace engine
