#include "engine/ui/controls/ScrollArea.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

REGISTER_COMPONENT(ScrollArea)

namespace {

constexpr float kNegligible = 0.01f;   // in canvas units; smaller distances don't count
constexpr float kScrollingSpeed = 200; // in canvas units per second; a press on a faster list only stops it

// Returns how far the content moves when the player pulls it beyond its end. It follows the finger less and
// less.
float Stretched(float pulled, float view) {
    if (view <= 0) return 0;
    return std::copysign(view * (1 - 1 / (std::abs(pulled) * 0.55f / view + 1)), pulled);
}

// Moves `now` towards `goal` like a critically damped spring: smoothly, in about `seconds`, without swinging.
float Spring(float now, float goal, float& velocity, float seconds, float dt) {
    float omega = 2 / std::max(seconds, 0.0001f), x = omega * dt;
    float fades = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    float away = now - goal, drive = (velocity + omega * away) * dt;
    velocity = (velocity - omega * drive) * fades;
    return goal + (away + drive) * fades;
}

} // namespace

RectTransform* ScrollArea::View() const {
    return viewport ? viewport.Get() : RectOf(object);
}

// Returns the content's edges in the view's coordinates.
ScrollArea::Bounds ScrollArea::ContentInView() const {
    const RectTransform* view = View();
    Rect rect = content->LocalRect();
    Vector3 a =
        view->transform->InverseTransformPoint(content->transform->TransformPoint(Vector3(rect.Min(), 0)));
    Vector3 b =
        view->transform->InverseTransformPoint(content->transform->TransformPoint(Vector3(rect.Max(), 0)));
    return {glm::min(Vector2(a), Vector2(b)), glm::max(Vector2(a), Vector2(b))};
}

// Returns how far the content must move so that there is no gap between its end and the view's. 0 if it
// covers the view.
Vector2 ScrollArea::Beyond(const Bounds& bounds) const {
    Rect view = View()->LocalRect();
    Vector2 back{0};
    for (int axis = 0; axis < 2; ++axis) {
        if (!(axis == 0 ? horizontal : vertical)) continue;
        float low = view.Min()[axis] - bounds.min[axis], high = view.Max()[axis] - bounds.max[axis];
        bool isShort = bounds.max[axis] - bounds.min[axis] <= view.Size()[axis];
        if (isShort)
            back[axis] = axis == 0 ? low : high;
        else
            back[axis] = low < 0 ? low : high > 0 ? high : 0;
    }
    return back;
}

void ScrollArea::Move(Vector2 by) {
    if (by != Vector2(0)) content->SetAnchoredPosition(content->AnchoredPosition() + by);
}

Vector2 ScrollArea::NormalizedPosition() const {
    Vector2 position{0, 1};
    if (!content) return position;
    Bounds bounds = ContentInView();
    Rect view = View()->LocalRect();
    for (int axis = 0; axis < 2; ++axis) {
        float hidden = bounds.max[axis] - bounds.min[axis] - view.Size()[axis];
        if (hidden > kNegligible) position[axis] = (view.Min()[axis] - bounds.min[axis]) / hidden;
    }
    return position;
}

void ScrollArea::SetNormalizedPosition(Vector2 position) {
    if (!content) return;
    Bounds bounds = ContentInView();
    Rect view = View()->LocalRect();
    Vector2 by{0};
    for (int axis = 0; axis < 2; ++axis) {
        float hidden = bounds.max[axis] - bounds.min[axis] - view.Size()[axis];
        if (hidden > kNegligible) by[axis] = view.Min()[axis] - position[axis] * hidden - bounds.min[axis];
    }
    velocity_ = Vector2(0);
    Move(by);
    Bounds moved = ContentInView();
    if (!overshoots) Move(Beyond(moved));
}

void ScrollArea::OnEnabled() {
    if (Runtime::Exists()) Layout::Current().Join(*this);
}

void ScrollArea::OnDisabled() {
    dragged_ = false;
    velocity_ = Vector2(0);
    if (Runtime::Exists()) Layout::Current().Leave(*this);
}

void ScrollArea::OnDragPossible(PointerEvent& event) {
    event.stopped = glm::length(velocity_) > kScrollingSpeed;
    velocity_ = Vector2(0);
}

bool ScrollArea::WantsDrag(const PointerEvent& event) {
    Vector2 moved = glm::abs(event.position - event.pressPosition);
    return moved.x > moved.y ? horizontal : vertical;
}

void ScrollArea::OnBeginDrag(PointerEvent& event) {
    if (!content) return;
    dragged_ = true;
    dragStart_ = event.In(*View());
    contentStart_ = content->AnchoredPosition();
}

void ScrollArea::OnDrag(PointerEvent& event) {
    if (!dragged_ || !content) return;
    Vector2 dragged = event.In(*View()) - dragStart_;
    Vector2 by = contentStart_ + Vector2(horizontal ? dragged.x : 0, vertical ? dragged.y : 0) -
                 content->AnchoredPosition();
    Bounds bounds = ContentInView();
    Vector2 beyond = Beyond({bounds.min + by, bounds.max + by}), view = View()->Size();
    by += beyond;
    if (overshoots) by -= Vector2(Stretched(beyond.x, view.x), Stretched(beyond.y, view.y));
    Move(by);
}

void ScrollArea::OnEndDrag(PointerEvent&) {
    dragged_ = false;
}

void ScrollArea::OnScroll(PointerEvent& event) {
    if (!content) return;
    Vector2 by = -event.scroll * wheelStep;
    // Most mouse wheels only turn vertically, so horizontal lists follow them, too.
    by = {horizontal ? (vertical ? by.x : by.x - by.y) : 0, vertical ? by.y : 0};
    Bounds bounds = ContentInView();
    velocity_ = Vector2(0);
    Move(by + Beyond({bounds.min + by, bounds.max + by}));
}

void ScrollArea::Advance() {
    if (!content || !View()) return;
    float dt = Time::realDt;
    Vector2 position = content->AnchoredPosition();
    if (dragged_) {
        // Measures the speed at which the content goes on when the finger is lifted.
        if (inertia && dt > 0)
            velocity_ += ((position - lastPosition_) / dt - velocity_) * std::min(dt * 10, 1.0f);
    } else {
        Vector2 beyond = Beyond(ContentInView()), by{0};
        for (int axis = 0; axis < 2; ++axis) {
            if (std::abs(beyond[axis]) > kNegligible) {
                by[axis] = overshoots && dt > 0 && reported_
                               ? Spring(0, beyond[axis], velocity_[axis], returnSeconds, dt)
                               : beyond[axis];
                if (std::abs(by[axis] - beyond[axis]) < 0.5f) by[axis] = beyond[axis], velocity_[axis] = 0;
            } else if (inertia && velocity_[axis] != 0) {
                velocity_[axis] *= std::pow(deceleration, dt);
                if (std::abs(velocity_[axis]) < 1) velocity_[axis] = 0;
                by[axis] = velocity_[axis] * dt;
            } else {
                velocity_[axis] = 0;
            }
        }
        Move(by);
        if (!overshoots) Move(Beyond(ContentInView()));
    }
    lastPosition_ = content->AnchoredPosition();

    Bounds bounds = ContentInView();
    Vector2 view = View()->Size();
    if (reported_ && bounds.min == reportedBounds_.min && bounds.max == reportedBounds_.max &&
        view == reportedView_)
        return;
    reported_ = true;
    reportedBounds_ = bounds;
    reportedView_ = view;
    onChanged.Raise(NormalizedPosition());
}

} // namespace engine
