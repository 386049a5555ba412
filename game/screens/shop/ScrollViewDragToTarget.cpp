#include "game/screens/shop/ScrollViewDragToTarget.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Time.h"
#include "engine/frame/TweenComponent.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

REGISTER_COMPONENT(ScrollViewDragToTarget)

void ScrollViewDragToTarget::OnCreated() {
    ScrollArea::OnCreated();
    inertia = false; // after a drag, the list moves to a page instead
}

float ScrollViewDragToTarget::PagePosition(int page) const {
    return cards_.size() < 2 ? 0 : static_cast<float>(page) / static_cast<float>(cards_.size() - 1);
}

void ScrollViewDragToTarget::ShowPages(const std::vector<Ref<SceneObject>>& cards, int page) {
    cards_ = cards;
    currentPage_ = std::clamp(page, 0, std::max(static_cast<int>(cards.size()) - 1, 0));
    isMoving_ = false;
    isJumping_ = true; // moves there without animation, once the cards are laid out
    PageMarks->SetActive(cards.size() > 1);
}

void ScrollViewDragToTarget::GoTo(int page) {
    currentPage_ = std::clamp(page, 0, static_cast<int>(cards_.size()) - 1);
    isMoving_ = true;
    PlayCardAnimations(false);
}

void ScrollViewDragToTarget::GoTo(const SceneObject& card) {
    auto found = std::find(cards_.begin(), cards_.end(), &card);
    if (!isMoving_ && found != cards_.end()) GoTo(static_cast<int>(found - cards_.begin()));
}

// Returns the nearest page, but prefers those in the drag's direction.
int ScrollViewDragToTarget::PageAfterDrag(float from, float to, int pageCount) {
    if (pageCount < 2) return 0;
    const float directionBias = (to > from ? 1.0f : -1.0f) / static_cast<float>(pageCount);
    int bestPage = 0;
    float bestDistance = std::abs(to);
    for (int page = 0; page < pageCount; ++page) {
        const float distance = std::abs(to - static_cast<float>(page) / static_cast<float>(pageCount - 1));
        if (distance - directionBias < bestDistance) bestPage = page, bestDistance = distance;
    }
    return bestPage;
}

void ScrollViewDragToTarget::OnBeginDrag(PointerEvent& event) {
    ScrollArea::OnBeginDrag(event);
    dragStartScrollPosition_ = NormalizedPosition().x;
    isMoving_ = false;
    PlayCardAnimations(false);
}

void ScrollViewDragToTarget::OnEndDrag(PointerEvent& event) {
    ScrollArea::OnEndDrag(event);
    if (!cards_.empty())
        GoTo(
            PageAfterDrag(dragStartScrollPosition_, NormalizedPosition().x, static_cast<int>(cards_.size())));
}

void ScrollViewDragToTarget::OnScroll(PointerEvent& event) {
    const int pageStep = wheelSteps_.Take(event.scroll);
    if (!cards_.empty() && !isMoving_ && pageStep != 0) GoTo(currentPage_ + pageStep);
}

void ScrollViewDragToTarget::OnLateUpdate() {
    if (cards_.empty() || !(isMoving_ || isJumping_ || IsDragged())) return;
    const float targetPosition = PagePosition(currentPage_), position = NormalizedPosition().x;
    if (!IsDragged()) {
        const float moveFraction = isJumping_ ? 1 : std::min(Time::realDt * static_cast<float>(speed), 1.0f);
        const bool hasArrived = std::abs(position - targetPosition) < 0.001f;
        SetHorizontal(hasArrived ? targetPosition : position + (targetPosition - position) * moveFraction);
        if (hasArrived) {
            isMoving_ = isJumping_ = false;
            PlayCardAnimations(true);
        }
    }
    UpdateCardsAndMarks();
}

void ScrollViewDragToTarget::UpdateCardsAndMarks() {
    const int pageCount = static_cast<int>(cards_.size());
    const float position = NormalizedPosition().x;
    for (int i = 0; i < pageCount; ++i) {
        const float closeness = 1.3f - std::abs(position - PagePosition(i)) * static_cast<float>(pageCount);
        cards_[static_cast<size_t>(i)]->GetOrAdd<CanvasGroup>()->alpha =
            pageCount == 1 || closeness > 0.85f ? 1 : std::max(closeness, 0.5f);
    }
    for (int i = 0; i < static_cast<int>(PageMark.size()); ++i) {
        PageMark[static_cast<size_t>(i)]->object->SetActive(i < pageCount);
        PageMark[static_cast<size_t>(i)]->color = i == currentPage_ ? currentMarkColor : markColor;
    }
}

void ScrollViewDragToTarget::PlayCardAnimations(bool isPlaying) {
    for (const Ref<SceneObject>& card : cards_)
        for (const Ref<TweenComponent>& tween : card->AllBelow<TweenComponent>())
            isPlaying ? tween->PlayForward() : tween->Pause();
}

} // namespace game
