// A row of cards that always stops at one of them and fades the others. Each card is a page.
#pragma once

#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/controls/ScrollArea.h"
#include "engine/ui/controls/WheelSteps.h"
#include "game/core/Common.h"

namespace game {

class ScrollViewDragToTarget : public ScrollArea {
  public:
    int speed = 8;                    // per second, as a multiple of the remaining distance
    Ref<SceneObject> PageMarks;       // hidden if there is only one page
    std::vector<Ref<Image>> PageMark; // one for each page
    Color markColor, currentMarkColor;

    void ShowPages(const std::vector<Ref<SceneObject>>& cards, int page); // `page` is clamped
    int Page() const { return currentPage_; }
    void GoTo(const SceneObject& card);
    // Returns the page to show after a drag. `from` and `to` are scroll positions, 0 to 1.
    static int PageAfterDrag(float from, float to, int pageCount);

    void OnCreated() override;
    void OnLateUpdate() override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

    REFLECT(ScrollViewDragToTarget, ScrollArea, speed, PageMarks, PageMark, markColor, currentMarkColor)

  private:
    float PagePosition(int page) const;
    void GoTo(int page);
    void UpdateCardsAndMarks();
    void PlayCardAnimations(bool isPlaying);

    std::vector<Ref<SceneObject>> cards_;
    int currentPage_ = 0;
    bool isMoving_ = false, isJumping_ = false; // moving to `currentPage_`, with or without animation
    float dragStartScrollPosition_ = 0;
    WheelSteps wheelSteps_;
};

} // namespace game
