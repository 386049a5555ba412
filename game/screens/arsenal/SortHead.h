// Sorting for the lists of rifles and bullets. Above the list are two drop-down lists (`SortHead`), "Sort by"
// and "Then by", each with one key chosen or none. The choice is kept while the player looks at one of the
// items.
#pragma once

#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/ScrollArea.h"
#include "engine/ui/controls/Toggle.h"
#include "game/screens/Kept.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

class SortHead : public UIBtnBase {
  public:
    Ref<SceneObject> On; // shows the chosen key; hidden without one
    Ref<Image> KeyIcon;
    Ref<Text> Key;
    Ref<SceneObject> List;
    std::vector<Ref<Toggle>> Keys;

    int Chosen() const;   // index of the chosen key, -1 = none
    void Choose(int key); // doesn't raise `onChanged`
    REFLECT(SortHead, UIBtnBase, On, KeyIcon, Key, List, Keys)
};

class SortedListUI : public UIViewBase {
  public:
    Ref<SortHead> Sort1Btn, Sort2Btn;
    Ref<SceneObject> SortMask; // catches taps beside an open drop-down list
    Ref<ScrollArea> Scroll;

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override; // first closes an open drop-down list

    void Sort1() { Unfold(*Sort1Btn); }
    void Sort2() { Unfold(*Sort2Btn); }
    void ClickCloseSortMask() { Fold(); }
    void DefaultClick() { Pick(*Sort1Btn, Sorting::None, -1); } // the entry "None"
    void DefaultClickSort2() { Pick(*Sort2Btn, Sorting::None, -1); }
    void Clear();
    void Close();

    REFLECT(SortedListUI, UIViewBase, Sort1Btn, Sort2Btn, SortMask, Scroll, Sort1, Sort2, ClickCloseSortMask,
            DefaultClick, DefaultClickSort2, Clear, Close)

  protected:
    // `first` and `then` are the chosen keys' indices in their drop-down lists, -1 = none.
    struct Sorting {
        int first = -1, then = -1;
        enum Step { KeyOn, KeyOff, None } last = None; // what the player did last
        bool wasThen = false;                          // whether the last step was in "Then by"
        bool IsDefault() const { return first < 0 && then < 0; }
    };
    virtual void Arrange(const Sorting& sorting) = 0;

    // The last choice, and whether the list restores it when it opens next. Windows that were opened from the
    // list set `restore`.
    struct StoredOrder {
        const Kept<std::string>& choice;
        const Kept<bool>& restore;
    };
    virtual StoredOrder Stored() const = 0;

  private:
    void Unfold(SortHead& head);
    void Fold();
    void Pick(SortHead& head, Sorting::Step step, int key);
    void Restore(const std::string& choice);
    void ArrangeBy(const SortHead& head, Sorting::Step last);
};

} // namespace game
