// A phone's services on a desktop: an account that belongs to the desk, a store that sells nothing for real,
// and videos that are a still picture. Each says so. `PhoneSdk::Use(std::make_shared<DesktopPhone>())` puts
// it in.
#pragma once

#include <deque>
#include <set>
#include <string>
#include <vector>

#include "engine/services/PhoneSdk.h"

namespace desktop {

class DesktopPhone : public engine::PhoneSdkDevice {
  public:
    std::string Call(const std::string& className, const std::string& method,
                     const std::vector<std::string>& arguments) override;

    // ---- What a test orders, by method; each once ----
    std::set<std::string> silent;    // "silentSignIn": nobody answers
    std::set<std::string> failing;   // "purchase": it is refused
    bool loseNextPurchase = false;   // paid, and no answer: the store lists it until it is delivered
    bool asksNobody = false;         // buys and watches without a dialog
    std::vector<std::string> events; // what the game reported, for tests to read
};

} // namespace desktop
