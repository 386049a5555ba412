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
    if (auto entry = shownElements_.find(item.get()); entry != shownElements_.end()) {
        RecycleElement(entry->second);
        shownElements_.erase(entry);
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
    int end = 0;
    for (const ListItem& item : items_) {
        elementStarts_.push_back(end + Interval + item->room);
        end = elementStarts_.back() + Height;
    }
    elementStarts_.push_back(end);
    const auto length = static_cast<float>(end + moreInterval);
    if (IsHorizontal())
        content->SetWidth(length);
    else
        content->SetHeight(length);
    RefreshScrollView();
}

void InfiniteListScrollRect::RefreshScrollView() {
    const float viewLength = ViewLength();
    const Vector2 contentPosition = content->AnchoredPosition();
    const float scrollOffset = IsHorizontal() ? -contentPosition.x : contentPosition.y;
    // The elements in view are those from `first` up to `last`, even if only an element's heading is visible.
    auto begin = elementStarts_.begin(), end = elementStarts_.empty() ? begin : elementStarts_.end() - 1;
    const auto first = std::upper_bound(begin, end, scrollOffset, [this](float offset, int start) {
        return offset < static_cast<float>(start + Height);
    });
    auto last = first;
    while (last != end && static_cast<float>(*last - items_[static_cast<size_t>(last - begin)]->room) <
                              scrollOffset + viewLength)
        ++last;

    const std::span visibleItems(items_.begin() + (first - begin), items_.begin() + (last - begin));
    std::erase_if(shownElements_, [&](const auto& entry) {
        auto isEntry = [&](const ListItem& item) { return item.get() == entry.first; };
        if (std::ranges::any_of(visibleItems, isEntry)) return false;
        RecycleElement(entry.second);
        return true;
    });

    bool hasNewElements = false;
    for (auto start = first; start != last; ++start) {
        const ListItem& item = items_[static_cast<size_t>(start - begin)];
        const float position = static_cast<float>(*start) + item->shift;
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
    const auto oldEntry = std::ranges::find(items_, item);
    if (oldEntry == items_.end()) return;
    newPlace = std::clamp(newPlace, 0.0f, static_cast<float>(DataCount() - 1));
    const auto newEntry = items_.begin() + std::lround(newPlace);
    if (newEntry < oldEntry)
        std::rotate(newEntry, oldEntry, oldEntry + 1);
    else
        std::rotate(oldEntry, oldEntry + 1, newEntry + 1);
    for (const ListItem& each : items_) each->shift = 0;
    item->shift = (newPlace - std::round(newPlace)) * static_cast<float>(Height + Interval);
    if (item->shift != 0) (item->shift > 0 ? newEntry[1] : newEntry[-1])->shift = -item->shift;
    RefreshScrollContent();
    // Draws the moved item in front of those that it passes.
    if (auto element = ElementOf(item)) element->object->SetAsLastSibling();
}

Ref<InfiniteListElement> InfiniteListScrollRect::ElementOf(const ListItem& item) const {
    auto entry = shownElements_.find(item.get());
    return entry == shownElements_.end() ? nullptr : entry->second;
}

} // namespace game
