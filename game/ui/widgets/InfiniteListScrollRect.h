// A scroll list of any length that keeps only as many rows as are seen. Give it data; it fills an element for
// each item that comes into view.
#pragma once

#include <deque>
#include <memory>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/ui/controls/ScrollArea.h"
#include "game/core/Common.h"

namespace game {

// What an element shows; subclasses add the fields. Items are told apart by identity.
class InfiniteListData {
  public:
    virtual ~InfiniteListData() = default;
    int room = 0;    // kept free before it, for a heading that its element shows there
    float shift = 0; // from its place, while something passes
};
using ListItem = std::shared_ptr<InfiniteListData>;

REFLECT_ENUM(InfiniteListDirection, Horizontal, Vertical)

class InfiniteListScrollRect;

class InfiniteListElement : public engine::Component {
  public:
    RectTransform& UITransform();

    virtual void OnUpdateData(InfiniteListScrollRect&, const ListItem&) {} // it now stands for that item
    virtual void OnClearData() {}                                          // and no longer for any
    virtual void OnDataRef() {}                                            // the item has changed
    virtual void RefSelected() {}
    virtual void RefBtnSate() {}

    REFLECT(InfiniteListElement, engine::Component)
};

class InfiniteListScrollRect : public engine::ScrollArea {
  public:
    Ref<SceneObject> ElementTemplate; // hangs on the content's top left corner
    InfiniteListDirection ListingDirection = InfiniteListDirection::Vertical;
    int Height = 20;      // an element's extent along the list
    int Interval = 5;     // the gap before each
    int moreInterval = 0; // room at the end

    int DataCount() const { return static_cast<int>(datas_.size()); }
    void AddData(const ListItem& item);
    void AddDatas(const std::vector<ListItem>& items);
    void RemoveData(const ListItem& item);
    void ClearData();
    void ClearAndDestoryData(); // with the rows that were made for them

    void RefData();
    void RefSelected();
    void RefBtnSate();
    void RefreshScrollContent(); // the content's length, then what is in view
    void RefreshScrollView();
    void Centre(int index); // that item into the middle of the view, as far as the list's ends let it
    // An item on its way through a list without headings, between two places: who is passed makes room.
    void MoveData(const ListItem& item, float place);

    // The one that stands for an item now; none while it is out of view.
    Ref<InfiniteListElement> ElementOf(const ListItem& item) const;

    void OnCreated() override;

    REFLECT(InfiniteListScrollRect, engine::ScrollArea, ElementTemplate, ListingDirection, Height, Interval,
            moreInterval)

  private:
    bool IsHorizontal() const { return ListingDirection == InfiniteListDirection::Horizontal; }
    float ViewLength() const;
    bool Append(const ListItem& item);
    void RecycleElement(const Ref<InfiniteListElement>& element);
    Ref<InfiniteListElement> ExtractIdleElement();
    void OnScrolled(Vector2) { RefreshScrollView(); }

    std::vector<ListItem> datas_;
    std::vector<int> starts_; // where each one's element begins, and behind them where the list ends
    std::unordered_set<const InfiniteListData*> known_;
    std::unordered_map<const InfiniteListData*, Ref<InfiniteListElement>> shown_;
    std::deque<Ref<InfiniteListElement>> idle_;
};

} // namespace game
