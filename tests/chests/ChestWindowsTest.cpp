// Chests and tasks as the player sees them, from rows written by hand.
#include "engine/input/Input.h"
#include "engine/services/Preferences.h"
#include "game/core/EventCenter.h"
#include "game/data/Rows.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/time/Deadline.h"
#include "tests/hud/HuntStage.h"

using namespace game;
using Rewards = HuntingChestSystem::Rewards;

namespace {

struct ChestWindows : HuntStage {
    static HuntingChestSystem& Chests() { return *CultivateSystem::Instance().huntingChestSystem; }
    static HunterChestInfo Money(const char* which, int count) {
        return {.AwardType = ChestAwardType::Currency, .CurrencyID = which, .CurrencyCount = count};
    }
    static HunterChestInfo Pieces(int rifle, int count) {
        CultivateSystem::Instance().hunterWeaponSystem->UpdateHunterWeaponDebris(rifle, count);
        return {
            .AwardType = ChestAwardType::WeaponDebris, .WeaponDebrisID = rifle, .WeaponDebrisCount = count};
    }
    static HunterChestInfo Bullets(int kind, int count) {
        return {.AwardType = ChestAwardType::Bullet, .BulletID = kind, .BulletCount = count};
    }
    void Tap(Vector2 place = {}) { // canvas units from the centre
        program.runtime.Step();
        engine::Input::Touch(0, engine::TouchPhase::Began, place);
        program.runtime.Step();
        engine::Input::Touch(0, engine::TouchPhase::Ended, place);
        program.runtime.Step();
    }
    void Film(const std::string& name, double seconds, double step = 0.1) {
        if (!kPictures) return Wait(seconds);
        for (int i = 0; i * step < seconds; ++i) {
            Picture(name + "-" + (i < 10 ? "0" : "") + std::to_string(i));
            Wait(step);
        }
    }
};

TEST_F(ChestWindows, AChestGivesOneCardAfterAnother) {
    const Rewards rewards = {Money("gold", 640), Money("diamond", 4), Pieces(639901, 12), Pieces(649901, 3),
                             Bullets(220201, 20)};
    Picture("warm-up");
    UIController::Instance().OpenWin(WinName::HunterChestUI_OpenChest, OpenFlag::Ignore,
                                     {0, true, 120103, rewards, "GiftBagUI_Special"});
    Until([] {
        return UIController::Instance().currentUI()->winName() == WinName::HunterChestUI_OpenChest &&
               UIController::Instance().currentUI()->isVisiable();
    });
    Film("a-arrive", 1.6);
    Tap();
    Film("b-open", 2.4);
    Wait(1);
    Tap();
    Film("c-second", 1.6);
    Wait(1);
    Tap();
    Film("d-epic", 2.8);
    Wait(1);
    Tap();
    Film("e-rare", 2.4);
    Wait(1);
    Tap();
    Film("f-bullet", 1.6);
    Tap();
    Wait(2);
    Picture("g-summary");
}

TEST_F(ChestWindows, DetailsTellWhatIsInsideAndHowToOpenIt) {
    Picture("warm-up");
    auto put = [](int slot, int chest, int state, int64_t left) {
        auto row = Table<HunterPlayerChestData>().tableList()[static_cast<size_t>(slot)];
        row->ChestID = chest, row->CurState = state;
        row->LastTime = state == 2 ? Deadline::Now(Deadline::By::Device) + left : 0;
    };
    put(0, 120204, 2, 6127);
    put(1, 120105, 1, 0);
    Hunter().UpdateHunterDiamond(346);
    struct {
        const char* name;
        WinArgs args;
    } ways[] = {{"opening", {120204, true, 0, true}},
                {"another", {120105, false, 1, true}},
                {"closed", {120101, false, 1, false}},
                {"looked", {120303, false, 0, false, true}}};
    for (auto& [name, args] : ways) {
        Open<UIViewBase>(WinName::HunterChestUI_Info, args);
        Wait(1);
        Picture(std::string("info-") + name);
        UIController::Instance().CloseWinImmediately(WinName::HunterChestUI_Info);
    }
}

TEST_F(ChestWindows, TasksAreCollectedOnce) {
    Picture("warm-up");
    auto& tasks = *CultivateSystem::Instance().hunterTaskSystem;
    tasks.BattleRecord(true);
    tasks.BattleRecord(true);
    tasks.OpenChestRecord(1);
    Open<UIViewBase>(WinName::HunterTaskUI);
    Wait(1);
    Picture("tasks-daily");
}

} // namespace
