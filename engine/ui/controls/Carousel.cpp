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

int Carousel::ValidIndex(int index) const {
    if (itemCount_ == 0) return 0;
    return loops ? (index % itemCount_ + itemCount_) % itemCount_ : std::clamp(index, 0, itemCount_ - 1);
}

void Carousel::OnCreated() {
    if (cell) cell->object->SetActive(false);
}

void Carousel::SetCount(int count) {
    itemCount_ = std::max(count, 0);
    if (!loops) position_ = std::clamp(position_, 0.0f, static_cast<float>(std::max(itemCount_ - 1, 0)));
    if (selectedIndex_ >= itemCount_) selectedIndex_ = itemCount_ - 1;
    needsRefresh_ = true;
}

Ref<CarouselCell> Carousel::CellOf(int index) const {
    for (const Ref<CarouselCell>& each : cells_)
        if (each && each->index == index) return each;
    return nullptr;
}

void Carousel::SetPosition(float position) {
    position_ = position;
}

void Carousel::SelectItem(int index) {
    if (itemCount_ == 0 || index == selectedIndex_) return;
    selectedIndex_ = index;
    needsRefresh_ = true;
    onSelected.Raise(index);
}

void Carousel::ScrollTo(int index, float seconds, Ease ease) {
    if (itemCount_ == 0 || (!loops && (index < 0 || index >= itemCount_))) return;
    float goalPosition = static_cast<float>(index);
    if (loops) { // takes the shorter way round
        float loopLength = static_cast<float>(itemCount_);
        goalPosition = position_ + std::remainder(goalPosition - position_, loopLength);
    }
    scrollTween_.Kill();
    SelectItem(ValidIndex(index));
    if (seconds <= 0) {
        position_ = goalPosition;
        return;
    }
    scrollTween_ = TweenTo(
        this, [this] { return position_; }, [this](float position) { position_ = position; }, goalPosition,
        seconds);
    scrollTween_.Eased(ease).RealTime();
}

void Carousel::OnDisabled() {
    isDragged_ = false;
}

void Carousel::OnLateUpdate() {
    if (isDragged_) MeasureSpeed();
    Vector2 viewSize = RectOf(object)->Size();
    if (!needsRefresh_ && position_ == positionAtCellPlacement_ && viewSize == viewSizeAtCellPlacement_)
        return;
    bool hasMoved = position_ != positionAtCellPlacement_;
    positionAtCellPlacement_ = position_;
    viewSizeAtCellPlacement_ = viewSize;
    PlaceCells();
    if (hasMoved) onMoved.Raise(position_);
}

void Carousel::MeasureSpeed() {
    if (Time::realDt <= 0) return;
    speed_ += ((position_ - positionAtSpeedMeasurement_) / Time::realDt - speed_) *
              std::min(Time::realDt * 25, 1.0f);
    positionAtSpeedMeasurement_ = position_;
}

