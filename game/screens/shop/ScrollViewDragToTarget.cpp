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
    curIndex_ = std::clamp(page, 0, std::max(static_cast<int>(cards.size()) - 1, 0));
    isMoving_ = false;
    jumps_ = true; // moves there without animation, once the cards are laid out
    PageMarks->SetActive(cards.size() > 1);
}

void ScrollViewDragToTarget::GoTo(int page) {
    curIndex_ = std::clamp(page, 0, static_cast<int>(cards_.size()) - 1);
    isMoving_ = true;
    PlayCards(false);
}

void ScrollViewDragToTarget::GoTo(const SceneObject& card) {
    auto found = std::find(cards_.begin(), cards_.end(), &card);
    if (!isMoving_ && found != cards_.end()) GoTo(static_cast<int>(found - cards_.begin()));
}

// Returns the nearest page, but prefers those in the drag's direction.
int ScrollViewDragToTarget::PageAfterDrag(float from, float to, int pages) {
    if (pages < 2) return 0;
    const float bias = (to > from ? 1.0f : -1.0f) / static_cast<float>(pages);
    int best = 0;
    float nearest = std::abs(to);
    for (int page = 0; page < pages; ++page) {
        const float distance = std::abs(to - static_cast<float>(page) / static_cast<float>(pages - 1));
        if (distance - bias < nearest) best = page, nearest = distance;
    }
    return best;
}

void ScrollViewDragToTarget::OnBeginDrag(PointerEvent& event) {
    ScrollArea::OnBeginDrag(event);
    dragFrom_ = NormalizedPosition().x;
    isMoving_ = false;
    PlayCards(false);
}

void ScrollViewDragToTarget::OnEndDrag(PointerEvent& event) {
    ScrollArea::OnEndDrag(event);
    if (!cards_.empty())
        GoTo(PageAfterDrag(dragFrom_, NormalizedPosition().x, static_cast<int>(cards_.size())));
}

void ScrollViewDragToTarget::OnScroll(PointerEvent& event) {
    const int step = wheel_.Take(event.scroll);
    if (!cards_.empty() && !isMoving_ && step != 0) GoTo(curIndex_ + step);
}

void ScrollViewDragToTarget::OnLateUpdate() {
    if (cards_.empty() || !(isMoving_ || jumps_ || IsDragged())) return;
    const float goal = PagePosition(curIndex_), position = NormalizedPosition().x;
    if (!IsDragged()) {
        const float share = jumps_ ? 1 : std::min(Time::realDt * static_cast<float>(speed), 1.0f);
        const bool arrives = std::abs(position - goal) < 0.001f;
        SetHorizontal(arrives ? goal : position + (goal - position) * share);
        if (arrives) {
            isMoving_ = jumps_ = false;
            PlayCards(true);
        }
    }
    Fade();
}

void ScrollViewDragToTarget::Fade() {
    const int pages = static_cast<int>(cards_.size());
    const float position = NormalizedPosition().x;
    for (int i = 0; i < pages; ++i) {
        const float near = 1.3f - std::abs(position - PagePosition(i)) * static_cast<float>(pages);
        cards_[static_cast<size_t>(i)]->GetOrAdd<CanvasGroup>()->alpha =
            pages == 1 || near > 0.85f ? 1 : std::max(near, 0.5f);
    }
    for (int i = 0; i < static_cast<int>(PageMark.size()); ++i) {
        PageMark[static_cast<size_t>(i)]->object->SetActive(i < pages);
        PageMark[static_cast<size_t>(i)]->color = i == curIndex_ ? currentMarkColor : markColor;
    }
}

void ScrollViewDragToTarget::PlayCards(bool playing) {
    for (const Ref<SceneObject>& card : cards_)
        for (const Ref<TweenComponent>& tween : card->AllBelow<TweenComponent>())
            playing ? tween->PlayForward() : tween->Pause();
}

} // namespace game
