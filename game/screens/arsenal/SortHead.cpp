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
constexpr const char* kFirst[] = {"DefaultClick", "QualityClick", "PowerClick"};
constexpr const char* kThen[] = {"DefaultClickSort2", "DamageClick",     "MuzzleSpeedClick", "ScoreAddClick",
                                 "AimClick",          "BulletTimeClick", "AimTimeClick"};

} // namespace

// ---- A drop-down list ----

int SortHead::Chosen() const {
    auto on = std::ranges::find_if(Keys, [](const Ref<Toggle>& key) { return key->IsOn(); });
    return on == Keys.end() ? -1 : static_cast<int>(on - Keys.begin());
}

void SortHead::Choose(int key) {
    for (int i = 0; i < static_cast<int>(Keys.size()); ++i)
        Keys[static_cast<size_t>(i)]->SetSilently(i == key);
    On->SetActive(key >= 0);
    if (key < 0) return;
    const Ref<SceneObject>& entry = Keys[static_cast<size_t>(key)]->object;
    KeyIcon->sprite = entry->Child("Icon")->Get<Image>()->sprite;
    Key->text = Words(entry->Child("Label")->Get<game::Label>()->Key);
}

// ---- The window ----

void SortedListUI::OnChildStart() {
    UIViewBase::OnChildStart();
    for (SortHead* head : {Sort1Btn.Get(), Sort2Btn.Get()})
        for (int i = 0; i < static_cast<int>(head->Keys.size()); ++i)
            head->Keys[static_cast<size_t>(i)]->onChanged.Add([this, head, i](bool isOn) {
                if (isOn) PlayUISound("tongyonganniu");
                Pick(*head, isOn ? Sorting::KeyOn : Sorting::KeyOff, i);
            });
}

void SortedListUI::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    Fold();
    const StoredOrder stored = Stored();
    if (stored.restore) {
        stored.restore = false;
        return Restore(stored.choice);
    }
    Sort1Btn->Choose(-1);
    Sort2Btn->Choose(-1);
    Arrange({});
    Scroll->SetVertical(1);
}

void SortedListUI::Unfold(SortHead& head) {
    bool unfolds = !head.List->ActiveSelf();
    Fold();
    Appear(head.List, unfolds);
    SortMask->SetActive(unfolds);
}

void SortedListUI::Fold() {
    Sort1Btn->List->SetActive(false);
    Sort2Btn->List->SetActive(false);
    SortMask->SetActive(false);
}

void SortedListUI::Pick(SortHead& head, Sorting::Step step, int key) {
    head.Choose(step == Sorting::KeyOn ? key : -1);
    Stored().choice = &head == Sort1Btn.Get() ? kFirst[key + 1] : kThen[key + 1];
    ArrangeBy(head, step);
    Scroll->SetVertical(1);
    Fold();
}

void SortedListUI::Restore(const std::string& choice) {
    for (SortHead* head : {Sort1Btn.Get(), Sort2Btn.Get()}) head->Choose(head->Chosen());
    auto first = std::ranges::find(kFirst, choice);
    auto then = std::ranges::find(kThen, choice);
    const bool isFirst = first != std::end(kFirst), isThen = then != std::end(kThen);
    if (!isFirst && !isThen) Log::Info("Method " + choice + " not found");
    const SortHead& head = isThen ? *Sort2Btn : *Sort1Btn;
    const long key = isThen ? then - kThen : isFirst ? first - kFirst : 0;
    ArrangeBy(head, key == 0 ? Sorting::None : head.Chosen() == key - 1 ? Sorting::KeyOn : Sorting::KeyOff);
}

void SortedListUI::ArrangeBy(const SortHead& head, Sorting::Step last) {
    Arrange({Sort1Btn->Chosen(), Sort2Btn->Chosen(), last, &head == Sort2Btn.Get()});
}

void SortedListUI::Clear() {
    Fold();
    Sort1Btn->Choose(-1);
    Sort2Btn->Choose(-1);
    Arrange({});
    Scroll->SetVertical(1);
}

void SortedListUI::OnPhysicalBack() {
    SortMask->ActiveSelf() ? Fold() : Close();
}

void SortedListUI::Close() {
    UIController::Instance().Back();
    Stored().choice = kFirst[0];
}

} // namespace game
