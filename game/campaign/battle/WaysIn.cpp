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
    constexpr int kTriesAll = 150101;
    EnterBattle(kTriesAll);
}

void EnterBattle(int missionID) {
    if (Mission* mission = ChapterController::Instance().FindMission(missionID))
        Hunt().EnterBattle(*mission);
    else
        BlackFlyTipSpawner::Show("关卡id错误");
}

void EnterBattle(const HuntingGround& ground) {
    const std::string levels = ground.ConnectLevel;
    if (levels.empty()) return;
    const int chosen = Util::ToInt(Util::Random(Util::Split(levels, '|')));
    GameDebug::Log(FormatText("Hunt Enter Ground {0} {1} {2}", ground.ID, levels, chosen));
    EnterBattle(chosen);
}

static Routine EnterSoon(int missionID) {
    constexpr int kFirst = 100101; // the first mission, for which no loading screen is opened here
    if (missionID != kFirst) UIController::Instance().OpenLoading(true);
    co_await RealSeconds(0.3f);
    EnterBattle(missionID);
}

void GuidUIEnterBattle(int missionID) {
    StartOnRoot(EnterSoon(missionID));
}

static Routine EnterBattleEnumerator() {
    const std::string kFrozen = "EnterBattle";
    UIController& windows = UIController::Instance();
    windows.FreezeUI(kFrozen);
    windows.OpenLoading(true);
    co_await RealSeconds(0.3f);
    AssetKit::ResMgr::Instance().UnloadAssets();
    windows.CloseCurrentWin();
    windows.UnFreezeUI(kFrozen);
    EnterBattle();
}

void UIEnterBattle() {
    StartOnRoot(EnterBattleEnumerator());
}

} // namespace game
