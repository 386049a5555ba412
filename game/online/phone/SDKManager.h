// The phone's own services: accounts, ads, the store, its screen. Calls leave through `engine::PhoneSdk`;
// answers come in a later frame to the receivers on the object "UACommunication", which hand them to whoever
// asked last.
#pragma once

#include <functional>
#include <map>

#include "game/core/Singleton.h"
#include "game/online/phone/Platform.h"
#include "game/online/phone/SdkRecords.h"

namespace game {

// One answer for each call: either of the two. It goes to the pair that was given last.
class AccountSDK {
  public:
    using Success = std::function<void(const LoginChannelSuccessInfo&)>;
    using Fail = std::function<void(const LoginFailInfo&)>;
    void ChannelSilentLogin(E_LoginChannel channel, Success success, Fail fail); // asks the player nothing
    void ChannelLogin(E_LoginChannel channel, Success success, Fail fail);
    bool IsLogin(E_LoginChannel channel);

    Success LoginChannelSuccessAction;
    Fail LoginFailAction;

  private:
    void Register(Success& success, Fail& fail); // both, or neither
};

class AdSDK {
  public:
    using State = std::function<void(E_AdCallBackState)>;
    using Revenue = std::function<void(double)>;
    bool IsReady(E_AdType type);
    void ShowInterstitialAd(const std::string& position, State state, Revenue revenue);
    void ShowRewardVideoAd(const std::string& position, State state, Revenue revenue);

    State InterstitialAdCallBack, RewardVideoAdCallBack;
    Revenue AdRevenueCallBack; // of the last ad that was shown
};

class IAPSDK {
  public:
    void QueryProductDetailsAsync(std::function<void(std::vector<DetailsInfo>)> answer);
    void Purchase(const std::string& productId, std::function<void(const PurchaseInfo&)> answer,
                  std::function<void(const VerifyPurchaseInfo&)> verified);
    void QueryInappPurchasesAsync(std::function<void(std::vector<InAppInfo>)> answer);
    void ConsumeProductAsync(const std::string& productId, const std::string& purchaseToken,
                             std::function<void(const std::string& productId)> answer);
    void QuerySubsPurchasesAsync(std::function<void(const QuerySubsInfo&)> answer);

    std::function<void(std::vector<DetailsInfo>)> QueryProductDetailsCallBack;
    std::function<void(const PurchaseInfo&)> PurchaseCallBack;
    std::function<void(std::vector<InAppInfo>)> QueryPurchasesInAppCallBack;
    std::function<void(const std::string&)> ConsumeProductCallBack;
    std::function<void(const QuerySubsInfo&)> QueryPurchasesSubsCallBack;
    std::map<std::string, std::function<void(const VerifyPurchaseInfo&)>> verifyCallBackDic; // by product
};

class CommonSDK {
  public:
    void HideSplash() {}
    int GetStatusBarHeight() { return 0; }
    // JSON, in pixels; empty without a notch. A desktop has one where the setting says so:
    // "notch": {"safeInsetLeft": 100}
    std::string GetNotchParams();
    std::string GetPlatformInfo();
    void Review();
    void IsEU(std::function<void(bool)> answer);

    std::function<void(bool)> IsEUCallBack;
};

class SDKManager : public Singleton<SDKManager> {
  public:
    void InitALLSDK(); // the first step of a start
    void SetUserID(const std::string& UID) { platform.UserID = UID; }

    game::Platform platform;

    AccountSDK MyAccountSDK;
    AdSDK MyAdSDK;
    IAPSDK MyIAPSDK;
    CommonSDK MyCommonSDK;
};

} // namespace game
