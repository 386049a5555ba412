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

    int ChosenKey() const;        // index of the chosen key, -1 = none
    void ChooseKey(int keyIndex); // doesn't raise `onChanged`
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

    void Sort1() { ToggleDropDown(*Sort1Btn); }
    void Sort2() { ToggleDropDown(*Sort2Btn); }
    void ClickCloseSortMask() { CloseDropDowns(); }
    void DefaultClick() { ApplyChoice(*Sort1Btn, Sorting::None, -1); } // the entry "None"
    void DefaultClickSort2() { ApplyChoice(*Sort2Btn, Sorting::None, -1); }
    void Clear();
    void Close();

    REFLECT(SortedListUI, UIViewBase, Sort1Btn, Sort2Btn, SortMask, Scroll, Sort1, Sort2, ClickCloseSortMask,
            DefaultClick, DefaultClickSort2, Clear, Close)

  protected:
    // The chosen keys are indices in their drop-down lists, -1 = none.
    struct Sorting {
        int firstKey = -1, secondKey = -1;
        enum Step { KeyOn, KeyOff, None } lastStep = None; // what the player did last
        bool wasSecondKeyChanged = false;                  // whether the last step was in "Then by"
        bool IsDefault() const { return firstKey < 0 && secondKey < 0; }
    };
    virtual void ShowSorted(const Sorting& sorting) = 0;

    // The last choice, and whether the list restores it when it opens next. Windows that were opened from the
    // list set `shouldRestore`.
    struct StoredOrder {
        const Kept<std::string>& choice;
        const Kept<bool>& shouldRestore;
    };
    virtual StoredOrder StoredSortOrder() const = 0;

  private:
    void ToggleDropDown(SortHead& dropDown);
    void CloseDropDowns();
    void ApplyChoice(SortHead& dropDown, Sorting::Step step, int keyIndex);
    void RestoreOrder(const std::string& choice);
    void SortByChosenKeys(const SortHead& changedDropDown, Sorting::Step lastStep);
};

} // namespace game
