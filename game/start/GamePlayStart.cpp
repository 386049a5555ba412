// The functions of the root object that use windows, data, music and the player. They are here because
// `core/` must not depend on these modules.
#include <algorithm>

#include <nlohmann/json.hpp>

#include "engine/base/Log.h"
#include "engine/services/Application.h"
#include "engine/services/Preferences.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/core/ConstKey.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/core/Kept.h"
#include "game/core/Util.h"
#include "game/data/DataMgr.h"
#include "game/player/Player.h"
#include "game/player/PlayerSetting.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/start/StartUp.h"
#include "game/time/TimerMgr.h"
#include "game/ui/screen/ScreenOrientationListener.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"
#include "game/world/SceneController.h"

namespace game {

// ---- Start and end ----

void GamePlay::OnCreated() {
    OnGameUpdate.Add(&ScreenOrientationListener::Instance(),
                     &ScreenOrientationListener::CheckScreenOrientation);
    GameDebug::ActiveLog(StartUp::LogLevel() == "all");
    ServerToken = ProtectedPreferences().Text(ConstKey::PlayerServerToken);
    ServerEndTime = Util::ConvertUnixTimeToDateTime(Util::ToLong(kSessionEnd.Get()));
}

void GamePlay::OnStarted() {
    StartRoutine(this, StartUp::Run(*this));
}

void GamePlay::ShowMain() {
    if (Ref<UICommpont> ui = UICommpont::Instance())
        if (ui->StartLoading_) Destroy(std::exchange(ui->StartLoading_, nullptr));
}

void GamePlay::HandleBackKey() {
    UIController& windows = UIController::Instance();
    if (windows.IsFreezeUI()) return;
    OnBack.RaiseOrThrow();
    if (UIModel* window = windows.currentUI())
        if (Ref<UIViewBase> view = window->viewBase()) view->OnPhysicalBack();
}

void GamePlay::OnApplicationFocus(bool hasFocus) {
    OnGameApplicationFocus.RaiseOrThrow(hasFocus);
    DateTime now = DateTime::Now();
    if (hasFocus) {
        OnBackApplication.RaiseOrThrow(now - focusLostTime_);
        if (AllInitComplete) GoogleCloudSave::CheckServerAgain();
        GameDebug::Log("回到游戏", TimerMgr::Instance().GetNow());
    } else {
        focusLostTime_ = now;
        GameDebug::Log("离开游戏设置时间", now);
    }
}

void GamePlay::CloseDatabases() {
    DataMgr::Instance().DisposeDB();
}

void GamePlay::ExitGame() {
    AfterFrames(2, [self = Ref<GamePlay>(this)] {
        if (!self || self->isExiting_) return;
        self->isExiting_ = true; // stops clocks and windows, which would write to the closed database
        self->CloseDatabases();
        GameScene* scene = SceneController::Instance().CurrentScene;
        if (scene) scene->UnLoad([] { Application::Quit(); });
        if (Ref<UICommpont> ui = UICommpont::Instance()) Destroy(ui->m_UIRoot);
        GameDebug::Log("退出游戏");
        if (!scene) Application::Quit();
    });
}

// ---- Music ----

// In this game, `audioPlayer` is null: the main screen plays the music itself, on the channel `Voice`.
void GamePlay::StartBGM() {
    if (!audioPlayer) return AudioManager::Instance().MuteChannel(EAudioChannel::Voice, false);
    if (!PlayerSetting::playerSetting->openAudio()) return;
    if (!audioPlayer->IsPlaying()) audioPlayer->Play(); // resumes where it was paused
    FadeMusic(0, 1, 3);
}

void GamePlay::PauseBGM() {
    if (!audioPlayer || !PlayerSetting::playerSetting->openAudio()) return;
    FadeMusic(1, 0, 2).OnComplete([music = audioPlayer] { music->Pause(); });
}

Tween& GamePlay::FadeMusic(float fromVolume, float toVolume, float seconds) {
    musicFade_.Kill();
    musicFade_ = TweenBetween(audioPlayer, fromVolume, toVolume, seconds,
                              [music = audioPlayer](float volume) { music->volume = volume; });
    return musicFade_.Eased(Ease::Linear).RealTime();
}

// ---- Ad experiments ----

// Returns the entry that applies in {"a": [{"k1": [0, 7], "k2": [0, 100], "v1": 1.5, "v2": 2}, …]}, or null.
// An entry applies if `statistic` is in its range k1, and the sum that the player has spent is in its range
// k2. If several entries apply, returns the last one.
static const nlohmann::json* FindExperimentEntry(const nlohmann::json& experimentParameters,
                                                 double statistic) {
    auto isWithin = [](double number, const nlohmann::json& bounds) {
        return bounds.at(0).get<double>() <= number && number < bounds.at(1).get<double>();
    };
    const nlohmann::json* matchingEntry = nullptr;
    for (const auto& entry : experimentParameters.at("a"))
        if (isWithin(statistic, entry.at("k1")) && isWithin(Player::player->allBuyPrice, entry.at("k2")))
            matchingEntry = &entry;
    return matchingEntry;
}

// Applies the ad experiment that the player takes part in: `tagName` is its name, and `tag_params` has its
// numbers as JSON. Without them, does nothing.
void GamePlay::InitAdsTag() {
    GameDebug::Log("tag" + tagName);
    if (tag_params.empty()) return;
    auto hasTag = [this](const char* tag) { return tagName.find(tag) != std::string::npos; };
    try {
        auto experimentParameters = nlohmann::json::parse(tag_params);
        if (hasTag("Tag2")) {
            levelid = experimentParameters.at("k1");
            payLimit = experimentParameters.at("k2");
            GameDebug::Log("广告", levelid, "pay", payLimit);
        }
        if (hasTag("Tag4"))
            if (auto entry = FindExperimentEntry(experimentParameters, Player::player->totalLoginDay))
                addNumPercent = entry->at("v1");
        if (hasTag("Tag5"))
            if (auto entry = FindExperimentEntry(experimentParameters, Player::player->eCPMCount)) {
                addNumPercent = entry->at("v1");
                addRewardPercent = entry->at("v2");
                GameDebug::Log("广告", addNumPercent, "Reward", addRewardPercent);
            }
    } catch (const nlohmann::json::exception& error) {
        Log::Error("the numbers of the ad experiment " + tagName + " can't be read: " + error.what());
    }
}

} // namespace game
