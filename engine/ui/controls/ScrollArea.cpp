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

constexpr float kNegligibleDistance = 0.01f; // in canvas units; smaller distances don't count
// In canvas units per second. A press on a faster list only stops it.
constexpr float kMinScrollingSpeed = 200;

// Returns how far the content moves when the player pulls it beyond its end. It follows the finger less and
// less.
float OvershootDistance(float pulledDistance, float viewLength) {
    if (viewLength <= 0) return 0;
    return std::copysign(viewLength * (1 - 1 / (std::abs(pulledDistance) * 0.55f / viewLength + 1)),
                         pulledDistance);
}

// Moves `position` towards `goal` like a critically damped spring: smoothly, in about `springSeconds`,
// without swinging.
float NextSpringPosition(float position, float goal, float& velocity, float springSeconds, float dt) {
    float angularFrequency = 2 / std::max(springSeconds, 0.0001f), x = angularFrequency * dt;
    float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    float distance = position - goal, impulse = (velocity + angularFrequency * distance) * dt;
    velocity = (velocity - angularFrequency * impulse) * decay;
    return goal + (distance + impulse) * decay;
}

} // namespace

RectTransform* ScrollArea::View() const {
    return viewport ? viewport.Get() : RectOf(object);
}

// Returns the content's edges in the view's coordinates.
ScrollArea::Bounds ScrollArea::ContentBounds() const {
    const RectTransform* viewTransform = View();
    Rect rect = content->LocalRect();
    Vector3 corner = viewTransform->transform->InverseTransformPoint(
        content->transform->TransformPoint(Vector3(rect.Min(), 0)));
    Vector3 oppositeCorner = viewTransform->transform->InverseTransformPoint(
        content->transform->TransformPoint(Vector3(rect.Max(), 0)));
    return {glm::min(Vector2(corner), Vector2(oppositeCorner)),
            glm::max(Vector2(corner), Vector2(oppositeCorner))};
}

// Returns how far the content must move so that there is no gap between its end and the view's. 0 if it
// covers the view.
Vector2 ScrollArea::GapCorrection(const Bounds& bounds) const {
    Rect viewRect = View()->LocalRect();
    Vector2 correction{0};
    for (int axis = 0; axis < 2; ++axis) {
        if (!(axis == 0 ? horizontal : vertical)) continue;
        float startAlignOffset = viewRect.Min()[axis] - bounds.min[axis],
              endAlignOffset = viewRect.Max()[axis] - bounds.max[axis];
        bool fitsView = bounds.max[axis] - bounds.min[axis] <= viewRect.Size()[axis];
        if (fitsView)
            correction[axis] = axis == 0 ? startAlignOffset : endAlignOffset;
        else
            correction[axis] = startAlignOffset < 0 ? startAlignOffset
                               : endAlignOffset > 0 ? endAlignOffset
                                                    : 0;
    }
    return correction;
}

void ScrollArea::MoveContent(Vector2 offset) {
    if (offset != Vector2(0)) content->SetAnchoredPosition(content->AnchoredPosition() + offset);
}

Vector2 ScrollArea::NormalizedPosition() const {
    Vector2 position{0, 1};
    if (!content) return position;
    Bounds bounds = ContentBounds();
    Rect viewRect = View()->LocalRect();
    for (int axis = 0; axis < 2; ++axis) {
        float hiddenLength = bounds.max[axis] - bounds.min[axis] - viewRect.Size()[axis];
        if (hiddenLength > kNegligibleDistance)
            position[axis] = (viewRect.Min()[axis] - bounds.min[axis]) / hiddenLength;
    }
    return position;
}

void ScrollArea::SetNormalizedPosition(Vector2 position) {
    if (!content) return;
    Bounds bounds = ContentBounds();
    Rect viewRect = View()->LocalRect();
    Vector2 offset{0};
    for (int axis = 0; axis < 2; ++axis) {
        float hiddenLength = bounds.max[axis] - bounds.min[axis] - viewRect.Size()[axis];
        if (hiddenLength > kNegligibleDistance)
            offset[axis] = viewRect.Min()[axis] - position[axis] * hiddenLength - bounds.min[axis];
    }
    velocity_ = Vector2(0);
    MoveContent(offset);
    Bounds movedBounds = ContentBounds();
    if (!overshoots) MoveContent(GapCorrection(movedBounds));
}

