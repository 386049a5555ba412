// The chests that the player has won: taps on them, the time that one takes to open, the newest one's
// arrival, and the words that lead a new player to the first.
#pragma once

#include <vector>

#include "engine/frame/Routine.h"
#include "game/screens/main/HunterChestSlot.h"
#include "game/time/Deadline.h"

namespace game {

class HunterChestPanel : public engine::Component {
  public:
    std::vector<Ref<HunterChestSlot>> chestSlots;
    Ref<SceneObject> chestFlyMask; // takes all touches while a new chest arrives
    Ref<SceneObject> ChestGuide;   // the first slot hangs here while it is pointed at
    Ref<Text> GuideTipsText;

    void UpdateChest(); // as the rows have it
    void CheckIsChestGuideEnd();

    void OnStarted() override;
    void OnDisabled() override;

    REFLECT(HunterChestPanel, engine::Component, chestSlots, chestFlyMask, ChestGuide, GuideTipsText)

  private:
    bool IsAnyOpening() const;
    void OpenChestUI(HunterChestSlot* slot);
    void OnClickChest(HunterChestSlot* slot);
    Routine FlyIn(Ref<HunterChestSlot> slot);
    Routine PointAtFirst(std::string words, float after);
    void HangFirst(const Ref<SceneObject>& place);

    Deadline ready_{Deadline::By::Device}; // of the chest that is opening
    RoutineHandle arrival_, pointing_;
};

} // namespace game
