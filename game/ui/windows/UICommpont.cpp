#include "game/ui/windows/UICommpont.h"

#include "engine/base/Random.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/services/Application.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/online/phone/SDKManager.h"
#include "game/resources/HUtils.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/windows/UIGameData.h"

namespace game {

REGISTER_COMPONENT(UICommpont)

namespace {
constexpr int kOfflineCountdownSeconds = 60;
constexpr float kNetworkCheckSeconds = 5;
constexpr int64_t kMaxUngreetedSeconds = 10;

// Adds the frame's time to the timer. Returns true once per second, and then restarts the timer.
bool AdvanceSecondTimer(float& seconds) {
    seconds += Time::realDt;
    if (seconds < 1) return false;
    seconds = 0;
    return true;
}

} // namespace

std::string UICommpont::Numdispose(const std::string& num) {
    size_t length = num.size();
    if (length < 6) return num;
    std::string shortNumber = num.substr(0, 4);
    if (length == 6 || length == 9 || length == 12) shortNumber.insert(3, ".");
    if (length == 8 || length == 11) shortNumber.insert(2, ".");
    return shortNumber + (length <= 7 ? "K" : length <= 10 ? "M" : "B");
}

void UICommpont::SetCantDownCloud() {
    UIGameData::Instance().CantDownCloudUserInfoConfirm = true;
}
void UICommpont::JumpGoogleShop() {
    SDKManager::Instance().MyCommonSDK.OpenAPPStore();
    SetCantDownCloud();
}
void UICommpont::OnweaponTipsBtn() {
    EventCenter::Dispatch(ConstKey::Event_WeaponTipsBtn);
}
void UICommpont::QuitClick() {
    Runtime::Current().Quit();
}

void UICommpont::SetOfflineCountdown(int seconds) {
    countdwon = seconds;
    HunterNetworkOfflineUICountDwonText->text = ToText(seconds);
}

// The sign covers no controls, because the game can be played without a network.
void UICommpont::UpdateNetworkSign() {
    HunterNetworkOfflineUI->SetActive(isNetworkOffline || isApplicationPause);
    HunterNetworkOfflineCountDown->SetActive(isNetworkOffline && countdwon <= 0);
    BackAgain->SetActive(isApplicationPause && !isNetworkOffline);
}

void UICommpont::OnUpdate() {
    time += Time::realDt;
    if (time >= kNetworkCheckSeconds) {
        time = 0;
        if (!HUtils::isNetworking()) {
            isNetworkOffline = true;
            SetOfflineCountdown(kOfflineCountdownSeconds);
            UpdateNetworkSign();
        }
    }
    if (isNetworkOffline) UpdateOfflineCountdown();
    if (isApplicationPause) UpdateReturnGreeting();
}

void UICommpont::UpdateOfflineCountdown() {
    time = 0;
    if (HUtils::isNetworking()) {
        isNetworkOffline = false;
        return UpdateNetworkSign();
    }
    if (countdwon <= 0 || !AdvanceSecondTimer(uiCountdwon)) return;
    SetOfflineCountdown(countdwon - 1);
    if (countdwon == 0) UpdateNetworkSign();
}

void UICommpont::UpdateReturnGreeting() {
    if (AdvanceSecondTimer(pauseTime)) --pauseCountDwon;
    if (pauseCountDwon > 0) return;
    isApplicationPause = false;
    UpdateNetworkSign();
}

void UICommpont::OnApplicationFocus(bool hasFocus) {
    auto now = static_cast<int64_t>(Time::UnixNow());
    if (isfristPlay || !hasFocus) {
        GameDebug::Log("切后台");
        isfristPlay = false;
        departureTime = now;
        GameDebug::Log(departureTime);
        return;
    }
    GameDebug::Log("切前台");
    if (now - departureTime <= kMaxUngreetedSeconds) return;
    isApplicationPause = true;
    pauseCountDwon = Random::IntInclusive(2, 4);
    UpdateNetworkSign();
}

} // namespace game
