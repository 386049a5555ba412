// The player's chests on the main screen. Handles taps, the countdown of the chest that is opening, the
// arrival of a new chest, and the hints for a new player's first chest.
#pragma once

#include <vector>

#include "engine/frame/Routine.h"
#include "game/screens/main/HunterChestSlot.h"
#include "game/time/Deadline.h"

namespace game {

class HunterChestPanel : public Component {
  public:
    std::vector<Ref<HunterChestSlot>> chestSlots;
    Ref<SceneObject> chestFlyMask; // blocks touches while a new chest arrives
    Ref<SceneObject> ChestGuide;   // parent of the first slot while the hint points at it
    Ref<Text> GuideTipsText;

    void UpdateChest();          // shows the chests of the profile
    void CheckIsChestGuideEnd(); // shows or hides the hint for the first chest

    void OnStarted() override;
    void OnDisabled() override;

    REFLECT(HunterChestPanel, Component, chestSlots, chestFlyMask, ChestGuide, GuideTipsText)

  private:
    bool IsAnyChestOpening() const;
    void OpenChestUI(HunterChestSlot* slot);  // shows a closed or opening chest in its window
    void OnClickChest(HunterChestSlot* slot); // opens a chest that is ready
    Routine PlayArrival(Ref<HunterChestSlot> slot);
    Routine ShowHint(std::string textKey, float delaySeconds);
    void MoveFirstSlotTo(const Ref<SceneObject>& parent);

    Deadline readyDeadline_{Deadline::By::Device}; // when the opening chest will be ready
    RoutineHandle arrivalRoutine_, hintRoutine_;
};

} // namespace game
