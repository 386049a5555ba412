// The phone's services: accounts, ads, the store, vibration. Calls go through `engine::PhoneSdk`. Answers
// arrive in a later frame at the components of Receivers.h, which pass them to the handler that was
// registered last.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "game/core/Singleton.h"
#include "game/online/phone/Platform.h"
#include "game/online/phone/SdkRecords.h"

namespace game {

REFLECT_ENUM(E_ProductType, inapp, subs)

// Each call gets one answer, either success or failure. It goes to the pair of handlers that was registered
// last.
class AccountSDK {
  public:
    using Success = std::function<void(const LoginChannelSuccessInfo&)>;
    using Fail = std::function<void(const LoginFailInfo&)>;
    void ChannelSilentLogin(E_LoginChannel channel, Success onSuccess, Fail onFail); // doesn't ask the player
    void ChannelLogin(E_LoginChannel channel, Success onSuccess, Fail onFail);
    bool IsLogin(E_LoginChannel channel);
    void LoginOut(E_LoginChannel channel);

    Success LoginChannelSuccessAction;
    Fail LoginFailAction;

  private:
    void RegisterHandlers(Success& onSuccess, Fail& onFail); // does nothing unless both are given
};

class AdSDK {
  public:
    using State = std::function<void(E_AdCallBackState)>;
    using Revenue = std::function<void(double)>;
    bool IsReady(E_AdType type);
    void ShowInterstitialAd(const std::string& placement, State onState, Revenue onRevenue);
    void ShowRewardVideoAd(const std::string& placement, State onState, Revenue onRevenue);

    State InterstitialAdCallBack, RewardVideoAdCallBack;
    Revenue AdRevenueCallBack; // for interstitials and reward videos
};

class IAPSDK {
  public:
    void QueryProductDetailsAsync(std::function<void(std::vector<DetailsInfo>)> onAnswer);
    void Purchase(const std::string& productId, std::function<void(const PurchaseInfo&)> onAnswer,
                  std::function<void(const VerifyPurchaseInfo&)> onVerified,
                  E_ProductType type = E_ProductType::inapp);
    void QueryInappPurchasesAsync(std::function<void(std::vector<InAppInfo>)> onAnswer);
    void ConsumeProductAsync(const std::string& productId, const std::string& purchaseToken,
                             std::function<void(const std::string& productId)> onAnswer);
    void QuerySubsPurchasesAsync(std::function<void(const QuerySubsInfo&)> onAnswer);

    std::function<void(std::vector<DetailsInfo>)> QueryProductDetailsCallBack;
    std::function<void(const PurchaseInfo&)> PurchaseCallBack;
    std::function<void(std::vector<InAppInfo>)> QueryPurchasesInAppCallBack;
    std::function<void(const std::string&)> ConsumeProductCallBack;
    std::function<void(const QuerySubsInfo&)> QueryPurchasesSubsCallBack;
    std::map<std::string, std::function<void(const VerifyPurchaseInfo&)>> verifyCallBackDic; // by product ID
};

class CommonSDK {
  public:
    void HideSplash() {}
    int GetStatusBarHeight() { return 0; }
    // Returns JSON, in pixels; empty without a notch. On a desktop it comes from the settings:
    // "notch": {"safeInsetLeft": 100}
    std::string GetNotchParams();
    std::string GetPlatformInfo();
    void Review();
    void IsEU(std::function<void(bool)> onAnswer);
    void OpenAPPStore();          // opens the game's page in the store
    bool IsLog() { return true; } // whether to log the phone's answers

    // Vibration. Does nothing if the phone can't vibrate, or if the player has turned it off.
    void CretePredefinedC(int effect); // 0 = tap, 1 = longer, 5 = longest
    void CreateOneShot(int64_t milliseconds, int amplitude);
    // Milliseconds off, on, off, and so on. Then repeats from index `repeatIndex`; -1 = doesn't repeat.
    void CreateWaveform(const std::vector<int64_t>& offOnMilliseconds, int repeatIndex);

    void RevocationUMP(); // asks the player again for consent to personalised ads
    void ContactUs() {}
    void InitializeSDK() {}
    bool GetBangsInfo() { return false; }
    std::string GetFirebaseToken() { return {}; }

    std::function<void(bool)> IsEUCallBack;

  private:
    RoutineHandle vibrationRoutine_;
};

// The phone's native text field, above its keyboard.
class InputSDK {
  public:
    void OpenInput(const std::string& text, std::function<void(const std::string&)> onTextChange,
                   std::function<void(bool)> onVisibilityChange);

    std::function<void(const std::string&)> InputValueChangeCallBack;
    std::function<void(bool)> InputShowChangeCallBack;
};

class SDKManager : public Singleton<SDKManager> {
  public:
    void InitALLSDK(); // the first step of the game's start
    void SetUserID(const std::string& UID) { platform.UserID = UID; }

    game::Platform platform;

    AccountSDK MyAccountSDK;
    AdSDK MyAdSDK;
    IAPSDK MyIAPSDK;
    CommonSDK MyCommonSDK;
    std::unique_ptr<InputSDK> MyInputSDK; // null = the game draws its own text fields
};

} // namespace game
