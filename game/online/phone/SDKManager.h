// The phone's own services: accounts, ads, the store, its screen. Calls leave through `engine::PhoneSdk`;
// answers come in a later frame to the receivers on the object "UACommunication", which hand them to whoever
// asked last.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "game/core/Singleton.h"
#include "game/online/phone/Platform.h"
#include "game/online/phone/SdkRecords.h"

namespace game {

REFLECT_ENUM(E_ProductType, inapp, subs)

// One answer for each call: either of the two. It goes to the pair that was given last.
class AccountSDK {
  public:
    using Success = std::function<void(const LoginChannelSuccessInfo&)>;
    using Fail = std::function<void(const LoginFailInfo&)>;
    void ChannelSilentLogin(E_LoginChannel channel, Success success, Fail fail); // asks the player nothing
    void ChannelLogin(E_LoginChannel channel, Success success, Fail fail);
    bool IsLogin(E_LoginChannel channel);
    void LoginOut(E_LoginChannel channel);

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
                  std::function<void(const VerifyPurchaseInfo&)> verified,
                  E_ProductType type = E_ProductType::inapp);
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
    void OpenAPPStore();          // the game's page there
    bool IsLog() { return true; } // whether what the phone answers is logged

    // The phone buzzes, where it can and the player lets it.
    void CretePredefinedC(int effect); // 0 a tap, 1 a longer one, 5 a strong one
    void CreateOneShot(int64_t milliseconds, int amplitude);
    // Off, on, off … in milliseconds; then again from place `repeat` on, or not for -1.
    void CreateWaveform(const std::vector<int64_t>& timings, int repeat);

    void RevocationUMP(); // the player may choose anew what adverts may know
    void ContactUs() {}
    void InitializeSDK() {}
    bool GetBangsInfo() { return false; }
    std::string GetFirebaseToken() { return {}; }

    std::function<void(bool)> IsEUCallBack;

  private:
    RoutineHandle waveform_;
};

// The phone's own field for text, above its keyboard.
class InputSDK {
  public:
    void OpenInput(const std::string& text, std::function<void(const std::string&)> value,
                   std::function<void(bool)> show);

    std::function<void(const std::string&)> InputValueChangeCallBack;
    std::function<void(bool)> InputShowChangeCallBack;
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
    std::unique_ptr<InputSDK> MyInputSDK; // none: the game draws its own fields
};

} // namespace game
