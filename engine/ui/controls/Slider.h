// A value between two ends, set by code or by a finger; without a handle it is a progress bar.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/controls/Control.h"

namespace engine {

class Slider : public Control, public DragHandler {
  public:
    // Reaches from the start to the value; an image there is filled, a plate stretched.
    MaybeRef<RectTransform> fill;
    MaybeRef<RectTransform> handle; // rides on the value
    float minimum = 0, maximum = 1;
    bool whole = false; // whole numbers only
    FillFrom from = FillFrom::Left;
    float smallestFill = 0; // canvas units that are shown of any value above the minimum
    Event<float> onChanged; // real changes only

    float Value() const;
    void SetValue(float value); // held between the ends
    void SetValueSilently(float value);
    float Share() const; // 0..1 of the way

    void OnCreated() override;
    bool IsOperable() const override { return bool(handle); }
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void Place(); // fill and handle to where the value is

    REFLECT(Slider, Control, value_, minimum, maximum, fill, handle, whole, from, smallestFill, onChanged,
            margins_)

  private:
    float Sound(float value) const;
    void Follow(const PointerEvent& event);
    float value_ = 0;
    Vector2 margins_{-1}; // between the fill's ends and its parent's, as authored; taken when it is created
    float grabbed_ = 0;   // from the finger to the handle's middle
};

} // namespace engine