void ScrollArea::OnEnabled() {
    if (Runtime::Exists()) Layout::Current().AddScrollArea(*this);
}

void ScrollArea::OnDisabled() {
    isDragged_ = false;
    velocity_ = Vector2(0);
    if (Runtime::Exists()) Layout::Current().RemoveScrollArea(*this);
}

void ScrollArea::OnDragPossible(PointerEvent& event) {
    event.stopped = glm::length(velocity_) > kMinScrollingSpeed;
    velocity_ = Vector2(0);
}

bool ScrollArea::WantsDrag(const PointerEvent& event) {
    Vector2 movement = glm::abs(event.position - event.pressPosition);
    return movement.x > movement.y ? horizontal : vertical;
}

void ScrollArea::OnBeginDrag(PointerEvent& event) {
    if (!content) return;
    isDragged_ = true;
    dragStartFingerPoint_ = event.In(*View());
    dragStartContentPosition_ = content->AnchoredPosition();
}

void ScrollArea::OnDrag(PointerEvent& event) {
    if (!isDragged_ || !content) return;
    Vector2 dragOffset = event.In(*View()) - dragStartFingerPoint_;
    Vector2 offset = dragStartContentPosition_ +
                     Vector2(horizontal ? dragOffset.x : 0, vertical ? dragOffset.y : 0) -
                     content->AnchoredPosition();
    Bounds bounds = ContentBounds();
    Vector2 correction = GapCorrection({bounds.min + offset, bounds.max + offset}), viewSize = View()->Size();
    offset += correction;
    if (overshoots)
        offset -=
            Vector2(OvershootDistance(correction.x, viewSize.x), OvershootDistance(correction.y, viewSize.y));
    MoveContent(offset);
}

void ScrollArea::OnEndDrag(PointerEvent&) {
    isDragged_ = false;
}

void ScrollArea::OnScroll(PointerEvent& event) {
    if (!content) return;
    Vector2 offset = -event.scroll * wheelStep;
    // Most mouse wheels only turn vertically, so horizontal lists follow them, too.
    offset = {horizontal ? (vertical ? offset.x : offset.x - offset.y) : 0, vertical ? offset.y : 0};
    Bounds bounds = ContentBounds();
    velocity_ = Vector2(0);
    MoveContent(offset + GapCorrection({bounds.min + offset, bounds.max + offset}));
}

void ScrollArea::Advance() {
    if (!content || !View()) return;
    float dt = Time::realDt;
    Vector2 position = content->AnchoredPosition();
    if (isDragged_) {
        // Measures the speed at which the content goes on when the finger is lifted.
        if (inertia && dt > 0)
            velocity_ += ((position - lastContentPosition_) / dt - velocity_) * std::min(dt * 10, 1.0f);
    } else {
        Vector2 correction = GapCorrection(ContentBounds()), offset{0};
        for (int axis = 0; axis < 2; ++axis) {
            if (std::abs(correction[axis]) > kNegligibleDistance) {
                offset[axis] =
                    overshoots && dt > 0 && hasEverReportedChange_
                        ? NextSpringPosition(0, correction[axis], velocity_[axis], returnSeconds, dt)
                        : correction[axis];
                if (std::abs(offset[axis] - correction[axis]) < 0.5f)
                    offset[axis] = correction[axis], velocity_[axis] = 0;
            } else if (inertia && velocity_[axis] != 0) {
                velocity_[axis] *= std::pow(deceleration, dt);
                if (std::abs(velocity_[axis]) < 1) velocity_[axis] = 0;
                offset[axis] = velocity_[axis] * dt;
            } else {
                velocity_[axis] = 0;
            }
        }
        MoveContent(offset);
        if (!overshoots) MoveContent(GapCorrection(ContentBounds()));
    }
    lastContentPosition_ = content->AnchoredPosition();

    Bounds bounds = ContentBounds();
    Vector2 viewSize = View()->Size();
    if (hasEverReportedChange_ && bounds.min == reportedContentBounds_.min &&
        bounds.max == reportedContentBounds_.max && viewSize == reportedViewSize_)
        return;
    hasEverReportedChange_ = true;
    reportedContentBounds_ = bounds;
    reportedViewSize_ = viewSize;
    onChanged.Raise(NormalizedPosition());
}

} // namespace engine
