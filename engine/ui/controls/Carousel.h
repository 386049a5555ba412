// A row of items of which one is always in the middle. It creates cells for the visible items only, and
// reuses them while it moves.
#pragma once

#include <array>
#include <vector>

#include "engine/frame/Tween.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/CarouselCell.h"
#include "engine/ui/controls/WheelSteps.h"

namespace engine {

class Carousel : public Component,
                 public BeginDragHandler,
                 public DragHandler,
                 public EndDragHandler,
                 public ScrollHandler {
  public:
    Ref<CarouselCell> cell;    // the original of all cells; stays hidden
    float cellInterval = 0.3f; // from one cell to the next, relative to the view's length
    float spread = 1;    // draws the cells this many times as far apart; doesn't change how many there are
    float sideScale = 1; // scale of the cells beside the middle one
    bool vertical = false;
    bool loops = false; // the first item follows the last one
    float snapSeconds = 0.35f;
    Event<int> onSelected; // another item is in the middle or on its way there
    Event<float> onMoved;  // with the position, in items

    int Count() const { return itemCount_; }
    void SetCount(int count); // also refreshes all cells
    void Refresh() { needsRefresh_ = true; }
    int Selected() const { return selectedIndex_; }
    float Position() const { return position_; }
    void SetPosition(float position);
    void ScrollTo(int index, float seconds = 0.35f, Ease ease = Ease::OutCubic);
    void JumpTo(int index) { ScrollTo(index, 0); }
    // The cells in view have an index of 0 or more, the others -1.
    const std::vector<Ref<CarouselCell>>& Cells() const { return cells_; }
    Ref<CarouselCell> CellOf(int index) const;

    void OnCreated() override;
    void OnLateUpdate() override;
    void OnDisabled() override;
    bool WantsDrag(const PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

    REFLECT(Carousel, Component, cell, cellInterval, spread, sideScale, vertical, loops, snapSeconds,
            onSelected, onMoved)

  private:
    void PlaceCells();
    void MeasureSpeed(); // of the current drag
    void SelectItem(int index);
    int ValidIndex(int index) const;
    float FingerOffsetInItems(const PointerEvent& event) const;

    std::vector<Ref<CarouselCell>> cells_;
    Tween scrollTween_;
    int itemCount_ = 0, selectedIndex_ = -1;
    float position_ = 0, speed_ = 0; // in items, and items per second
    float dragStartFingerOffset_ = 0, dragStartPosition_ = 0, positionAtSpeedMeasurement_ = 0;
    bool isDragged_ = false, needsRefresh_ = true;
    WheelSteps wheelSteps_;
    float positionAtCellPlacement_ = 0;
    Vector2 viewSizeAtCellPlacement_{0};
    // First, last and middle item at the time when the drawing order was set.
    std::array<int, 3> itemsAtLastSort_{};
};

} // namespace engine