void Carousel::PlaceCells() {
    if (!cell) return;
    // Items are visible if their centre is within the view, its edges included.
    float maxItemDistance = 0.5f / std::max(cellInterval, 0.01f) + 0.0001f;
    int firstItem = static_cast<int>(std::ceil(position_ - maxItemDistance)),
        lastItem = static_cast<int>(std::floor(position_ + maxItemDistance));
    if (!loops) firstItem = std::max(firstItem, 0), lastItem = std::min(lastItem, itemCount_ - 1);
    if (itemCount_ == 0) lastItem = firstItem - 1;

    auto visibleCount = static_cast<size_t>(std::max(lastItem - firstItem + 1, 0));
    while (cells_.size() < visibleCount) {
        Ref<SceneObject> cellObject = Instantiate(cell->object, cell->object->Parent());
        cells_.push_back(cellObject->Get<CarouselCell>());
        cells_.back()->index = -1;
    }
    // An item keeps its cell as long as it is in view.
    std::vector<Ref<CarouselCell>> freeCells, placedCells(visibleCount);
    for (const Ref<CarouselCell>& existingCell : cells_) {
        if (!existingCell) continue;
        int slot = -1;
        for (int i = firstItem; i <= lastItem && slot < 0; ++i)
            if (ValidIndex(i) == existingCell->index && !placedCells[static_cast<size_t>(i - firstItem)])
                slot = i - firstItem;
        if (slot >= 0)
            placedCells[static_cast<size_t>(slot)] = existingCell;
        else
            freeCells.push_back(existingCell);
    }
    int axis = vertical ? 1 : 0, middleItem = static_cast<int>(std::lround(position_));
    bool refreshesAllCells = std::exchange(needsRefresh_, false);
    for (int i = firstItem; i <= lastItem; ++i) {
        Ref<CarouselCell>& itemCell = placedCells[static_cast<size_t>(i - firstItem)];
        bool showsNewItem = !itemCell;
        if (showsNewItem) {
            itemCell = freeCells.back();
            freeCells.pop_back();
            itemCell->index = ValidIndex(i);
        }
        float itemsFromMiddle = static_cast<float>(i) - position_;
        RectTransform& rect = *RectOf(itemCell->object);
        Vector2 anchoredPosition = rect.AnchoredPosition();
        anchoredPosition[axis] =
            itemsFromMiddle * cellInterval * spread * viewSizeAtCellPlacement_[axis] * (vertical ? -1 : 1);
        rect.SetAnchoredPosition(anchoredPosition);
        float cellScale = Lerp(1, sideScale, std::abs(itemsFromMiddle));
        rect.transform->SetLocalScale(Vector3(cellScale, cellScale, 1));
        itemCell->object->SetActive(true);
        if (showsNewItem || refreshesAllCells)
            Guarded("ShowItem", itemCell.Get(), [&] { itemCell->ShowItem(itemCell->index); });
        if (itemCell)
            Guarded("UpdatePosition", itemCell.Get(),
                    [&] { itemCell->UpdatePosition(0.5f + itemsFromMiddle * cellInterval); });
    }
    for (const Ref<CarouselCell>& freeCell : freeCells)
        if (freeCell) {
            freeCell->index = -1;
            freeCell->object->SetActive(false);
        }
    // The nearer an item is to the middle, the further in front it is drawn.
    if (std::exchange(itemsAtLastSort_, {firstItem, lastItem, middleItem}) !=
        std::array{firstItem, lastItem, middleItem})
        for (int distance = std::max(middleItem - firstItem, lastItem - middleItem); distance >= 0;
             --distance)
            for (int i : {middleItem - distance, middleItem + distance})
                if (i >= firstItem && i <= lastItem && placedCells[static_cast<size_t>(i - firstItem)])
                    placedCells[static_cast<size_t>(i - firstItem)]->object->SetAsLastSibling();
}

// Returns the finger's distance from the middle of the view, in items.
float Carousel::FingerOffsetInItems(const PointerEvent& event) const {
    int axis = vertical ? 1 : 0;
    const RectTransform& rect = *RectOf(object);
    float itemLength = std::max(rect.Size()[axis] * cellInterval * spread, 1.0f);
    return event.In(rect)[axis] / itemLength * (vertical ? -1 : 1);
}

bool Carousel::WantsDrag(const PointerEvent& event) {
    Vector2 movement = glm::abs(event.position - event.pressPosition);
    return (movement.y > movement.x) == vertical;
}

void Carousel::OnBeginDrag(PointerEvent& event) {
    scrollTween_.Kill();
    isDragged_ = true;
    dragStartFingerOffset_ = FingerOffsetInItems(event);
    dragStartPosition_ = positionAtSpeedMeasurement_ = position_;
    speed_ = 0;
}

void Carousel::OnDrag(PointerEvent& event) {
    if (!isDragged_) return;
    float unclampedPosition = dragStartPosition_ + dragStartFingerOffset_ - FingerOffsetInItems(event);
    float clampedPosition =
        loops ? unclampedPosition
              : std::clamp(unclampedPosition, 0.0f, static_cast<float>(std::max(itemCount_ - 1, 0)));
    // Beyond the ends, it follows the finger more slowly.
    position_ = clampedPosition + (unclampedPosition - clampedPosition) * 0.3f;
}

void Carousel::OnEndDrag(PointerEvent&) {
    if (!std::exchange(isDragged_, false)) return;
    // The finger may have moved and been lifted within one frame.
    if (position_ != positionAtSpeedMeasurement_) MeasureSpeed();
    // Even a short flick moves on by one item, unless the drag itself has already done so.
    const bool hasChangedItem = std::abs(position_ - dragStartPosition_) > 0.5f;
    float landingPosition = position_ + (hasChangedItem ? 0 : std::clamp(speed_ * 0.25f, -0.7f, 0.7f));
    int goalItem = static_cast<int>(std::lround(landingPosition));
    ScrollTo(loops ? goalItem : ValidIndex(goalItem), snapSeconds);
}

void Carousel::OnScroll(PointerEvent& event) {
    if (const int step = wheelSteps_.Take(event.scroll))
        ScrollTo(loops ? selectedIndex_ + step : ValidIndex(selectedIndex_ + step), snapSeconds);
}

} // namespace engine
