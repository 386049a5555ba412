#include "engine/ui/controls/Carousel.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"

namespace engine {

REGISTER_COMPONENT(Carousel)
REGISTER_COMPONENT(CarouselCell)

int Carousel::Wrapped(int index) const {
    if (count_ == 0) return 0;
    return loops ? (index % count_ + count_) % count_ : std::clamp(index, 0, count_ - 1);
}

void Carousel::OnCreated() {
    if (cell) cell->object->SetActive(false);
}

void Carousel::SetCount(int count) {
    count_ = std::max(count, 0);
    if (!loops) position_ = std::clamp(position_, 0.0f, static_cast<float>(std::max(count_ - 1, 0)));
    if (selected_ >= count_) selected_ = count_ - 1;
    stale_ = true;
}

Ref<CarouselCell> Carousel::CellOf(int index) const {
    for (const Ref<CarouselCell>& each : cells_)
        if (each && each->index == index) return each;
    return nullptr;
}

void Carousel::SetPosition(float position) {
    position_ = position;
}

void Carousel::Select(int index) {
    if (count_ == 0 || index == selected_) return;
    selected_ = index;
    stale_ = true;
    onSelected.Raise(index);
}

void Carousel::ScrollTo(int index, float seconds, Ease ease) {
    if (count_ == 0 || (!loops && (index < 0 || index >= count_))) return;
    float goal = static_cast<float>(index);
    if (loops) { // takes the shorter way round
        float round = static_cast<float>(count_);
        goal = position_ + std::remainder(goal - position_, round);
    }
    glide_.Kill();
    Select(Wrapped(index));
    if (seconds <= 0) {
        position_ = goal;
        return;
    }
    glide_ = TweenTo(this, [this] { return position_; }, [this](float to) { position_ = to; }, goal, seconds);
    glide_.Eased(ease).RealTime();
}

void Carousel::OnDisabled() {
    dragged_ = false;
}

void Carousel::OnLateUpdate() {
    if (dragged_) MeasureSpeed();
    Vector2 view = RectOf(object)->Size();
    if (!stale_ && position_ == placedPosition_ && view == placedView_) return;
    bool moved = position_ != placedPosition_;
    placedPosition_ = position_;
    placedView_ = view;
    Place();
    if (moved) onMoved.Raise(position_);
}

void Carousel::MeasureSpeed() {
    if (Time::realDt <= 0) return;
    speed_ += ((position_ - lastPosition_) / Time::realDt - speed_) * std::min(Time::realDt * 25, 1.0f);
    lastPosition_ = position_;
}

void Carousel::Place() {
    if (!cell) return;
    // Items are visible if their centre is within the view, its edges included.
    float reach = 0.5f / std::max(cellInterval, 0.01f) + 0.0001f;
    int first = static_cast<int>(std::ceil(position_ - reach)),
        last = static_cast<int>(std::floor(position_ + reach));
    if (!loops) first = std::max(first, 0), last = std::min(last, count_ - 1);
    if (count_ == 0) last = first - 1;

    auto needed = static_cast<size_t>(std::max(last - first + 1, 0));
    while (cells_.size() < needed) {
        Ref<SceneObject> copy = Instantiate(cell->object, cell->object->Parent());
        cells_.push_back(copy->Get<CarouselCell>());
        cells_.back()->index = -1;
    }
    // An item keeps its cell as long as it is in view.
    std::vector<Ref<CarouselCell>> free, placed(needed);
    for (const Ref<CarouselCell>& each : cells_) {
        if (!each) continue;
        int slot = -1;
        for (int i = first; i <= last && slot < 0; ++i)
            if (Wrapped(i) == each->index && !placed[static_cast<size_t>(i - first)]) slot = i - first;
        if (slot >= 0)
            placed[static_cast<size_t>(slot)] = each;
        else
            free.push_back(each);
    }
    int along = vertical ? 1 : 0, middle = static_cast<int>(std::lround(position_));
    bool anew = std::exchange(stale_, false);
    for (int i = first; i <= last; ++i) {
        Ref<CarouselCell>& each = placed[static_cast<size_t>(i - first)];
        bool another = !each;
        if (another) {
            each = free.back();
            free.pop_back();
            each->index = Wrapped(i);
        }
        float away = static_cast<float>(i) - position_;
        RectTransform& rect = *RectOf(each->object);
        Vector2 at = rect.AnchoredPosition();
        at[along] = away * cellInterval * spread * placedView_[along] * (vertical ? -1 : 1);
        rect.SetAnchoredPosition(at);
        float scale = Lerp(1, sideScale, std::abs(away));
        rect.transform->SetLocalScale(Vector3(scale, scale, 1));
        each->object->SetActive(true);
        if (another || anew) Guarded("ShowItem", each.Get(), [&] { each->ShowItem(each->index); });
        if (each)
            Guarded("UpdatePosition", each.Get(), [&] { each->UpdatePosition(0.5f + away * cellInterval); });
    }
    for (const Ref<CarouselCell>& each : free)
        if (each) {
            each->index = -1;
            each->object->SetActive(false);
        }
    // The nearer an item is to the middle, the further in front it is drawn.
    if (std::exchange(order_, {first, last, middle}) != std::array{first, last, middle})
        for (int far = std::max(middle - first, last - middle); far >= 0; --far)
            for (int i : {middle - far, middle + far})
                if (i >= first && i <= last && placed[static_cast<size_t>(i - first)])
                    placed[static_cast<size_t>(i - first)]->object->SetAsLastSibling();
}

// Returns the finger's distance from the middle of the view, in items.
float Carousel::InItems(const PointerEvent& event) const {
    int along = vertical ? 1 : 0;
    const RectTransform& rect = *RectOf(object);
    float length = std::max(rect.Size()[along] * cellInterval * spread, 1.0f);
    return event.In(rect)[along] / length * (vertical ? -1 : 1);
}

bool Carousel::WantsDrag(const PointerEvent& event) {
    Vector2 moved = glm::abs(event.position - event.pressPosition);
    return (moved.y > moved.x) == vertical;
}

void Carousel::OnBeginDrag(PointerEvent& event) {
    glide_.Kill();
    dragged_ = true;
    grabbedAt_ = InItems(event);
    grabbedPosition_ = lastPosition_ = position_;
    speed_ = 0;
}

void Carousel::OnDrag(PointerEvent& event) {
    if (!dragged_) return;
    float wanted = grabbedPosition_ + grabbedAt_ - InItems(event);
    float held = loops ? wanted : std::clamp(wanted, 0.0f, static_cast<float>(std::max(count_ - 1, 0)));
    position_ = held + (wanted - held) * 0.3f; // beyond the ends, it follows the finger more slowly
}

void Carousel::OnEndDrag(PointerEvent&) {
    if (!std::exchange(dragged_, false)) return;
    // The finger may have moved and been lifted within one frame.
    if (position_ != lastPosition_) MeasureSpeed();
    // Even a short flick moves on by one item, unless the drag itself has already done so.
    const bool turned = std::abs(position_ - grabbedPosition_) > 0.5f;
    float thrown = position_ + (turned ? 0 : std::clamp(speed_ * 0.25f, -0.7f, 0.7f));
    int goal = static_cast<int>(std::lround(thrown));
    ScrollTo(loops ? goal : Wrapped(goal), snapSeconds);
}

void Carousel::OnScroll(PointerEvent& event) {
    if (const int step = wheel_.Take(event.scroll))
        ScrollTo(loops ? selected_ + step : Wrapped(selected_ + step), snapSeconds);
}

} // namespace engine
