#include "game/ui/widgets/InfiniteListScrollRect.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/base/Log.h"
#include "engine/scene/World.h"

namespace game {

REGISTER_COMPONENT(InfiniteListScrollRect)

RectTransform& InfiniteListElement::UITransform() {
    return *RectOf(object);
}

void InfiniteListScrollRect::OnCreated() {
    ScrollArea::OnCreated();
    onChanged.Add(this, &InfiniteListScrollRect::OnScrolled);
}

bool InfiniteListScrollRect::AppendIfNew(const ListItem& item) {
    if (!itemSet_.insert(item.get()).second) {
        Log::Info("添加数据至无限列表失败：列表中已存在该数据 " + object->Path());
        return false;
    }
    items_.push_back(item);
    return true;
}

void InfiniteListScrollRect::AddData(const ListItem& item) {
    if (AppendIfNew(item)) RefreshScrollContent();
}

void InfiniteListScrollRect::AddDatas(const std::vector<ListItem>& items) {
    for (const ListItem& item : items) AppendIfNew(item);
    RefreshScrollContent();
}

void InfiniteListScrollRect::RemoveData(const ListItem& item) {
    if (!itemSet_.erase(item.get())) {
        Log::Info("从无限列表中移除数据失败：列表中不存在该数据 " + object->Path());
        return;
    }
    std::erase(items_, item);
    if (auto itemAndElement = shownElements_.find(item.get()); itemAndElement != shownElements_.end()) {
        RecycleElement(itemAndElement->second);
        shownElements_.erase(itemAndElement);
    }
    RefreshScrollContent();
}

void InfiniteListScrollRect::ClearData() {
    items_.clear();
    itemSet_.clear();
    for (const auto& [item, element] : shownElements_) RecycleElement(element);
    shownElements_.clear();
    RefreshScrollContent();
}

void InfiniteListScrollRect::ClearAndDestoryData() {
    ClearData();
    for (const Ref<InfiniteListElement>& element : idleElements_)
        if (element) Destroy(element->object);
    idleElements_.clear();
}

void InfiniteListScrollRect::RefData() {
    for (const auto& [item, element] : shownElements_) element->OnDataRef();
}
void InfiniteListScrollRect::RefSelected() {
    for (const auto& [item, element] : shownElements_) element->RefSelected();
}
void InfiniteListScrollRect::RefBtnSate() {
    for (const auto& [item, element] : shownElements_) element->RefBtnSate();
}

void InfiniteListScrollRect::RecycleElement(const Ref<InfiniteListElement>& element) {
    if (!element) return;
    element->OnClearData();
    element->object->SetActive(false);
    idleElements_.push_back(element);
}

Ref<InfiniteListElement> InfiniteListScrollRect::ExtractIdleElement() {
    Ref<InfiniteListElement> element;
    if (idleElements_.empty()) {
        element = Instantiate(ElementTemplate, content->object)->Get<InfiniteListElement>();
    } else {
        element = idleElements_.front();
        idleElements_.pop_front();
    }
    element->object->SetActive(true);
    return element;
}

float InfiniteListScrollRect::ViewLength() const {
    const RectTransform* rect = RectOf(object);
    return IsHorizontal() ? rect->Width() : rect->Height();
}

void InfiniteListScrollRect::RefreshScrollContent() {
    elementStarts_.clear();
    int listEnd = 0;
    for (const ListItem& item : items_) {
        elementStarts_.push_back(listEnd + Interval + item->room);
        listEnd = elementStarts_.back() + Height;
    }
    elementStarts_.push_back(listEnd);
    const auto contentLength = static_cast<float>(listEnd + moreInterval);
    if (IsHorizontal())
        content->SetWidth(contentLength);
    else
        content->SetHeight(contentLength);
    RefreshScrollView();
}

void InfiniteListScrollRect::RefreshScrollView() {
    const float viewLength = ViewLength();
    const Vector2 contentPosition = content->AnchoredPosition();
    const float scrollOffset = IsHorizontal() ? -contentPosition.x : contentPosition.y;
    // The elements in view are those from `firstVisible` up to `visibleEnd`, even if only an element's
    // heading is visible.
    auto begin = elementStarts_.begin(), end = elementStarts_.empty() ? begin : elementStarts_.end() - 1;
    const auto firstVisible = std::upper_bound(begin, end, scrollOffset, [this](float offset, int start) {
        return offset < static_cast<float>(start + Height);
    });
    auto visibleEnd = firstVisible;
    while (visibleEnd != end &&
           static_cast<float>(*visibleEnd - items_[static_cast<size_t>(visibleEnd - begin)]->room) <
               scrollOffset + viewLength)
        ++visibleEnd;

    const std::span visibleItems(items_.begin() + (firstVisible - begin),
                                 items_.begin() + (visibleEnd - begin));
    std::erase_if(shownElements_, [&](const auto& itemAndElement) {
        auto isSameItem = [&](const ListItem& item) { return item.get() == itemAndElement.first; };
        if (std::ranges::any_of(visibleItems, isSameItem)) return false;
        RecycleElement(itemAndElement.second);
        return true;
    });

    bool hasNewElements = false;
    for (auto elementStart = firstVisible; elementStart != visibleEnd; ++elementStart) {
        const ListItem& item = items_[static_cast<size_t>(elementStart - begin)];
        const float position = static_cast<float>(*elementStart) + item->shift;
        Ref<InfiniteListElement>& element = shownElements_[item.get()];
        const bool isNew = !element;
        if (isNew) element = ExtractIdleElement();
        element->UITransform().SetAnchoredPosition(IsHorizontal() ? Vector2(position, 0)
                                                                  : Vector2(0, -position));
        if (isNew) element->OnUpdateData(*this, item);
        hasNewElements |= isNew;
    }
    if (hasNewElements) // draws each element in front of the previous one, because they may overlap
        for (const ListItem& item : visibleItems) shownElements_[item.get()]->object->SetAsLastSibling();
}

void InfiniteListScrollRect::Centre(int index) {
    if (index < 0 || index >= DataCount()) return;
    const float viewLength = ViewLength(),
                contentLength = static_cast<float>(elementStarts_.back() + moreInterval);
    const auto itemIndex = static_cast<size_t>(index);
    const float itemCentre = static_cast<float>(elementStarts_[itemIndex]) + items_[itemIndex]->shift +
                             static_cast<float>(Height) / 2;
    const float scrollOffset =
        std::clamp(itemCentre - viewLength / 2, 0.0f, std::max(0.0f, contentLength - viewLength));
    Stop();
    content->SetAnchoredPosition(IsHorizontal() ? Vector2(-scrollOffset, 0) : Vector2(0, scrollOffset));
    RefreshScrollView();
}

void InfiniteListScrollRect::MoveData(const ListItem& item, float newPlace) {
    const auto itemIterator = std::ranges::find(items_, item);
    if (itemIterator == items_.end()) return;
    newPlace = std::clamp(newPlace, 0.0f, static_cast<float>(DataCount() - 1));
    const auto targetIterator = items_.begin() + std::lround(newPlace);
    if (targetIterator < itemIterator)
        std::rotate(targetIterator, itemIterator, itemIterator + 1);
    else
        std::rotate(itemIterator, itemIterator + 1, targetIterator + 1);
    for (const ListItem& each : items_) each->shift = 0;
    item->shift = (newPlace - std::round(newPlace)) * static_cast<float>(Height + Interval);
    if (item->shift != 0) (item->shift > 0 ? targetIterator[1] : targetIterator[-1])->shift = -item->shift;
    RefreshScrollContent();
    // Draws the moved item in front of those that it passes.
    if (auto element = ElementOf(item)) element->object->SetAsLastSibling();
}

Ref<InfiniteListElement> InfiniteListScrollRect::ElementOf(const ListItem& item) const {
    auto itemAndElement = shownElements_.find(item.get());
    return itemAndElement == shownElements_.end() ? nullptr : itemAndElement->second;
}

} // namespace game
