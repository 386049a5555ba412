#include "game/screens/main/HunterChestPanel.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/online/reports/ReportOnce.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/progression/Kept.h"
#include "game/progression/chests/ChestPages.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(HunterChestPanel)

void HunterChestPanel::OnStarted() {
    for (const Ref<HunterChestSlot>& slot : chestSlots) {
        slot->Chest->AddListener([=, this] { OpenChestUI(slot.Get()); });
        slot->OpeningChest->AddListener([=, this] { OpenChestUI(slot.Get()); });
        slot->TimeToOpenChest->AddListener([=, this] { OnClickChest(slot.Get()); });
    }
}

// If a chest was arriving, its arrival plays again when the screen opens next.
void HunterChestPanel::OnDisabled() {
    readyDeadline_.Clear();
    chestFlyMask->SetActive(false);
}

void HunterChestPanel::UpdateChest() {
    Chests().CheckReady();
    readyDeadline_.Clear();
    arrivalRoutine_.Stop();
    chestFlyMask->SetActive(false);
    const int newChestSlotIndex = kNewChestSlot;
    for (const Ref<HunterChestSlot>& slot : chestSlots) {
        slot->Show(
            Table<HunterPlayerChestData>().Where([&](const auto& row) { return row.Index == slot->Index; }));
        if (slot->IsOpenChest())
            readyDeadline_.Set(slot->ReadyTime(), [this] {
                UpdateChest();
                CheckIsChestGuideEnd(); // changes the hint for the first chest
            });
        if (slot->Id() && slot->Index == newChestSlotIndex)
            arrivalRoutine_ = StartRoutine(this, PlayArrival(slot));
    }
    for (const Ref<HunterChestSlot>& slot : chestSlots) slot->ShowOpenHint(!IsAnyChestOpening());
}

Routine HunterChestPanel::PlayArrival(Ref<HunterChestSlot> slot) {
    ReportOnce("tutorial_step_4_1");
    chestFlyMask->SetActive(true);
    co_await slot->FlyIn();
    chestFlyMask->SetActive(false);
    kNewChestSlot = -1;
}

bool HunterChestPanel::IsAnyChestOpening() const {
    return std::ranges::any_of(chestSlots, [](const auto& each) { return each->IsOpenChest(); });
}

// ---- Taps ----

void HunterChestPanel::OpenChestUI(HunterChestSlot* slot) {
    UIController::Instance().OpenWin(WinName::HunterChestUI_Info, OpenFlag::Popup,
                                     ChestPage{.chest = slot->Id(),
                                               .isOpening = slot->IsOpenChest(),
                                               .slot = slot->Index,
                                               .isAnotherOpening = IsAnyChestOpening()});
}

// Grants the contents; the window only shows them. After a double tap, the second call finds the slot empty.
void HunterChestPanel::OnClickChest(HunterChestSlot* slot) {
    const int chestId = slot->Id();
    auto contents = Chests().OpenSlot(chestId, slot->Index);
    if (contents.empty()) return;
    CultivateSystem::Instance().hunterGuideSystam->ChangeChestGuide(ChestGuide::End);
    UIController::Instance().OpenWin(
        WinName::HunterChestUI_OpenChest, OpenFlag::Ignore,
        ChestOpening{.slot = slot->Index, .chest = chestId, .rewards = contents, .openedBy = "HunterMainUI"});
    ReportOnce("tutorial_step_4_4");
}

// ---- The first chest ----

void HunterChestPanel::CheckIsChestGuideEnd() {
    const HunterGuideSystam& guide = *CultivateSystem::Instance().hunterGuideSystam;
    hintRoutine_.Stop();
    ChestGuide->SetActive(false);
    MoveFirstSlotTo(object);
    if (guide.IsChestGuideEnd || guide.CurChestGuide == ChestGuide::None || !chestSlots.front()->Id()) return;
    const bool isOpening = chestSlots.front()->IsOpenChest();
    hintRoutine_ =
        StartRoutine(this, ShowHint(isOpening ? "hunt_259" : "hunt_257", arrivalRoutine_ ? 2.1f : 0.3f));
}

Routine HunterChestPanel::ShowHint(std::string textKey, float delaySeconds) {
    co_await Seconds(delaySeconds);
    GuideTipsText->text = Words(textKey);
    ChestGuide->SetActive(true);
    MoveFirstSlotTo(ChestGuide);
}

void HunterChestPanel::MoveFirstSlotTo(const Ref<SceneObject>& parent) {
    const Ref<SceneObject> firstSlot = chestSlots.front()->object;
    if (firstSlot->Parent() != parent) firstSlot->SetParent(parent, false);
}

} // namespace game
