// A chest slot on the main screen: empty, closed, opening or ready. Also plays the arrival of a new chest.
#pragma once

#include <vector>

#include "engine/frame/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"
#include "game/data/player/TaskTables.h"
#include "game/ui/widgets/UIBtnBase.h"

namespace game {

struct HuntingChest;

class HunterChestSlot : public Component {
  public:
    int Index = 0;                 // of its row in `HunterPlayerChestData`
    std::vector<Color> colours;    // of the grades 1 to 5
    Color nameColour, readyColour; // the name's colour; `readyColour` is for the bright "ready" state
    Color startColour;             // of the hint "Open", if the chest may be opened
    Ref<SceneObject> Empty;        // the empty state
    Ref<UIBtnBase> Chest, OpeningChest, TimeToOpenChest; // the other states: closed, opening, ready
    Ref<Image> chestImage, chestIcon, chestOpenIcon;     // the chest's picture in each state
    std::vector<Ref<Image>> Land;                        // the ground, behind the chest
    Ref<Text> chestName, chestTour, chestLevel, openQipaoText, openTime, daojishi_time;
    Ref<SceneObject> BoxFly;
    Ref<Image> flyChestIcon;

    int Id() const { return slotRow_ ? slotRow_->ChestID : 0; } // of the chest, 0 = none
    bool IsOpenChest() const;
    int64_t ReadyTime() const { return slotRow_ ? slotRow_->LastTime : 0; } // Unix seconds
    void Show(std::shared_ptr<HunterPlayerChestData> row);
    void ShowOpenHint(bool canStartOpening); // false: another chest is opening
    Routine FlyIn();                         // takes 2 seconds, then shows the slot's state

    REFLECT(HunterChestSlot, Component, Index, colours, nameColour, readyColour, startColour, Empty, Chest,
            OpeningChest, TimeToOpenChest, chestImage, chestIcon, chestOpenIcon, Land, chestName, chestTour,
            chestLevel, openQipaoText, openTime, daojishi_time, BoxFly, flyChestIcon)

  private:
    void ShowState(int state);
    void ShowGrade(const Ref<UIBtnBase>& button, int grade, bool isColoured);

    std::shared_ptr<HunterPlayerChestData> slotRow_;
};

} // namespace game
