// Test buttons for developers: add items and scores, and change the speed of the crosshair. Hidden unless the
// setting "developer" is on.
#include "engine/ui/controls/InputField.h"
#include "game/battle/Kept.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/Kept.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class SettingTests : public Component {
  public:
    Ref<InputField> Number; // ID of a rifle, bullet or chest; or the speed of the crosshair

    void TestGet10000Diamond() { HunterPlayer::hunterPlayer->UpdateHunterDiamond(10000); }
    void TestGetWeapon(); // adds 999 pieces of the rifle
    void TestGetBullet(); // adds 10 of the bullets
    void TestGetChest();  // puts the chest into an empty slot
    // Both change the total score and the score on the second ground.
    void TestScoreAddground2() { AddScore(3); }
    void TestScoreCostground2() { AddScore(-3); }
    void TestOffsetPosChange(); // sets the speed of the crosshair
    void TestScoreAdd() { UIController::Instance().OpenWin(WinName::MailUI); } // changes no score

    REFLECT(SettingTests, Component, Number, TestGet10000Diamond, TestGetWeapon, TestGetBullet, TestGetChest,
            TestScoreAddground2, TestScoreCostground2, TestOffsetPosChange, TestScoreAdd)

  private:
    int EnteredId() const { return Util::ToInt(Number->Written()); }
    static void AddScore(int scoreChange);
};

REGISTER_COMPONENT(SettingTests)

void ShowResult(bool isSuccess) {
    BlackFlyTipSpawner::Show(isSuccess ? "success" : "Error ID");
}

void SettingTests::TestGetWeapon() {
    const bool isValidId = Row<WeaponData>(EnteredId()) && Row<HunterWeaponData>(EnteredId());
    if (isValidId) Rifles().UpdateHunterWeaponDebris(EnteredId(), 999);
    ShowResult(isValidId);
}

void SettingTests::TestGetBullet() {
    const bool isValidId = Row<HunterBullet>(EnteredId()) != nullptr;
    if (isValidId) {
        EventCenter::Dispatch(ConstKey::Event_HunterBulletGetNewBullet);
        Bullets().ChangeBulletNum(EnteredId(), 10);
    }
    ShowResult(isValidId);
}

void SettingTests::TestGetChest() {
    if (!Row<HuntingChest>(EnteredId())) return ShowResult(false);
    auto slot = Chests().GetChestEmptyField();
    if (!slot) return;
    slot->ChestID = EnteredId();
    slot->CurState = HuntingChestSystem::Closed;
    Table<HunterPlayerChestData>().Update(slot);
    kNewChestSlot = slot->Index;
}

void SettingTests::AddScore(int scoreChange) {
    HunterPlayer::hunterPlayer->UpdateHunterScore(scoreChange, false);
    HunterPlayer::hunterPlayer->UpdateHunterChapterScore(2, scoreChange, false);
}

void SettingTests::TestOffsetPosChange() {
    kCrosshairSpeed = Util::ToFloat(Number->Written());
    BlackFlyTipSpawner::Show("修改成功" + Number->Written());
}

} // namespace
} // namespace game
