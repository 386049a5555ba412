// A value between two limits, set by code or with a finger. Without a handle it is a progress bar.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/controls/Control.h"

namespace engine {

class Slider : public Control, public DragHandler {
  public:
    // Stretched from the start to the value.
    MaybeRef<RectTransform> fill;
    MaybeRef<RectTransform> handle; // moves with the value
    float minimum = 0, maximum = 1;
    bool whole = false; // whole numbers only
    FillFrom from = FillFrom::Left;
    float smallestFill = 0; // minimum length for values above the minimum, in canvas units
    Event<float> onChanged; // only if the value has really changed

    float Value() const;
    void SetValue(float value); // limited to the range
    void SetValueSilently(float value);
    float Share() const; // the value's position in the range, 0..1

    void OnCreated() override;
    bool IsOperable() const override { return bool(handle); }
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void PlaceFillAndHandle(); // moves fill and handle to the value

    REFLECT(Slider, Control, value_, minimum, maximum, fill, handle, whole, from, smallestFill, onChanged,
            margins_)

  private:
    float NearestValidValue(float value) const;
    void FollowFinger(const PointerEvent& event);
    float value_ = 0; // may be outside the range; `Value` limits it
    // The distances between the ends of the fill and the ends of its parent, as in the template. Read at the
    // first placement.
    Vector2 margins_{-1};
    float grabOffset_ = 0; // distance from the finger to the handle's middle
};

} // namespace engine
