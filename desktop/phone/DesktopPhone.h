// Stand-in for a phone's services: accounts that need no password, a store that takes no money, and a
// countdown instead of videos. Install it with `PhoneSdk::Use(std::make_shared<DesktopPhone>())`. The game's
// analytics reports are written to "reports.txt" in the data folder, for the latest run only.
#pragma once

#include <fstream>
#include <future>
#include <set>
#include <string>
#include <vector>

#include <nlohmann/json.hpp>

#include "engine/services/PhoneSdk.h"

namespace desktop {

class DesktopPhone : public engine::PhoneSdkDevice {
  public:
    DesktopPhone();
    std::string Call(const std::string& className, const std::string& method,
                     const std::vector<std::string>& arguments) override;

    // ---- For tests ----
    std::set<std::string> silent;  // methods whose next call gets no answer, such as "silentSignIn"
    std::set<std::string> failing; // methods whose next call fails, such as "purchase"
    // The player pays, but the game gets no answer. The store lists the purchase until it is consumed.
    bool loseNextPurchase = false;
    bool skipsDialogs = false;       // purchases and videos succeed without a dialog
    std::vector<std::string> events; // what the game reported, for tests to read

  private:
    // ---- Accounts ----
    void SignIn(const std::string& accountType, bool isAllowed);
    bool IsSignedIn(const std::string& accountType) const;

    // ---- The store ----
    void SendProductList() const;
    void BuyProduct(const std::string& productId, bool isRefused);
    void DeliverProduct(const std::string& productId);
    void ConsumePurchase(const std::string& productId, const std::string& purchaseToken);

    void ShowAd(const std::string& callbackName, bool isRefused, bool hasReward);
    void WriteReport(const std::string& method, const std::vector<std::string>& arguments);

    void SaveData(); // writes the file in the background
    // The content of "phone.json": {"accounts": ["google"], "owned": [{"productId": …}]}.
    nlohmann::ordered_json savedData_;
    std::future<void> runningWrite_; // the last write; the destructor waits for it
    std::ofstream analyticsFile_;
};

} // namespace desktop
