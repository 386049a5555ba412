// A place for a chest on the main screen: empty, closed, opening or ready. A chest that was just won falls
// into it first.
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

class HunterChestSlot : public engine::Component {
  public:
    int Index = 0;                                       // of its row
    std::vector<Color> colours;                          // of the grades 1 to 5
    Color nameColour, readyColour;                       // of the name: the ready face is a bright one
    Color startColour;                                   // of what says that it may be opened, when it may
    Ref<SceneObject> Empty;                              // the four faces
    Ref<UIBtnBase> Chest, OpeningChest, TimeToOpenChest; // closed, opening, ready
    Ref<Image> chestImage, chestIcon, chestOpenIcon;     // the chest on each
    std::vector<Ref<Image>> Land;                        // behind it
    Ref<Text> chestName, chestTour, chestLevel, openQipaoText, openTime, daojishi_time;
    Ref<SceneObject> BoxFly;
    Ref<Image> flyChestIcon;

    int Id() const { return row_ ? row_->ChestID : 0; }
    bool IsOpenChest() const;
    int64_t OpensAt() const { return row_ ? row_->LastTime : 0; } // Unix seconds
    void Show(std::shared_ptr<HunterPlayerChestData> row);
    void Offer(bool mayStart); // no other chest is being opened
    Routine FlyIn();           // 2 seconds; then the slot shows what it holds

    REFLECT(HunterChestSlot, engine::Component, Index, colours, nameColour, readyColour, startColour, Empty,
            Chest, OpeningChest, TimeToOpenChest, chestImage, chestIcon, chestOpenIcon, Land, chestName,
            chestTour, chestLevel, openQipaoText, openTime, daojishi_time, BoxFly, flyChestIcon)

  private:
    void ShowFace(int state);
    void ShowGrade(const Ref<UIBtnBase>& face, int grade, bool coloured);

    std::shared_ptr<HunterPlayerChestData> row_;
};

} // namespace game
