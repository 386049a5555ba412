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

PhoneSdk::ClassHandle AccountClass() {
    return PhoneSdk::Class("morvane.account.AccountManager");
}
PhoneSdk::ClassHandle AdClass() {
    return PhoneSdk::Class("morvane.ad.AdManager");
}
PhoneSdk::ClassHandle StoreClass() {
    return PhoneSdk::Class("morvane.iap.IAPManager");
}
PhoneSdk::ClassHandle CommonClass() {
    return PhoneSdk::Class("morvane.common.CommonManager");
}

// Replaces the current handler. If the new one is empty, the current one stays.
template <class Handler>
void RegisterIfSet(Handler& currentHandler, Handler newHandler) {
    if (newHandler) currentHandler = std::move(newHandler);
}

} // namespace

void SDKManager::InitALLSDK() {
    MakeReceivers();
    if (const std::string platformJson = MyCommonSDK.GetPlatformInfo(); !platformJson.empty())
        for (const std::string& error : FromJson(platformJson, platform, false))
            Log::Error("the phone's description: " + error);
}

// ---- Accounts ----

void AccountSDK::ChannelSilentLogin(E_LoginChannel channel, Success onSuccess, Fail onFail) {
    RegisterHandlers(onSuccess, onFail);
    AccountClass().Call("silentSignIn", ToText(channel));
}
void AccountSDK::ChannelLogin(E_LoginChannel channel, Success onSuccess, Fail onFail) {
    RegisterHandlers(onSuccess, onFail);
    AccountClass().Call("login", ToText(channel));
}
void AccountSDK::RegisterHandlers(Success& onSuccess, Fail& onFail) {
    if (!onSuccess || !onFail) return;
    LoginChannelSuccessAction = std::move(onSuccess);
    LoginFailAction = std::move(onFail);
}
bool AccountSDK::IsLogin(E_LoginChannel channel) {
    return AccountClass().Asks("isLogin", ToText(channel));
}

void AccountSDK::LoginOut(E_LoginChannel channel) {
    AccountClass().Call("loginOut", ToText(channel));
}

// ---- Ads ----

bool AdSDK::IsReady(E_AdType type) {
    return AdClass().Asks("isReady", ToText(type));
}
void AdSDK::ShowInterstitialAd(const std::string& placement, State onState, Revenue onRevenue) {
    RegisterIfSet(InterstitialAdCallBack, std::move(onState));
    RegisterIfSet(AdRevenueCallBack, std::move(onRevenue));
    AdClass().Call("showInterstitialAd", placement);
}
void AdSDK::ShowRewardVideoAd(const std::string& placement, State onState, Revenue onRevenue) {
    RegisterIfSet(RewardVideoAdCallBack, std::move(onState));
    RegisterIfSet(AdRevenueCallBack, std::move(onRevenue));
    AdClass().Call("showRewardVideoAd", placement);
}

// ---- The store ----

void IAPSDK::QueryProductDetailsAsync(std::function<void(std::vector<DetailsInfo>)> onAnswer) {
    RegisterIfSet(QueryProductDetailsCallBack, std::move(onAnswer));
    StoreClass().Call("queryProductDetailsAsync");
}
void IAPSDK::Purchase(const std::string& productId, std::function<void(const PurchaseInfo&)> onAnswer,
                      std::function<void(const VerifyPurchaseInfo&)> onVerified, E_ProductType type) {
    Log::Info("SDK: purchase " + productId + " " + ToText(type));
    RegisterIfSet(PurchaseCallBack, std::move(onAnswer));
    if (onVerified) verifyCallBackDic[productId] = std::move(onVerified);
    StoreClass().Call("purchase", productId, ToText(type));
}
void IAPSDK::QueryInappPurchasesAsync(std::function<void(std::vector<InAppInfo>)> onAnswer) {
    RegisterIfSet(QueryPurchasesInAppCallBack, std::move(onAnswer));
    StoreClass().Call("queryPurchasesInAppAsync");
}
void IAPSDK::ConsumeProductAsync(const std::string& productId, const std::string& purchaseToken,
                                 std::function<void(const std::string&)> onAnswer) {
    RegisterIfSet(ConsumeProductCallBack, std::move(onAnswer));
    StoreClass().Call("consumeProductAsync", productId, purchaseToken);
}
void IAPSDK::QuerySubsPurchasesAsync(std::function<void(const QuerySubsInfo&)> onAnswer) {
    RegisterIfSet(QueryPurchasesSubsCallBack, std::move(onAnswer));
    StoreClass().Call("queryPurchasesSubsAsync");
}

// ---- Others ----

std::string CommonSDK::GetNotchParams() {
    return Settings::Text("notch");
}
std::string CommonSDK::GetPlatformInfo() {
    return CommonClass().Call("getPlatformInfo");
}
void CommonSDK::Review() {
    CommonClass().Call("review");
}
void CommonSDK::IsEU(std::function<void(bool)> onAnswer) {
    RegisterIfSet(IsEUCallBack, std::move(onAnswer));
    CommonClass().Call("isEU");
}

void CommonSDK::OpenAPPStore() {
    Application::OpenAddress(Settings::Text("store.page"));
}
void CommonSDK::RevocationUMP() {
    CommonClass().Call("revocationUMP");
}

void CommonSDK::CretePredefinedC(int effect) {
    constexpr int kShortBuzz = 20, kMediumBuzz = 40, kLongBuzz = 60; // milliseconds
    CreateOneShot(effect == 5 ? kLongBuzz : effect == 1 ? kMediumBuzz : kShortBuzz, 255);
}
void CommonSDK::CreateOneShot(int64_t milliseconds, int amplitude) {
    const bool isVibrationOff = kVibrates.IsThere() && !Util::ToBool(kVibrates.Get());
    if (!isVibrationOff && amplitude != 0) Application::Vibrate(static_cast<int>(milliseconds));
}
static Routine VibratePattern(CommonSDK& sdk, std::vector<int64_t> timings, int repeatIndex) {
    for (size_t i = 0; i < timings.size(); ++i) {
        if (i % 2 == 1) sdk.CreateOneShot(timings[i], 255);
        co_await RealSeconds(static_cast<float>(timings[i]) / 1000);
        if (i + 1 < timings.size() || repeatIndex < 0 || repeatIndex >= static_cast<int>(timings.size()))
            continue;
        co_await NextFrame(); // so that the loop can't freeze the game if all durations are 0
        i = static_cast<size_t>(repeatIndex) - 1;
    }
}

void CommonSDK::CreateWaveform(const std::vector<int64_t>& offOnMilliseconds, int repeatIndex) {
    vibrationRoutine_.Stop();
    vibrationRoutine_ = StartOnRoot(VibratePattern(*this, offOnMilliseconds, repeatIndex));
}

// ---- Text ----

void InputSDK::OpenInput(const std::string& text, std::function<void(const std::string&)> onTextChange,
                         std::function<void(bool)> onVisibilityChange) {
    InputValueChangeCallBack = std::move(onTextChange);
    InputShowChangeCallBack = std::move(onVisibilityChange);
    PhoneSdk::Class("morvane.sdk.view.CDKManager").Call("openInput", text);
}

} // namespace game
