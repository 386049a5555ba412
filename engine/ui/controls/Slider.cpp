#include "engine/ui/controls/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(Slider)

namespace {
int FillAxis(FillFrom fillFrom) {
    return fillFrom == FillFrom::Left || fillFrom == FillFrom::Right ? 0 : 1;
}
bool IsReversed(FillFrom fillFrom) {
    return fillFrom == FillFrom::Right || fillFrom == FillFrom::Top;
}
} // namespace

float Slider::NearestValidValue(float value) const {
    if (whole) value = std::nearbyint(value);
    return std::clamp(value, std::min(minimum, maximum), std::max(minimum, maximum));
}

float Slider::Value() const {
    return NearestValidValue(value_);
}
float Slider::Share() const {
    return maximum == minimum ? 0 : (Value() - minimum) / (maximum - minimum);
}

void Slider::SetValue(float value) {
    float oldValue = Value();
    SetValueSilently(value);
    if (Value() != oldValue) onChanged.Raise(Value());
}

void Slider::SetValueSilently(float value) {
    if (std::isnan(value)) value = minimum;
    value_ = NearestValidValue(value);
    PlaceFillAndHandle();
}

void Slider::OnCreated() {
    PlaceFillAndHandle();
}

void Slider::PlaceFillAndHandle() {
    int axis = FillAxis(from);
    float valueFraction = Share();
    if (fill) {
        Vector2 offsetMin = fill->OffsetMin(), offsetMax = fill->OffsetMax();
        if (margins_.x < 0) margins_ = {offsetMin[axis], -offsetMax[axis]};
        float startMargin = IsReversed(from) ? margins_.y : margins_.x, marginSum = margins_.x + margins_.y;
        RectTransform* parent = fill->ParentTransform();
        float maxFillLength = (parent ? parent->Size()[axis] : 0) - marginSum;
        // The anchors enclose the value's share of the parent, so the fill is resized with the parent. Only a
        // fill that would be shorter than `smallestFill` gets a fixed length.
        float fractionBetweenAnchors = valueFraction, sizeDelta = -marginSum * valueFraction;
        if (valueFraction > 0 && maxFillLength * valueFraction < smallestFill)
            fractionBetweenAnchors = 0, sizeDelta = std::min(smallestFill, maxFillLength);
        Vector2 anchorMin = fill->AnchorMin(), anchorMax = fill->AnchorMax();
        anchorMin[axis] = IsReversed(from) ? 1 - fractionBetweenAnchors : 0;
        anchorMax[axis] = IsReversed(from) ? 1 : fractionBetweenAnchors;
        offsetMin[axis] = IsReversed(from) ? -startMargin - sizeDelta : startMargin;
        offsetMax[axis] = IsReversed(from) ? -startMargin : startMargin + sizeDelta;
        fill->SetAnchors(anchorMin, anchorMax);
        fill->SetOffsets(offsetMin, offsetMax);
    }
    if (handle) {
        Vector2 anchorMin = handle->AnchorMin(), anchorMax = handle->AnchorMax(),
                position = handle->AnchoredPosition();
        anchorMin[axis] = anchorMax[axis] = IsReversed(from) ? 1 - valueFraction : valueFraction;
        position[axis] = 0;
        handle->SetAnchors(anchorMin, anchorMax);
        handle->SetAnchoredPosition(position);
    }
}

void Slider::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!IsPressed()) return;
    grabOffset_ = 0;
    if (handle && handle->LocalRect().Contains(event.In(*handle)))
        grabOffset_ = handle->LocalRect().Centre()[FillAxis(from)] - event.In(*handle)[FillAxis(from)];
    FollowFinger(event);
}

void Slider::OnDrag(PointerEvent& event) {
    if (IsPressed()) FollowFinger(event);
}

void Slider::FollowFinger(const PointerEvent& event) {
    if (!handle) return; // a progress bar
    const RectTransform* track = handle->ParentTransform() ? handle->ParentTransform() : RectOf(object);
    int axis = FillAxis(from);
    Rect trackRect = track->LocalRect();
    if (trackRect.Size()[axis] <= 0) return;
    float trackFraction =
        Clamp01((event.In(*track)[axis] + grabOffset_ - trackRect.Min()[axis]) / trackRect.Size()[axis]);
    SetValue(minimum + (maximum - minimum) * (IsReversed(from) ? 1 - trackFraction : trackFraction));
}

} // namespace engine
