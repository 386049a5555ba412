// A scroll list of any length that only has elements for the items in view. The caller adds the items; the
// list moves its elements to those that the player scrolls to.
#pragma once

#include <deque>
#include <memory>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/ui/controls/ScrollArea.h"
#include "game/core/Common.h"

namespace game {

// Base class of the items. Subclasses add what an element shows. Items are compared by address.
class InfiniteListData {
  public:
    virtual ~InfiniteListData() = default;
    int room = 0;    // space before the element, for a heading that the element shows there
    float shift = 0; // offset from the item's place, while another one is moved past it
};
using ListItem = std::shared_ptr<InfiniteListData>;

REFLECT_ENUM(InfiniteListDirection, Horizontal, Vertical)

class InfiniteListScrollRect;

class InfiniteListElement : public Component {
  public:
    RectTransform& UITransform();

    virtual void OnUpdateData(InfiniteListScrollRect&, const ListItem&) {} // it now shows that item
    virtual void OnClearData() {}                                          // its item is out of view
    virtual void OnDataRef() {}                                            // the item's data has changed
    virtual void RefSelected() {}
    virtual void RefBtnSate() {}

    REFLECT(InfiniteListElement, Component)
};

class InfiniteListScrollRect : public ScrollArea {
  public:
    Ref<SceneObject> ElementTemplate; // must be anchored to the content's top left corner
    InfiniteListDirection ListingDirection = InfiniteListDirection::Vertical;
    int Height = 20;      // length of an element along the list
    int Interval = 5;     // gap before each element
    int moreInterval = 0; // extra space at the end

    int DataCount() const { return static_cast<int>(items_.size()); }
    void AddData(const ListItem& item);
    void AddDatas(const std::vector<ListItem>& items);
    void RemoveData(const ListItem& item);
    void ClearData();
    void ClearAndDestoryData(); // also destroys the elements

    void RefData();
    void RefSelected();
    void RefBtnSate();
    void RefreshScrollContent(); // updates the content's length, then `RefreshScrollView`
    void RefreshScrollView();
    void Centre(int index); // scrolls the item to the middle of the view, if the list's ends allow it
    // Moves an item to `newPlace` in the list. A fraction puts it between two places, and the item that it
    // passes makes room. Doesn't work in lists with headings.
    void MoveData(const ListItem& item, float newPlace);

    // Returns the element that shows `item`, or null if it is out of view.
    Ref<InfiniteListElement> ElementOf(const ListItem& item) const;

    void OnCreated() override;

    REFLECT(InfiniteListScrollRect, ScrollArea, ElementTemplate, ListingDirection, Height, Interval,
            moreInterval)

  private:
    bool IsHorizontal() const { return ListingDirection == InfiniteListDirection::Horizontal; }
    float ViewLength() const;
    bool AppendIfNew(const ListItem& item);
    void RecycleElement(const Ref<InfiniteListElement>& element);
    Ref<InfiniteListElement> ExtractIdleElement(); // creates an element if none is idle
    void OnScrolled(Vector2) { RefreshScrollView(); }

    std::vector<ListItem> items_;
    // Where each item's element begins. The last entry is the end of the list.
    std::vector<int> elementStarts_;
    std::unordered_set<const InfiniteListData*> itemSet_; // the same items, to find duplicates
    std::unordered_map<const InfiniteListData*, Ref<InfiniteListElement>> shownElements_;
    std::deque<Ref<InfiniteListElement>> idleElements_;
};

} // namespace game
