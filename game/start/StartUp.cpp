#include "game/start/StartUp.h"

#include <cmath>

#include <nlohmann/json.hpp>

#include "engine/assets/Template.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Timers.h"
#include "engine/input/Input.h"
#include "engine/render/Display.h"
#include "engine/scene/Layers.h"
#include "engine/services/Application.h"
#include "engine/services/Memory.h"
#include "engine/services/Screen.h"
#include "engine/services/Settings.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/account/signin/Signin.h"
#include "game/battle/BattleController.h"
#include "game/core/ConstKey.h"
#include "game/core/CoreEvents.h"
#include "game/core/CoroutineMgr.h"
#include "game/core/Device.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/core/Kept.h"
#include "game/core/LanguageController.h"
#include "game/core/ProgressTipTools.h"
#include "game/core/WinName.h"
#include "game/data/DataEvents.h"
#include "game/data/DataFiles.h"
#include "game/data/DataMgr.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/online/activities/ConfigService.h"
#include "game/online/phone/SDKManager.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/online/reports/ReportOnce.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/HunterMissionController.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/player/PlayerSetting.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/sound/AudioController.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/ads/UIAdsController.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/resources/ResMgr.h"
#include "game/resources/updates/DownloadMgr.h"
#include "game/start/StartLoading.h"
#include "game/time/NetTimeService.h"
#include "game/time/TimeUtil.h"
#include "game/time/TimerMgr.h"
#include "game/ui/notices/TellOnMainScreen.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/ui/windows/LoadCameraCtrl.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"
#include "game/world/ChapterController.h"
#include "game/world/SceneController.h"

