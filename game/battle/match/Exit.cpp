// The end of a match: its result, and the way back to the main screen.
#include "engine/services/Preferences.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/HuntEvents.h"
#include "game/battle/HuntHud.h"
#include "game/battle/match/HuntMatch.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/HunterPlayer.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UIController.h"
#include "game/world/SceneController.h"

namespace game {

// ---- The result ----

void HuntMatch::OnTaskResult(const std::vector<HuntRoundInfo>& rounds) {
    queue_.Stop();
    hunt_.TellAll(&IBattleCtrl::OnTaskResult, true);
    Run(DelayWinResult(rounds));
    // By now the result is on the screen: whoever hears this may count it.
    EventCenter::Dispatch(ConstKey::Event_BattleResult, true, static_cast<int>(CurLevelInfo->ID));
}

// The settlement shows who has won; the tutorial has none. Behind it the valley comes to rest.
Routine HuntMatch::DelayWinResult(const std::vector<HuntRoundInfo>& rounds) {
    auto hud = UIController::Instance().GetView<HuntHud>(WinName::HudUI);
    if (hud && !IsTutorial())
        hud->ShowBattleEndPanel(rounds, UIExitBattle);
    else
        UIExitBattle();
    co_await RealSeconds(3);
    hunt_.GetCtrl<BattleTimerCtrl>()->FreezeEnvironment(0);
}

// ---- The way home ----

namespace {

void OpenMainScreen() {
    UIController::Instance()
        .OpenWin(WinName::HunterMainUI, OpenFlag::CheckRepeat, {"BattleEndBackHunterMainUI"})
        ->OnCompleteCallBack([](UIModel&) {
            AudioManager::Instance().StopChannel(EAudioChannel::Music);
            HunterPlayer::hunterPlayer->UpdateHunterGuide(static_cast<int>(HunterGuide::Over));
        });
}

} // namespace

void HuntMatch::UIExitBattle() {
    HuntMatch* match = Hunt().match_.get();
    if (match && !std::exchange(match->isLeaving_, true)) StartOnRoot(GoHome());
}

void HuntMatch::Clear() {
    Hunt().match_.reset();
}

Routine HuntMatch::GoHome() {
    UIController& windows = UIController::Instance();
    windows.CloseCurrentWin();
    co_await RealSeconds(0.4f);
    windows.OpenLoading(true);
    co_await RealSeconds(0.3f);

    AudioManager::Instance().StopChannel(EAudioChannel::Effect);
    AudioManager::Instance().StopChannel(EAudioChannel::Music);
    const std::shared_ptr<const LevelInfo> level = Hunt().match_->CurLevelInfo;
    const int levelID = static_cast<int>(level->ID);
    windows.SwichUIGameStation(GameStation::UI);
    EventCenter::Dispatch(ConstKey::Event_BattleExit, levelID);
    BattleController::Instance().GameStation = GameStation::UI;
    Hunt().TellAll(&IBattleCtrl::OnExit, OutGameStation::Break);
    Clear(); // while the scene still stands: the kills that were shown lie in it
    EventCenter::Dispatch(ConstKey::Event_BattleExitEnd);

    engine::Preferences().SetText("currentSceneName", ToText(level->sceneName));
    SceneController::Instance().Get(level->sceneName).UnLoad();
    GoogleCloudSave::UploadData2Cloud(true);
    OpenMainScreen();
    windows.CloseLoading(0.5f, nullptr);
    co_await Seconds(0.1f);
    AssetKit::ResMgr::Instance().UnloadAssets();
}

} // namespace game
