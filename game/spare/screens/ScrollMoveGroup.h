// A horizontal list of chapters, one of which fills the screen at a time.
#pragma once

#include "engine/frame/Tween.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "game/core/Common.h"

namespace game {

class ScrollMoveGroup : public Component {
  public:
    Ref<RectTransform> MovedContent, ItemContainer; // the list, and the parent of its chapters
    Ref<LayoutGroup> HorizontalLayout;
    float MoveTotalTime = 0.2f; // seconds
    Ease MoveEase = Ease::OutQuad;

    void OnCreated() override;
    void OnStarted() override;
    void SetTo(int chapterIndex);
    void MoveTo(int chapterIndex);
    REFLECT(ScrollMoveGroup, Component, MovedContent, ItemContainer, HorizontalLayout, MoveTotalTime,
            MoveEase)

  private:
    float ItemWidth() const;
    float MarginWidth() const; // width of the canvas minus that of an item, rounded down
    Tween moveTween_;
};

} // namespace game
