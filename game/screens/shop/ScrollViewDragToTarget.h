// A row of cards, one page each: it always comes to rest at one of them, and the others are half transparent.
#pragma once

#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/controls/ScrollArea.h"
#include "engine/ui/controls/WheelSteps.h"
#include "game/core/Common.h"

namespace game {

class ScrollViewDragToTarget : public engine::ScrollArea {
  public:
    int speed = 8;                    // share of the way that is left, each second
    Ref<SceneObject> PageMarks;       // there is more than one page
    std::vector<Ref<Image>> PageMark; // one for each
    Color markColor, currentMarkColor;

    void ShowPages(const std::vector<Ref<SceneObject>>& cards, int page); // the last one, if it is gone
    int Page() const { return curIndex_; }
    void GoTo(const SceneObject& card);
    // Where a drag leads that began at one place and ended at another, both from 0 to 1.
    static int PageAfterDrag(float from, float to, int pages);

    void OnCreated() override;
    void OnLateUpdate() override;
    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnEndDrag(engine::PointerEvent& event) override;
    void OnScroll(engine::PointerEvent& event) override;

    REFLECT(ScrollViewDragToTarget, engine::ScrollArea, speed, PageMarks, PageMark, markColor,
            currentMarkColor)

  private:
    float PagePosition(int page) const;
    void GoTo(int page);
    void Fade();
    void PlayCards(bool playing);

    std::vector<Ref<SceneObject>> cards_;
    int curIndex_ = 0;
    bool isMoving_ = false, jumps_ = false;
    float dragFrom_ = 0;
    engine::WheelSteps wheel_;
};

} // namespace game
