// A row of cells that snaps to its middle one. Only cells in view exist; they are used again while it turns.
#pragma once

#include <vector>

#include "engine/ui/CarouselCell.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/RectTransform.h"

namespace engine {

class Carousel : public Component,
                 public PointerDownHandler,
                 public PointerUpHandler,
                 public BeginDragHandler,
                 public DragHandler,
                 public EndDragHandler,
                 public ScrollHandler {
  public:
    Ref<CarouselCell> cell;   // the original; stays hidden
    float cellInterval = 0.3f; // from one cell to the next, in widths of the view
    float sideScale = 1;      // of a cell one interval from the middle
    bool vertical = false;
    bool loops = false;       // the first item follows the last one
    bool snaps = true;
    float snapSeconds = 0.35f;
    Event<int> onSelected;    // another cell came to rest in the middle, or is on its way there
    Event<float> onMoved;     // with the position, in items

    int Count() const { return count_; }
    void SetCount(int count);  // and shows all cells anew
    void Refresh();            // shows all cells anew
    int Selected() const { return selected_; }
    float Position() const { return position_; }
    void ScrollTo(int index, float seconds = 0.35f);
    void JumpTo(int index);
    std::vector<Ref<CarouselCell>> Cells() const; // those in view
    Ref<CarouselCell> CellOf(int index) const;

    void OnCreated() override;
    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

    REFLECT(Carousel, Component, cell, cellInterval, sideScale, vertical, loops, snaps, snapSeconds, onSelected,
            onMoved)

  private:
    void Place();
    void Select(int index);
    int Wrapped(int index) const;
    float Length() const;

    std::vector<Ref<CarouselCell>> cells_;
    int count_ = 0, selected_ = -1;
    float position_ = 0, speed_ = 0, dragFrom_ = 0;
    bool held_ = false, dragged_ = false, stale_ = true;
    float from_ = 0, to_ = 0, seconds_ = 0, passed_ = 0; // the glide under way; 0 seconds: none
    float placed_ = -1e9f;
    Vector2 placedView_{0};
};

} // namespace engine
