#include "game/online/phone/SDKManager.h"

#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/services/Application.h"
#include "engine/services/PhoneSdk.h"
#include "engine/services/Settings.h"
#include "game/core/FormatText.h"
#include "game/core/Kept.h"
#include "game/core/Util.h"
#include "game/online/phone/Receivers.h"

namespace game {

namespace {

PhoneSdk::ClassHandle Account() {
    return PhoneSdk::Class("morvane.account.AccountManager");
}
PhoneSdk::ClassHandle Ads() {
    return PhoneSdk::Class("morvane.ad.AdManager");
}
PhoneSdk::ClassHandle Store() {
    return PhoneSdk::Class("morvane.iap.IAPManager");
}
PhoneSdk::ClassHandle Common() {
    return PhoneSdk::Class("morvane.common.CommonManager");
}

// Replaces the handler in `place`. If the new one is empty, the old one stays.
template <class Handler>
void Register(Handler& place, Handler handler) {
    if (handler) place = std::move(handler);
}

} // namespace

void SDKManager::InitALLSDK() {
    MakeReceivers();
    if (const std::string info = MyCommonSDK.GetPlatformInfo(); !info.empty())
        for (const std::string& fault : FromJson(info, platform, false))
            Log::Error("the phone's description: " + fault);
}

// ---- Accounts ----

void AccountSDK::ChannelSilentLogin(E_LoginChannel channel, Success success, Fail fail) {
    Register(success, fail);
    Account().Call("silentSignIn", ToText(channel));
}
void AccountSDK::ChannelLogin(E_LoginChannel channel, Success success, Fail fail) {
    Register(success, fail);
    Account().Call("login", ToText(channel));
}
void AccountSDK::Register(Success& success, Fail& fail) {
    if (!success || !fail) return;
    LoginChannelSuccessAction = std::move(success);
    LoginFailAction = std::move(fail);
}
bool AccountSDK::IsLogin(E_LoginChannel channel) {
    return Account().Asks("isLogin", ToText(channel));
}

void AccountSDK::LoginOut(E_LoginChannel channel) {
    Account().Call("loginOut", ToText(channel));
}

// ---- Ads ----

bool AdSDK::IsReady(E_AdType type) {
    return Ads().Asks("isReady", ToText(type));
}
void AdSDK::ShowInterstitialAd(const std::string& position, State state, Revenue revenue) {
    Register(InterstitialAdCallBack, std::move(state));
    Register(AdRevenueCallBack, std::move(revenue));
    Ads().Call("showInterstitialAd", position);
}
void AdSDK::ShowRewardVideoAd(const std::string& position, State state, Revenue revenue) {
    Register(RewardVideoAdCallBack, std::move(state));
    Register(AdRevenueCallBack, std::move(revenue));
    Ads().Call("showRewardVideoAd", position);
}

// ---- The store ----

void IAPSDK::QueryProductDetailsAsync(std::function<void(std::vector<DetailsInfo>)> answer) {
    Register(QueryProductDetailsCallBack, std::move(answer));
    Store().Call("queryProductDetailsAsync");
}
void IAPSDK::Purchase(const std::string& productId, std::function<void(const PurchaseInfo&)> answer,
                      std::function<void(const VerifyPurchaseInfo&)> verified, E_ProductType type) {
    Log::Info("SDK: purchase " + productId + " " + ToText(type));
    Register(PurchaseCallBack, std::move(answer));
    if (verified) verifyCallBackDic[productId] = std::move(verified);
    Store().Call("purchase", productId, ToText(type));
}
void IAPSDK::QueryInappPurchasesAsync(std::function<void(std::vector<InAppInfo>)> answer) {
    Register(QueryPurchasesInAppCallBack, std::move(answer));
    Store().Call("queryPurchasesInAppAsync");
}
void IAPSDK::ConsumeProductAsync(const std::string& productId, const std::string& purchaseToken,
                                 std::function<void(const std::string&)> answer) {
    Register(ConsumeProductCallBack, std::move(answer));
    Store().Call("consumeProductAsync", productId, purchaseToken);
}
void IAPSDK::QuerySubsPurchasesAsync(std::function<void(const QuerySubsInfo&)> answer) {
    Register(QueryPurchasesSubsCallBack, std::move(answer));
    Store().Call("queryPurchasesSubsAsync");
}

// ---- Others ----

std::string CommonSDK::GetNotchParams() {
    return Settings::Text("notch");
}
std::string CommonSDK::GetPlatformInfo() {
    return Common().Call("getPlatformInfo");
}
void CommonSDK::Review() {
    Common().Call("review");
}
void CommonSDK::IsEU(std::function<void(bool)> answer) {
    Register(IsEUCallBack, std::move(answer));
    Common().Call("isEU");
}

void CommonSDK::OpenAPPStore() {
    Application::OpenAddress(Settings::Text("store.page"));
}
void CommonSDK::RevocationUMP() {
    Common().Call("revocationUMP");
}

void CommonSDK::CretePredefinedC(int effect) {
    constexpr int kTap = 20, kLonger = 40, kStrong = 60; // milliseconds
    CreateOneShot(effect == 5 ? kStrong : effect == 1 ? kLonger : kTap, 255);
}
void CommonSDK::CreateOneShot(int64_t milliseconds, int amplitude) {
    const bool isOff = kVibrates.IsThere() && !Util::ToBool(kVibrates.Get());
    if (!isOff && amplitude != 0) Application::Vibrate(static_cast<int>(milliseconds));
}
static Routine VibratePattern(CommonSDK& phone, std::vector<int64_t> timings, int repeat) {
    for (size_t i = 0; i < timings.size(); ++i) {
        if (i % 2 == 1) phone.CreateOneShot(timings[i], 255);
        co_await RealSeconds(static_cast<float>(timings[i]) / 1000);
        if (i + 1 < timings.size() || repeat < 0 || repeat >= static_cast<int>(timings.size())) continue;
        co_await NextFrame(); // so that the loop can't freeze the game if all timings are 0
        i = static_cast<size_t>(repeat) - 1;
    }
}

void CommonSDK::CreateWaveform(const std::vector<int64_t>& timings, int repeat) {
    waveform_.Stop();
    waveform_ = StartOnRoot(VibratePattern(*this, timings, repeat));
}

// ---- Text ----

void InputSDK::OpenInput(const std::string& text, std::function<void(const std::string&)> value,
                         std::function<void(bool)> show) {
    InputValueChangeCallBack = std::move(value);
    InputShowChangeCallBack = std::move(show);
    PhoneSdk::Class("morvane.sdk.view.CDKManager").Call("openInput", text);
}

} // namespace game