namespace game {

namespace {

using Sdk = AnalyticsSDKManager;

// Defines the layers before anything is loaded, because templates use their names. Layer 9, "3DUI", is for
// the kill replay and the die.
[[maybe_unused]] const bool areLayersDefined = [] {
    int layer = 8;
    for (const char* name :
         {"Ground", "3DUI", "Building", "SceneCollider", "NPC", "Shield", "Player", "RagDoll"})
        Layers::Define(layer++, name);
    return true;
}();

// Reports the step that begins now, and returns a new process for it. If all steps shared one process, a step
// that completes twice would also complete the next one.
AsyncLoadProcess BeginStep(const char* stepName) {
    ProgressTipTools::Instance().AddProgress(stepName);
    return {};
}

void ShowProgress(float percent) {
    if (Ref<StartLoading> bar = StartLoading::Instance()) bar->ShowProgress(percent);
}

Ref<SceneObject> LoadingScreen() {
    Ref<UICommpont> ui = UICommpont::Instance();
    return ui ? ui->StartLoading_ : nullptr;
}

// Shows which step of the start takes too long; with `false`, clears that text again.
void LongTimeWaitCallBack(bool isStalled) {
    Ref<SceneObject> loadingScreen = LoadingScreen();
    if (!loadingScreen) return;
    auto& progress = ProgressTipTools::Instance();
    loadingScreen->Child("ErrorText")->Get<Text>()->text =
        isStalled ? "ErrorTip  :" + progress.currentTip() : "";
    loadingScreen->Child("ErrorLogText")->Get<Text>()->text = isStalled ? progress.errorTip() : "";
}

} // namespace

std::string StartUp::LogLevel() {
    return Settings::Text("log");
}

void ClaimDataFolder(const std::string& folder) {
    const std::string errorTextKey = DataFiles::ClaimFolder(folder);
    if (errorTextKey.empty()) return;
    const Runtime runtime; // texts can't be loaded without one, and the game creates its own later
    Assets::OpenBuiltIn(Application::PackagedFolder() + "/builtin");
    LanguageController::Instance().ChangeLanguage(PlayerSettingData::DefineDefault().at(0).language);
    throw std::runtime_error(FormatText(Words(errorTextKey), folder, "--data DIR"));
}

bool StartGame() {
    auto sceneTemplate = Assets::LoadBuiltIn<Template>("UI/UIScene");
    if (!sceneTemplate || !sceneTemplate->Original()) {
        Log::Error("the scene \"UI/UIScene\" is missing: the game can't start");
        return false;
    }
    World& world = World::Current();
    Scene& uiScene = world.AddScene("UIScene");
    world.SetActiveScene(uiScene);
    world.InstantiateChildren(sceneTemplate->Original(), uiScene);
    return true;
}

Routine StartUp::Run(GamePlay& gamePlay) {
    try {
        co_await RunSteps(gamePlay);
    } catch (...) {
        // The loading screen stays, and shows the error after a minute.
        LogCaught(("the start-up step " + ProgressTipTools::Instance().currentTip()).c_str(), &gamePlay);
    }
}

Routine StartUp::RunSteps(GamePlay& gamePlay) {
    const DateTime startTime = DateTime::Now();
    auto& progress = ProgressTipTools::Instance();
    progress.longTimeWaitCallback = LongTimeWaitCallBack;
    Log::SetWriting(LogLevel() != "off");
    Log::SetOnlyErrors(LogLevel() == "errors");
    GameDebug::LogError("游戏启动");
    progress.StartTip();
    BeginStep("OnInitStart");
    OnInitStart();
    co_await NextFrame();

    co_await SignIn(gamePlay);
    co_await InitData(gamePlay);
    co_await InitPlayer(gamePlay);
    co_await InitGameSystems(gamePlay);

    gamePlay.Log("NetTimeService Init");
    BeginStep("AnimatorControllerMgr.Init");
    BeginStep("OnInitComplete.Init");
    OnInitComplete(gamePlay);
    co_await NextFrame();
    progress.longTimeWaitCallback = nullptr;
    progress.EndProgress();
    GameDebug::LogError("签到OngameInit");
    GameDebug::Log("记录loading时长", std::ceil(DateTime::Now() - startTime));
    gamePlay.AllInitComplete = true;
    gamePlay.OnGameInit.RaiseOrThrow();
}

Routine StartUp::SignIn(GamePlay& gamePlay) {
    gamePlay.Log("开始加载");
    BeginStep("InitALLSDK");
    SDKManager::Instance().InitALLSDK();
    BeginStep("HideSplash");
    SDKManager::Instance().MyCommonSDK.HideSplash();
    Sdk::AnalyticsGuide("start_loading");
    ShowProgress(10);
    GameDebug::Log("signin");
    Input::SetMultiTouch(false);
    co_await Signin::Instance().Init(BeginStep("Signin.init"));
}

static void RegisterSaveWarning() { // only once in a run
    const auto wasPlayerWarned = std::make_shared<bool>(false);
    EventCenter::GetEvent(ConstKey::Event_NotSaved)->Register([wasPlayerWarned] {
        if (!std::exchange(*wasPlayerWarned, true)) TellOnMainScreen([] { return Words("not_saved"); });
    });
}

// If changes can't be saved, tries again after a few seconds. Otherwise, they would only be written with the
// next change, which may be much later.
static void RegisterSaveRetry() {
    constexpr float kRetrySeconds = 5;
    const auto nextRetry = std::make_shared<Cancellable>();
    EventCenter::GetEvent(ConstKey::Event_NotSaved)->Register([nextRetry] {
        if (!nextRetry->Pending())
            *nextRetry = After(kRetrySeconds, engine::Clock::Real, [] { InTransaction([] {}); });
    });
}

static void ShowDiskFull() {
    LanguageController::Instance().ChangeLanguage(PlayerSettingData::DefineDefault().at(0).language);
    if (Ref<StartLoading> bar = StartLoading::Instance()) bar->ShowMessage(Words("start_no_room"));
}

Routine StartUp::InitData(GamePlay& gamePlay) {
    BeginStep("InitFPSAndQuality");
    Device::InitFPSAndQuality();
    BeginStep("GM.Instance.InitGame");
    GM::Instance()->InitGame();
    GM::Instance()->InitSystemManager(std::make_unique<DownloadMgr>()); // never started
    gamePlay.Log("GM.Instance.InitGame");
    co_await GM::Instance()->GetMgr<CoroutineMgr>()->Init(BeginStep("CoroutineMgr.Init"));
    gamePlay.Log("CoroutineMgr Init");
    co_await AssetKit::ResMgr::Instance().Init(BeginStep("ResMgr.Init"));
    ShowProgress(25);
    RegisterSaveWarning();
    RegisterSaveRetry();
    DataMgr::Instance().onPlayerFileMissing = [](bool wasDamaged) {
        const bool isRestored = GoogleCloudSave::RestoreLostProgress();
        if (wasDamaged)
            TellOnMainScreen([isRestored] { return Words(isRestored ? "game_is_back" : "game_is_lost"); });
    };
    const AsyncLoadProcess dataProcess = DataMgr::Instance().Init(BeginStep("DataMgr.Init"));
    // The game's tables were read, but the player's file couldn't be opened.
    if (!dataProcess.IsDone() && DataMgr::Instance().LevelTables) ShowDiskFull();
    co_await dataProcess;
    gamePlay.Log("DataMgr.Instance.Init");
    co_await PlayerSetting::Init(BeginStep("PlayerSetting.Init"));
    gamePlay.Log("PlayerSetting.Init");
    co_await AudioManager::Instance().Init(BeginStep("AudioManager.Init"));
    PlayerSetting::playerSetting->OnAudioSetChanged.Add([] {
        const PlayerSetting& setting = *PlayerSetting::playerSetting;
        AudioManager::Instance().Switch(setting.openAudio(), setting.openEffect());
    });
    gamePlay.StartBGM();
    ShowProgress(30);
    co_await TimerMgr::Instance().Init(BeginStep("TimerMgr.Init"));
    gamePlay.Log("TimerMgr.Instance.Init");
    co_await LanguageController::Instance().Init(BeginStep("LanguageController.Init"),
                                                 PlayerSetting::playerSetting->language());
    gamePlay.Log("LanguageController.Instance.Init");
}

// The systems that are created before `HunterPlayer` may read the player's file, but can't use
// `HunterPlayer`.
Routine StartUp::InitPlayer(GamePlay& gamePlay) {
    co_await Player::Init(BeginStep("Player.Init"));
    gamePlay.Log("Player.Init");
    co_await CultivateSystem::Instance().Init(BeginStep("CultivateSystem.Init"));
    gamePlay.Log("CultivateSystem.Instance.Init");
    co_await ChapterController::Instance().Init(BeginStep("ChapterController.Init"));
    gamePlay.Log("ChapterController.Instance.Init");
    HunterMissionController::Instance().Init({});
    HunterPlayer::Init({});
    gamePlay.Log("HunterPlayer.Init");
    Sdk::AnalyticsGuide("loading_13");
    Sdk::AnalyticsGuide("loading_14");
    gamePlay.InitAdsTag();
}

Routine StartUp::InitGameSystems(GamePlay& gamePlay) {
    // Some steps no longer do any work. They only show the progress of the start.
    BeginStep("GovernController");
    co_await UIController::Instance().Init(BeginStep("UIController.Init"));
    gamePlay.Log("UIController.Instance.Init");
    BeginStep("FileController.Init");
    BeginStep("GuideSystem.Init");
    ShowProgress(80);
    gamePlay.barHeight = SDKManager::Instance().MyCommonSDK.GetStatusBarHeight();
    co_await PurchaseSystem::Instance().Init(BeginStep("PurchaseSystem.Init"));
    gamePlay.Log("PurchaseSystem.Instance.Init");
    co_await BattleController::Instance().Init(BeginStep("BattleController.Init"));
    gamePlay.Log("BattleController.Instance.Init");
    BeginStep("HolidaySystem.Init");
    BeginStep("GambleSystem.Init");
    RequestForumState(gamePlay);
    AudioController::Instance().Init();
    UIAdsController::Instance().Init();
    gamePlay.OnAllInitComplete.RaiseOrThrow();
    co_await SceneController::Instance().Init(BeginStep("SceneController.Init"));
    gamePlay.Log("SceneController Init");
    ShowProgress(100);
    co_await CameraController::Instance().Init(BeginStep("CameraController.Init"));
    gamePlay.Log("CameraController.Instance.Init");
    co_await NetTimeService::Instance().Init(BeginStep("NetTimeService.Init"));
}

// Asks the server whether there is a community forum. The start doesn't wait for the answer.
void StartUp::RequestForumState(GamePlay& gamePlay) {
    ConfigService::Instance().GetConfig(
        E_ConfigType::CommunityForum,
        [&gamePlay](bool isForumOpen, const nlohmann::json&) {
            gamePlay.isOpenCommunityForum = isForumOpen;
            EventCenter::Dispatch(ConstKey::Event_CommunityForum);
        },
        [&gamePlay] { gamePlay.isOpenCommunityForum = true; });
}

void StartUp::OnInitStart() {
    Ref<SceneObject> loadingScreen = LoadingScreen();
    if (!loadingScreen) return;
    loadingScreen->SetActive(true);
    FitLoadingPicture(*loadingScreen);
    UICommpont::Instance()->VersionText->text = "V " + Application::Version();
    TranslateTitle(*UICommpont::Instance()->StartLoading_LOGO);
}

// Makes the picture fill the screen, whatever its aspect ratio.
void StartUp::FitLoadingPicture(SceneObject& loadingScreen) {
    float width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    Vector2 pictureSize(2160, height / width * 2160);
    if (width / height >= 2) {
        pictureSize.x = width / height * 1080;
        pictureSize.y = pictureSize.x * 9 / 16;
    }
    RectOf(loadingScreen.Child(0).Get())->SetSize(pictureSize);
}

// Sets the title in the language that was chosen last. The language files aren't loaded yet.
void StartUp::TranslateTitle(Text& title) {
    const std::pair<const char*, const char*> kTitles[] = {{"Russian", "Пеллори Вейл"},
                                                           {"French", "Val Pellory"},
                                                           {"Korean", "펠로리 베일"},
                                                           {"Portuguese", "Vale Pellory"}};
    std::string language = kTitleLanguage;
    if (language == "Chinese") return; // the scene has the Chinese title
    title.text = "Pellory Vale";
    for (const auto& [languageName, translatedTitle] : kTitles)
        if (language == languageName) title.text = translatedTitle;
}

// Removes a portrait for members if the player's membership has ended.
static void RemoveExpiredPortrait(Player& player) {
    auto portrait = Table<PortraitData>().Where(
        [icon = player.HeadImage](const PortraitData& each) { return each.icon == icon; });
    if (portrait && portrait->isVIP && !player.IsVip() && !player.CheckHavePVPPremium())
        player.ReplaceHeadImage("touxiang_001");
}

void StartUp::OnInitComplete(GamePlay& gamePlay) {
    Player& player = *Player::player;
    RemoveExpiredPortrait(player);
    gamePlay.Log("OnInitComplete1");
    if (auto canvas = CanvasFiter::Instance()) canvas->ResetCanvasFiter();
    if (auto canvas = RootCanvas::Instance()) canvas->ResetCanvas();
    if (!player.PVPLock()) player.SetPlayerUnlockPVPgold();
    PlayerSetting::playerSetting->InitAllCustom();
    ReportOnce("tutorial_step_0_1");
    Sdk::UserSetOnce("first_start_time", TimeUtil::GetServerTimeNow(true, false).ToString());
    EventCenter::Dispatch(ConstKey::Event_GamePlay);

    constexpr int kPictureMemoryMegabytes = 208; // windows and a hunt need that much in a long session
    if (Display::Draws()) PrepareMemory(kPictureMemoryMegabytes);
    UIController& windows = UIController::Instance();
    windows.SwichUIGameStation(GameStation::UI);
    if (!IsTutorial()) {
        windows.OpenWin(WinName::HunterMainUI); // removes the loading screen when it opens
        gamePlay.Log("显示主界面");
        Sdk::HuntUserPlayerProgress();
    } else {
        ReportOnce("tutorial_step_0_7");
        windows.OpenWin(WinName::HunterGuideStart)->OnStartCallBack([&gamePlay](UIModel&) {
            gamePlay.ShowMain();
        });
    }
    LoadCameraCtrl::Instance().CreateGlobalNPCAtStart();
    gamePlay.IsSleepTime(false);
}

} // namespace game
