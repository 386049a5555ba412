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

bool InfiniteListScrollRect::Append(const ListItem& item) {
    if (!known_.insert(item.get()).second) {
        Log::Info("添加数据至无限列表失败：列表中已存在该数据 " + object->Path());
        return false;
    }
    datas_.push_back(item);
    return true;
}

void InfiniteListScrollRect::AddData(const ListItem& item) {
    if (Append(item)) RefreshScrollContent();
}

void InfiniteListScrollRect::AddDatas(const std::vector<ListItem>& items) {
    for (const ListItem& item : items) Append(item);
    RefreshScrollContent();
}

void InfiniteListScrollRect::RemoveData(const ListItem& item) {
    if (!known_.erase(item.get())) {
        Log::Info("从无限列表中移除数据失败：列表中不存在该数据 " + object->Path());
        return;
    }
    std::erase(datas_, item);
    if (auto shown = shown_.find(item.get()); shown != shown_.end()) {
        RecycleElement(shown->second);
        shown_.erase(shown);
    }
    RefreshScrollContent();
}

void InfiniteListScrollRect::ClearData() {
    datas_.clear();
    known_.clear();
    for (const auto& [item, element] : shown_) RecycleElement(element);
    shown_.clear();
    RefreshScrollContent();
}

void InfiniteListScrollRect::ClearAndDestoryData() {
    ClearData();
    for (const Ref<InfiniteListElement>& element : idle_)
        if (element) Destroy(element->object);
    idle_.clear();
}

void InfiniteListScrollRect::RefData() {
    for (const auto& [item, element] : shown_) element->OnDataRef();
}
void InfiniteListScrollRect::RefSelected() {
    for (const auto& [item, element] : shown_) element->RefSelected();
}
void InfiniteListScrollRect::RefBtnSate() {
    for (const auto& [item, element] : shown_) element->RefBtnSate();
}

void InfiniteListScrollRect::RecycleElement(const Ref<InfiniteListElement>& element) {
    if (!element) return;
    element->OnClearData();
    element->object->SetActive(false);
    idle_.push_back(element);
}

Ref<InfiniteListElement> InfiniteListScrollRect::ExtractIdleElement() {
    Ref<InfiniteListElement> element;
    if (idle_.empty()) {
        element = Instantiate(ElementTemplate, content->object)->Get<InfiniteListElement>();
    } else {
        element = idle_.front();
        idle_.pop_front();
    }
    element->object->SetActive(true);
    return element;
}

float InfiniteListScrollRect::ViewLength() const {
    const RectTransform* rect = RectOf(object);
    return IsHorizontal() ? rect->Width() : rect->Height();
}

void InfiniteListScrollRect::RefreshScrollContent() {
    starts_.clear();
    int end = 0;
    for (const ListItem& item : datas_) {
        starts_.push_back(end + Interval + item->room);
        end = starts_.back() + Height;
    }
    starts_.push_back(end);
    const auto length = static_cast<float>(end + moreInterval);
    if (IsHorizontal())
        content->SetWidth(length);
    else
        content->SetHeight(length);
    RefreshScrollView();
}

void InfiniteListScrollRect::RefreshScrollView() {
    const float view = ViewLength();
    const Vector2 moved = content->AnchoredPosition();
    const float scrolled = IsHorizontal() ? -moved.x : moved.y;
    // The elements in view are those from `first` up to `last`, even if only an element's heading is visible.
    auto begin = starts_.begin(), end = starts_.empty() ? begin : starts_.end() - 1;
    const auto first = std::upper_bound(begin, end, scrolled, [this](float edge, int start) {
        return edge < static_cast<float>(start + Height);
    });
    auto last = first;
    while (last != end &&
           static_cast<float>(*last - datas_[static_cast<size_t>(last - begin)]->room) < scrolled + view)
        ++last;

    const std::span seen(datas_.begin() + (first - begin), datas_.begin() + (last - begin));
    std::erase_if(shown_, [&](const auto& entry) {
        auto isEntry = [&](const ListItem& item) { return item.get() == entry.first; };
        if (std::ranges::any_of(seen, isEntry)) return false;
        RecycleElement(entry.second);
        return true;
    });

    bool isNew = false;
    for (auto start = first; start != last; ++start) {
        const ListItem& item = datas_[static_cast<size_t>(start - begin)];
        const float at = static_cast<float>(*start) + item->shift;
        Ref<InfiniteListElement>& element = shown_[item.get()];
        const bool comes = !element;
        if (comes) element = ExtractIdleElement();
        element->UITransform().SetAnchoredPosition(IsHorizontal() ? Vector2(at, 0) : Vector2(0, -at));
        if (comes) element->OnUpdateData(*this, item);
        isNew |= comes;
    }
    if (isNew) // draws each element in front of the previous one, because they may overlap
        for (const ListItem& item : seen) shown_[item.get()]->object->SetAsLastSibling();
}

void InfiniteListScrollRect::Centre(int index) {
    if (index < 0 || index >= DataCount()) return;
    const float view = ViewLength(), length = static_cast<float>(starts_.back() + moreInterval);
    const auto place = static_cast<size_t>(index);
    const float middle =
        static_cast<float>(starts_[place]) + datas_[place]->shift + static_cast<float>(Height) / 2;
    const float scrolled = std::clamp(middle - view / 2, 0.0f, std::max(0.0f, length - view));
    Stop();
    content->SetAnchoredPosition(IsHorizontal() ? Vector2(-scrolled, 0) : Vector2(0, scrolled));
    RefreshScrollView();
}

void InfiniteListScrollRect::MoveData(const ListItem& item, float place) {
    const auto now = std::ranges::find(datas_, item);
    if (now == datas_.end()) return;
    place = std::clamp(place, 0.0f, static_cast<float>(DataCount() - 1));
    const auto next = datas_.begin() + std::lround(place);
    if (next < now)
        std::rotate(next, now, now + 1);
    else
        std::rotate(now, now + 1, next + 1);
    for (const ListItem& each : datas_) each->shift = 0;
    item->shift = (place - std::round(place)) * static_cast<float>(Height + Interval);
    if (item->shift != 0) (item->shift > 0 ? next[1] : next[-1])->shift = -item->shift;
    RefreshScrollContent();
    // Draws the moved item in front of those that it passes.
    if (auto element = ElementOf(item)) element->object->SetAsLastSibling();
}

Ref<InfiniteListElement> InfiniteListScrollRect::ElementOf(const ListItem& item) const {
    auto shown = shown_.find(item.get());
    return shown == shown_.end() ? nullptr : shown->second;
}

} // namespace game
