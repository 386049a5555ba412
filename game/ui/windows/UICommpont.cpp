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
constexpr int kOfflineSeconds = 60;
constexpr float kCheckInterval = 5;
constexpr int64_t kShortAbsence = 10;

bool SecondHasPassed(float& counted) {
    counted += Time::realDt;
    if (counted < 1) return false;
    counted = 0;
    return true;
}

} // namespace

std::string UICommpont::Numdispose(const std::string& num) {
    size_t length = num.size();
    if (length < 6) return num;
    std::string digits = num.substr(0, 4);
    if (length == 6 || length == 9 || length == 12) digits.insert(3, ".");
    if (length == 8 || length == 11) digits.insert(2, ".");
    return digits + (length <= 7 ? "K" : length <= 10 ? "M" : "B");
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

void UICommpont::ShowCountdown(int seconds) {
    countdwon = seconds;
    HunterNetworkOfflineUICountDwonText->text = ToText(seconds);
}

// The sign covers no controls, because the game can be played without a network.
void UICommpont::ShowSign() {
    HunterNetworkOfflineUI->SetActive(isNetworkOffline || isApplicationPause);
    HunterNetworkOfflineCountDown->SetActive(isNetworkOffline && countdwon <= 0);
    BackAgain->SetActive(isApplicationPause && !isNetworkOffline);
}

void UICommpont::OnUpdate() {
    time += Time::realDt;
    if (time >= kCheckInterval) {
        time = 0;
        if (!HUtils::isNetworking()) {
            isNetworkOffline = true;
            ShowCountdown(kOfflineSeconds);
            ShowSign();
        }
    }
    if (isNetworkOffline) WaitForNetwork();
    if (isApplicationPause) CountReturn();
}

void UICommpont::WaitForNetwork() {
    time = 0;
    if (HUtils::isNetworking()) {
        isNetworkOffline = false;
        return ShowSign();
    }
    if (countdwon <= 0 || !SecondHasPassed(uiCountdwon)) return;
    ShowCountdown(countdwon - 1);
    if (countdwon == 0) ShowSign();
}

void UICommpont::CountReturn() {
    if (SecondHasPassed(pauseTime)) --pauseCountDwon;
    if (pauseCountDwon > 0) return;
    isApplicationPause = false;
    ShowSign();
}

void UICommpont::OnApplicationFocus(bool focus) {
    auto now = static_cast<int64_t>(Time::UnixNow());
    if (isfristPlay || !focus) {
        GameDebug::Log("切后台");
        isfristPlay = false;
        departureTime = now;
        GameDebug::Log(departureTime);
        return;
    }
    GameDebug::Log("切前台");
    if (now - departureTime <= kShortAbsence) return;
    isApplicationPause = true;
    pauseCountDwon = Random::IntInclusive(2, 4);
    ShowSign();
}

} // namespace game
