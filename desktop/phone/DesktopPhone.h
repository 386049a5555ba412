// A phone's services on a desktop: an account that belongs to the desk, a store that sells nothing for real,
// and videos that are a still picture. Each says so. `PhoneSdk::Use(std::make_shared<DesktopPhone>())` puts
// it in. What the game reports lies in "reports.txt" of the data folder, for the latest run.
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

    // ---- What a test orders, by method; each once ----
    std::set<std::string> silent;    // "silentSignIn": nobody answers
    std::set<std::string> failing;   // "purchase": it is refused
    bool loseNextPurchase = false;   // paid, and no answer: the store lists it until it is delivered
    bool asksNobody = false;         // buys and watches without a dialog
    std::vector<std::string> events; // what the game reported, for tests to read

  private:
    // ---- Accounts ----
    void SignIn(const std::string& channel, bool isKnown);
    bool IsSignedIn(const std::string& channel) const;

    // ---- The store ----
    void ListProducts() const;
    void Buy(const std::string& product, bool isRefused);
    void Deliver(const std::string& product);
    void Consume(const std::string& product, const std::string& token);

    void ShowAd(const std::string& answer, bool isRefused, bool earns);
    void Report(const std::string& method, const std::vector<std::string>& arguments);

    void Save();                  // beside the game, which goes on meanwhile
    nlohmann::ordered_json kept_; // {"accounts": ["google"], "owned": [{"productId": …}]}, in "phone.json"
    std::future<void> saving_;    // the last one; whoever ends this waits for it
    std::ofstream reports_;
};

} // namespace desktop
