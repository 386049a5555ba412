// By what a list is sorted. Two heads stand above it, "Sort by" and "Then by"; each opens a list of keys, of
// which one or none is on. The window remembers the last choice while the player looks at one of the list's
// things.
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
    Ref<SceneObject> On; // covers the head while a key is chosen
    Ref<Image> KeyIcon;
    Ref<Text> Key;
    Ref<SceneObject> List;
    std::vector<Ref<Toggle>> Keys;

    int Chosen() const;   // -1: none
    void Choose(int key); // tells nobody
    REFLECT(SortHead, UIBtnBase, On, KeyIcon, Key, List, Keys)
};

class SortedListUI : public UIViewBase {
  public:
    Ref<SortHead> Sort1Btn, Sort2Btn;
    Ref<SceneObject> SortMask; // takes touches beside an open list
    Ref<ScrollArea> Scroll;

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override; // first of an open list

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
    // Keys are counted in the order of their list; -1: none.
    struct Sorting {
        int first = -1, then = -1;
        enum Step { KeyOn, KeyOff, None } last = None; // what the player did last,
        bool wasThen = false;                          // and at which head
        bool IsDefault() const { return first < 0 && then < 0; }
    };
    virtual void Arrange(const Sorting& sorting) = 0;

    // Where the last choice is kept, and the mark that a window leaves that was opened from the list.
    struct Memory {
        const Kept<std::string>& choice;
        const Kept<bool>& comesBack;
    };
    virtual Memory Remembers() const = 0;

  private:
    void Unfold(SortHead& head);
    void Fold();
    void Pick(SortHead& head, Sorting::Step step, int key);
    void Replay(const std::string& choice);
    void ArrangeBy(const SortHead& head, Sorting::Step last);
};

} // namespace game
