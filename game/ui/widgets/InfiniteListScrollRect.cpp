#include "game/ui/widgets/InfiniteListScrollRect.h"

#include <algorithm>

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

void InfiniteListScrollRect::RefreshScrollContent() {
    auto length = static_cast<float>(moreInterval + DataCount() * (Height + Interval));
    if (IsHorizontal())
        content->SetWidth(length);
    else
        content->SetHeight(length);
    RefreshScrollView();
}

void InfiniteListScrollRect::RefreshScrollView() {
    RectTransform* own = RectOf(object);
    const auto height = static_cast<float>(Height);
    const float view = IsHorizontal() ? own->Width() : own->Height();
    // How far the list has been scrolled, and where an element begins, both along the list.
    const Vector2 moved = content->AnchoredPosition();
    const float scrolled = IsHorizontal() ? -moved.x : moved.y;
    auto start = [this](int index) { return static_cast<float>(Interval * (index + 1) + Height * index); };

    std::erase_if(shown_, [&](const auto& entry) {
        const Ref<InfiniteListElement>& element = entry.second;
        Vector2 at = element->UITransform().AnchoredPosition();
        float from = (IsHorizontal() ? at.x : -at.y) - scrolled;
        if (from < view && from > -height) return false;
        RecycleElement(element);
        return true;
    });

    int first = std::max(0, static_cast<int>(scrolled / static_cast<float>(Height + Interval)));
    for (int i = first; i < DataCount() && start(i) - scrolled < view; ++i) {
        const ListItem& item = datas_[static_cast<size_t>(i)];
        Vector2 place = IsHorizontal() ? Vector2(start(i), 0) : Vector2(0, -start(i));
        auto shown = shown_.find(item.get());
        if (shown != shown_.end()) {
            shown->second->UITransform().SetAnchoredPosition(place);
            continue;
        }
        Ref<InfiniteListElement> element = ExtractIdleElement();
        element->UITransform().SetAnchoredPosition(place);
        shown_[item.get()] = element;
        element->OnUpdateData(*this, item);
    }
}

} // namespace game
