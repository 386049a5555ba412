#include "game/online/phone/SDKManager.h"

#include "engine/services/Settings.h"
#include "game/core/StillToCome.h"

namespace game {

// A desktop has none.
void SDKManager::InitALLSDK() {}
void SDKManager::SetUserID(const std::string&) {}

// ---- Accounts ----

void AccountSDK::ChannelSilentLogin(E_LoginChannel, Success, Fail) { StillToCome(); }
void AccountSDK::ChannelLogin(E_LoginChannel, Success, Fail) { StillToCome(); }
bool AccountSDK::IsLogin(E_LoginChannel) { return StillToCome(), false; }

// ---- Ads ----

bool AdSDK::IsReady(E_AdType) { return StillToCome(), false; }
void AdSDK::ShowInterstitialAd(const std::string&, State, Revenue) { StillToCome(); }
void AdSDK::ShowRewardVideoAd(const std::string&, State, Revenue) { StillToCome(); }

// ---- The store ----

void IAPSDK::QueryProductDetailsAsync(std::function<void(std::vector<DetailsInfo>)>) { StillToCome(); }
void IAPSDK::Purchase(const std::string&, std::function<void(const PurchaseInfo&)>,
                      std::function<void(const VerifyPurchaseInfo&)>) {
    StillToCome();
}
void IAPSDK::QueryInappPurchasesAsync(std::function<void(std::vector<InAppInfo>)>) { StillToCome(); }
void IAPSDK::ConsumeProductAsync(const std::string&, const std::string&, std::function<void(const std::string&)>) {
    StillToCome();
}
void IAPSDK::QuerySubsPurchasesAsync(std::function<void(const QuerySubsInfo&)>) { StillToCome(); }

// ---- Others ----

std::string CommonSDK::GetNotchParams() {
    return engine::Settings::Has("notch") ? engine::Settings::Text("notch") : "";
}
std::string CommonSDK::GetPlatformInfo() { return StillToCome(), ""; }
void CommonSDK::Review() { StillToCome(); }
void CommonSDK::IsEU(std::function<void(bool)>) { StillToCome(); }

} // namespace game
