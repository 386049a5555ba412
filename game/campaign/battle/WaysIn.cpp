#include "game/campaign/battle/WaysIn.h"

#include "engine/base/Random.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/core/Util.h"
#include "game/data/config/WorldTables.h"
#include "game/resources/ResMgr.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/windows/UIController.h"
#include "game/world/ChapterController.h"

namespace game {

void EnterBattle() {
    constexpr int kTestMissionID = 150101;
    EnterBattle(kTestMissionID);
}

void EnterBattle(int missionID) {
    if (Mission* mission = ChapterController::Instance().FindMission(missionID))
        Hunt().EnterBattle(*mission);
    else
        BlackFlyTipSpawner::Show("关卡id错误");
}

void EnterBattle(const HuntingGround& ground) {
    const std::string missionIDs = ground.ConnectLevel;
    if (missionIDs.empty()) return;
    const int missionID = Util::ToInt(Util::Random(Util::Split(missionIDs, '|')));
    GameDebug::Log(FormatText("Hunt Enter Ground {0} {1} {2}", ground.ID, missionIDs, missionID));
    EnterBattle(missionID);
}

static Routine EnterBattleAfterDelay(int missionID) {
    constexpr int kFirstMissionID = 100101; // no loading screen is opened for it here
    if (missionID != kFirstMissionID) UIController::Instance().OpenLoading(true);
    co_await RealSeconds(0.3f);
    EnterBattle(missionID);
}

void GuidUIEnterBattle(int missionID) {
    StartOnRoot(EnterBattleAfterDelay(missionID));
}

// Closes the current window, then starts the mission for testing.
static Routine EnterBattleEnumerator() {
    const std::string kFreezeKey = "EnterBattle";
    UIController& windows = UIController::Instance();
    windows.FreezeUI(kFreezeKey);
    windows.OpenLoading(true);
    co_await RealSeconds(0.3f);
    AssetKit::ResMgr::Instance().UnloadAssets();
    windows.CloseCurrentWin();
    windows.UnFreezeUI(kFreezeKey);
    EnterBattle();
}

void UIEnterBattle() {
    StartOnRoot(EnterBattleEnumerator());
}

} // namespace game
