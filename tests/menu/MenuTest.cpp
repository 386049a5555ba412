// The main screen and the windows beside it, in every state that a player can meet.
#include "engine/services/Preferences.h"
#include "engine/ui/Carousel.h"
#include "engine/ui/InputField.h"
#include "game/core/EventCenter.h"
#include "game/data/Rows.h"
#include "game/data/player/TaskTables.h"
#include "game/player/Player.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/screens/main/HunterChestSlot.h"
#include "game/screens/main/HunterMainCell.h"
#include "game/time/Deadline.h"
#include "tests/hud/HuntStage.h"

using namespace game;

namespace {

using Slots = HuntingChestSystem;

struct Menu : HuntStage {
    static void Chest(int index, int chest, int state, int64_t secondsLeft = 0) {
        auto row = Table<HunterPlayerChestData>().Where([=](const auto& each) { return each.Index == index; });
        row->ChestID = chest;
        row->CurState = state;
        row->LastTime = secondsLeft ? Deadline::Now(Deadline::By::Device) + secondsLeft : 0;
        Table<HunterPlayerChestData>().Update(row);
    }
    void Main(const WinArgs& args = {}) {
        UIController::Instance().OpenWin(WinName::HunterMainUI, OpenFlag::Ignore, args);
        Wait(1.5);
    }
    Ref<UIViewBase> View() { return UIController::Instance().GetView<UIViewBase>(WinName::HunterMainUI); }
    template <class T>
    Ref<T> Part(const char* path) {
        for (const auto& part : View()->object->AllBelow<T>(true))
            if (part->object->Path().ends_with(path)) return part;
        return nullptr;
    }
    bool Seen(const char* path) {
        auto rect = Part<engine::RectTransform>(path);
        return rect && rect->object->ActiveInScene();
    }
};

TEST_F(Menu, ShowsWhatThePlayerHas) {
    Chest(0, 120104, Slots::Ready);
    Chest(1, 120202, Slots::Opening, 6127);
    Chest(2, 120305, Slots::Closed);
    Main();
    Picture("main");
    EXPECT_TRUE(Seen("chestSlots[0]/TimeToOpenChest"));
    EXPECT_EQ(Shown("OpeningChest/Time/daojishi_time").substr(0, 4), "01:4");
    EXPECT_TRUE(Seen("chestSlots[2]/Chest"));
    EXPECT_TRUE(Seen("chestSlots[3]/Empty"));

    auto grounds = Part<engine::Carousel>("scrollView");
    EXPECT_EQ(grounds->Selected(), 2) << "the newest open one";
    grounds->ScrollTo(0);
    Wait(1);
    Picture("main-first-ground");
    EXPECT_EQ(Shown("StartBtnCost"), "0");
}

} // namespace
