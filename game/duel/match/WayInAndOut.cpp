// Loads the ground of any battle, and returns to the main screen.
#include "engine/animation/TimelinePlayer.h"
#include "engine/assets/Assets.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/battle/BattleController.h"
#include "game/battle/HuntEvents.h"
#include "game/battle/Kept.h"
#include "game/battle/Settlement.h"
#include "game/core/Device.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/player/HunterPlayer.h"
#include "game/presentation/light/ChangeSceneLighting.h"
#include "game/presentation/light/SceneSunObjCtrl.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"
#include "game/resources/bundles/ResMgr.h"
#include "game/ui/notices/TellOnMainScreen.h"
#include "game/ui/windows/LoadCameraCtrl.h"
#include "game/ui/windows/UIController.h"
#include "game/world/SceneController.h"
#include "game/world/levels/Mission.h"

namespace game {

// ---- The way in ----

bool BattleControllerBase::CanEnterBattle(Mission& mission) const {
    auto refuseEntry = [&](const std::string& reason) {
        Log::Error(FormatText("mission {0} can't be hunted: {1}", mission.missionID, reason));
        return false;
    };
    if (BattleController::Instance().GameStation != GameStation::UI)
        return refuseEntry("another hunt still runs");
    auto level = mission.levelData();
    if (!level) return refuseEntry("it has no level");
    if (level->nodeInfos.empty()) return refuseEntry("its level has no nodes");
    const std::string groundName = ToText(level->sceneName);
    if (!Assets::Exists("Assets/HotRes/Scene/" + groundName + "/" + groundName))
        return refuseEntry("there is no ground " + groundName);
    return true;
}

// Returns whether the ground has its model. Without it, the scene still loads, with a sign named "missing".
static bool HasLandModel() {
    const Ref<SceneObject> land = Find("Main/Land");
    return !land || !land->Child("missing");
}

// Waits for the loading screen, so that the player doesn't see the ground appear.
static Routine LoadGround(SceneName ground, std::function<void()> onLoaded, std::function<void()> onFailed) {
    UIController::Instance().OpenLoading(true); // closed by the battle's first step
    co_await RealSeconds(0.3f);
    SceneController::Instance().Get(ground).Load(onLoaded, true, onFailed);
}

void BattleControllerBase::EnterGround(SceneName ground, std::function<void()> onLoaded) {
    BattleController& battle = BattleController::Instance();
    battle.CurrentController = this;
    battle.GameStation = GameStation::Loading;
    LoadCameraCtrl::Instance().DestroyCamera();
    auto refundAndReturn = [] {
        BattleController::Instance().GameStation = GameStation::UI;
        RefundMatch();
        // Stops the ground's ambient sound, which the start panel plays once it has found a rival.
        AudioManager::Instance().StopChannel(EAudioChannel::Effect);
        UIController::Instance().CloseLoading(0, nullptr);
        UIController::Instance().OpenWin(WinName::HunterMainUI, OpenFlag::CheckRepeat);
        TellOnMainScreen([] { return Words("hunt_refunded"); });
    };
    // Files of the ground may have been deleted since `CanEnterBattle`.
    auto beginOrRefund = [this, ground, refundAndReturn, onLoaded = std::move(onLoaded)] {
        if (HasLandModel() && Guarded("the beginning of a battle", nullptr, onLoaded)) return;
        Clear();
        SceneController::Instance().Get(ground).UnLoad();
        refundAndReturn();
    };
    StartOnRoot(LoadGround(ground, beginOrRefund, refundAndReturn));
}

// Clears the battle when its ground is destroyed, for example because the game is closed during a match.
class EndsWithGround : public Component {
  public:
    BattleControllerBase* battle = nullptr;
    void OnDestroyed() override { battle->Clear(); }
    REFLECT(EndsWithGround, Component)
};

void BattleControllerBase::BattlePrepare(const LevelInfo& level) {
    TellAll(&IBattleCtrl::BattlePrepare);
    for (const auto& lamp : World::Current().FindAll<SceneLightControlObj>(true))
        lamp->SetObj(level.sceneAtmosphere == SceneAtmosphere::Night);
    if (auto light = FindFirst<ChangeSceneLighting>())
        light->ChangeLightMap(level.sceneName, level.sceneAtmosphere);
    SceneSunObjCtrl::Show(level.sceneName, level.sceneAtmosphere, level.nodeInfos.front().sunPos);
    Create("Match")->Add<EndsWithGround>()->battle = this;
}

// ---- The way back ----

namespace {

// Shows the closing scene `SceneKO` until its timeline ends.
Routine ShowClosingScene() {
    GameScene& scene = SceneController::Instance().Get(SceneName::SceneKO);
    AsyncLoadProcess loading;
    loading.Reset();
    scene.Load([loading]() mutable { loading.SetComplete(); }, true,
               [loading]() mutable { loading.SetComplete(); });
    co_await loading;
    // Loading has failed, and the log says why.
    if (SceneController::Instance().CurrentScene != &scene) co_return;
    UIController::Instance().CloseLoading(0.5f, nullptr);
    const Ref<SceneObject> sceneRoot = Find("SceneKO");
    const Ref<TimelinePlayer> timeline = sceneRoot ? sceneRoot->FirstBelow<TimelinePlayer>() : nullptr;
    co_await Until([timeline] { return !timeline || !timeline->Playing(); });
    UIController::Instance().OpenLoading(true);
    co_await RealSeconds(0.4f);
    scene.UnLoad();
}

void OpenMainScreen() {
    UIController::Instance()
        .OpenWin(WinName::HunterMainUI, OpenFlag::CheckRepeat, {"BattleEndBackHunterMainUI"})
        ->OnCompleteCallBack([](UIModel&) {
            AudioManager::Instance().StopChannel(EAudioChannel::Music);
            HunterPlayer::hunterPlayer->UpdateHunterGuide(static_cast<int>(HunterGuide::Over));
        });
}

} // namespace

Routine BattleControllerBase::ReturnToMainScreen(std::shared_ptr<const LevelInfo> level,
                                                 OutGameStation exitReason, bool isFromPauseMenu) {
    UIController& windows = UIController::Instance();
    windows.OpenLoading(true);
    // Waits until the loading screen covers the ground, which becomes visible when the result closes.
    co_await RealSeconds(0.4f);
    windows.CloseCurrentWin();
    co_await RealSeconds(0.3f);

    AudioManager::Instance().StopChannel(EAudioChannel::Effect);
    AudioManager::Instance().StopChannel(EAudioChannel::Music);
    const int levelID = static_cast<int>(level->ID);
    windows.SwichUIGameStation(GameStation::UI);
    EventCenter::Dispatch(ConstKey::Event_BattleExit, levelID);
    GameDebug::Log("退出游戏,因为" + ToText(exitReason));
    EventCenter::Dispatch(ConstKey::Event_BattleController, "ExitBattle");
    BattleController::Instance().GameStation = GameStation::UI;
    TellAll(&IBattleCtrl::OnExit, exitReason);
    Clear(); // while the scene is still loaded, because it contains the kill replays
    EventCenter::Dispatch(ConstKey::Event_BattleExitEnd);

    kLastScene = ToText(level->sceneName);
    if (level->isKOTimeLine && !isFromPauseMenu)
        co_await ShowClosingScene();
    else
        SceneController::Instance().Get(level->sceneName).UnLoad();
    GoogleCloudSave::UploadData2Cloud(true);
    OpenMainScreen();
    windows.CloseLoading(0.5f, nullptr);
    co_await Seconds(0.1f);
    ResMgr::Instance().aiTransformCache.clear();
    AssetKit::ResMgr::Instance().UnloadAssets();
}

} // namespace game
