#include "engine/ui/controls/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(Slider)

namespace {
int Axis(FillFrom from) {
    return from == FillFrom::Left || from == FillFrom::Right ? 0 : 1;
}
bool Backwards(FillFrom from) {
    return from == FillFrom::Right || from == FillFrom::Top;
}
} // namespace

float Slider::NearestValid(float value) const {
    if (whole) value = std::nearbyint(value);
    return std::clamp(value, std::min(minimum, maximum), std::max(minimum, maximum));
}

float Slider::Value() const {
    return NearestValid(value_);
}
float Slider::Share() const {
    return maximum == minimum ? 0 : (Value() - minimum) / (maximum - minimum);
}

void Slider::SetValue(float value) {
    float before = Value();
    SetValueSilently(value);
    if (Value() != before) onChanged.Raise(Value());
}

void Slider::SetValueSilently(float value) {
    if (std::isnan(value)) value = minimum;
    value_ = NearestValid(value);
    Place();
}

void Slider::OnCreated() {
    Place();
}

void Slider::Place() {
    int axis = Axis(from);
    float share = Share();
    if (fill) {
        Vector2 low = fill->OffsetMin(), high = fill->OffsetMax();
        if (margins_.x < 0) margins_ = {low[axis], -high[axis]};
        float start = Backwards(from) ? margins_.y : margins_.x, both = margins_.x + margins_.y;
        RectTransform* above = fill->Above();
        float full = (above ? above->Size()[axis] : 0) - both;
        // The anchors enclose the value's share of the parent, so the fill is resized with the parent. Only a
        // fill that would be shorter than `smallestFill` gets a fixed length.
        float reach = share, length = -both * share;
        if (share > 0 && full * share < smallestFill) reach = 0, length = std::min(smallestFill, full);
        Vector2 min = fill->AnchorMin(), max = fill->AnchorMax();
        min[axis] = Backwards(from) ? 1 - reach : 0;
        max[axis] = Backwards(from) ? 1 : reach;
        low[axis] = Backwards(from) ? -start - length : start;
        high[axis] = Backwards(from) ? -start : start + length;
        fill->SetAnchors(min, max);
        fill->SetOffsets(low, high);
    }
    if (handle) {
        Vector2 min = handle->AnchorMin(), max = handle->AnchorMax(), position = handle->AnchoredPosition();
        min[axis] = max[axis] = Backwards(from) ? 1 - share : share;
        position[axis] = 0;
        handle->SetAnchors(min, max);
        handle->SetAnchoredPosition(position);
    }
}

void Slider::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!IsPressed()) return;
    grabbed_ = 0;
    if (handle && handle->LocalRect().Contains(event.In(*handle)))
        grabbed_ = handle->LocalRect().Centre()[Axis(from)] - event.In(*handle)[Axis(from)];
    Follow(event);
}

void Slider::OnDrag(PointerEvent& event) {
    if (IsPressed()) Follow(event);
}

void Slider::Follow(const PointerEvent& event) {
    if (!handle) return; // a progress bar
    const RectTransform* track = handle->Above() ? handle->Above() : RectOf(object);
    int axis = Axis(from);
    Rect rect = track->LocalRect();
    if (rect.Size()[axis] <= 0) return;
    float share = Clamp01((event.In(*track)[axis] + grabbed_ - rect.Min()[axis]) / rect.Size()[axis]);
    SetValue(minimum + (maximum - minimum) * (Backwards(from) ? 1 - share : share));
}

} // namespace engine
