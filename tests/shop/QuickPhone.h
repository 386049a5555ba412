// A phone whose store and videos always succeed.
#pragma once

#include <nlohmann/json.hpp>

#include "engine/services/PhoneSdk.h"
#include "game/online/phone/SdkRecords.h"

// Delivers each purchase and plays each video to its end at once. With `isSlow`, waits for the test's call.
class QuickPhone : public engine::PhoneSdkDevice {
  public:
    std::string Call(const std::string&, const std::string& method,
                     const std::vector<std::string>& arguments) override {
        if (method == "purchase") {
            orderJson_ = nlohmann::json{{"productId", arguments[0]},
                                        {"purchaseOrderId", "order " + std::to_string(++orderCount_)}}
                             .dump();
            if (!isSlow) Answer();
        }
        if (method.starts_with("show") && !isSlow) ShowVideo();
        if (method == "onEvent") reports.push_back(arguments[0]);
        return method == "isReady" ? "true" : "";
    }
    void Answer() { engine::PhoneSdk::Send("UACommunication", "PurchaseCallBack", orderJson_); }
    static void ShowVideo() {
        for (auto state : {game::E_AdCallBackState::Display, game::E_AdCallBackState::Rewarded,
                           game::E_AdCallBackState::Close})
            engine::PhoneSdk::Send("UACommunication", "RewardVideoAdCallBackState",
                                   std::to_string(static_cast<int>(state)));
    }
    bool isSlow = false;
    std::vector<std::string> reports; // names of the analytics events

  private:
    int orderCount_ = 0;
    std::string orderJson_;
};
