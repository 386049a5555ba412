#include "game/screens/arsenal/SortHead.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/ui/Image.h"
#include "game/core/LanguageController.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Label.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(SortHead)

namespace {

// What the preferences store after a choice in "Sort by" or in "Then by". The first value of each list stands
// for "None".
constexpr const char* kFirstChoices[] = {"DefaultClick", "QualityClick", "PowerClick"};
constexpr const char* kSecondChoices[] = {"DefaultClickSort2", "DamageClick", "MuzzleSpeedClick",
                                          "ScoreAddClick",     "AimClick",    "BulletTimeClick",
                                          "AimTimeClick"};

} // namespace

// ---- A drop-down list ----

int SortHead::ChosenKey() const {
    auto chosenToggle = std::ranges::find_if(Keys, [](const Ref<Toggle>& key) { return key->IsOn(); });
    return chosenToggle == Keys.end() ? -1 : static_cast<int>(chosenToggle - Keys.begin());
}

void SortHead::ChooseKey(int keyIndex) {
    for (int i = 0; i < static_cast<int>(Keys.size()); ++i)
        Keys[static_cast<size_t>(i)]->SetSilently(i == keyIndex);
    On->SetActive(keyIndex >= 0);
    if (keyIndex < 0) return;
    const Ref<SceneObject>& keyObject = Keys[static_cast<size_t>(keyIndex)]->object;
    KeyIcon->sprite = keyObject->Child("Icon")->Get<Image>()->sprite;
    Key->text = Words(keyObject->Child("Label")->Get<game::Label>()->Key);
}

// ---- The window ----

void SortedListUI::OnChildStart() {
    UIViewBase::OnChildStart();
    for (SortHead* dropDown : {Sort1Btn.Get(), Sort2Btn.Get()})
        for (int i = 0; i < static_cast<int>(dropDown->Keys.size()); ++i)
            dropDown->Keys[static_cast<size_t>(i)]->onChanged.Add([this, dropDown, i](bool isOn) {
                if (isOn) PlayUISound("tongyonganniu");
                ApplyChoice(*dropDown, isOn ? Sorting::KeyOn : Sorting::KeyOff, i);
            });
}

void SortedListUI::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    CloseDropDowns();
    const StoredOrder storedOrder = StoredSortOrder();
    if (storedOrder.shouldRestore) {
        storedOrder.shouldRestore = false;
        return RestoreOrder(storedOrder.choice);
    }
    Sort1Btn->ChooseKey(-1);
    Sort2Btn->ChooseKey(-1);
    ShowSorted({});
    Scroll->SetVertical(1);
}

void SortedListUI::ToggleDropDown(SortHead& dropDown) {
    bool isOpening = !dropDown.List->ActiveSelf();
    CloseDropDowns();
    Appear(dropDown.List, isOpening);
    SortMask->SetActive(isOpening);
}

void SortedListUI::CloseDropDowns() {
    Sort1Btn->List->SetActive(false);
    Sort2Btn->List->SetActive(false);
    SortMask->SetActive(false);
}

void SortedListUI::ApplyChoice(SortHead& dropDown, Sorting::Step step, int keyIndex) {
    dropDown.ChooseKey(step == Sorting::KeyOn ? keyIndex : -1);
    StoredSortOrder().choice =
        &dropDown == Sort1Btn.Get() ? kFirstChoices[keyIndex + 1] : kSecondChoices[keyIndex + 1];
    SortByChosenKeys(dropDown, step);
    Scroll->SetVertical(1);
    CloseDropDowns();
}

void SortedListUI::RestoreOrder(const std::string& choice) {
    for (SortHead* dropDown : {Sort1Btn.Get(), Sort2Btn.Get()}) dropDown->ChooseKey(dropDown->ChosenKey());
    auto firstChoice = std::ranges::find(kFirstChoices, choice);
    auto secondChoice = std::ranges::find(kSecondChoices, choice);
    const bool isInFirstList = firstChoice != std::end(kFirstChoices),
               isInSecondList = secondChoice != std::end(kSecondChoices);
    if (!isInFirstList && !isInSecondList) Log::Info("Method " + choice + " not found");
    const SortHead& dropDown = isInSecondList ? *Sort2Btn : *Sort1Btn;
    const long choiceIndex = isInSecondList  ? secondChoice - kSecondChoices
                             : isInFirstList ? firstChoice - kFirstChoices
                                             : 0;
    SortByChosenKeys(dropDown, choiceIndex == 0                          ? Sorting::None
                               : dropDown.ChosenKey() == choiceIndex - 1 ? Sorting::KeyOn
                                                                         : Sorting::KeyOff);
}

void SortedListUI::SortByChosenKeys(const SortHead& changedDropDown, Sorting::Step lastStep) {
    ShowSorted({Sort1Btn->ChosenKey(), Sort2Btn->ChosenKey(), lastStep, &changedDropDown == Sort2Btn.Get()});
}

void SortedListUI::Clear() {
    CloseDropDowns();
    Sort1Btn->ChooseKey(-1);
    Sort2Btn->ChooseKey(-1);
    ShowSorted({});
    Scroll->SetVertical(1);
}

void SortedListUI::OnPhysicalBack() {
    SortMask->ActiveSelf() ? CloseDropDowns() : Close();
}

void SortedListUI::Close() {
    UIController::Instance().Back();
    StoredSortOrder().choice = kFirstChoices[0];
}

} // namespace game
