// The phone's own services: accounts, ads, purchases, its screen. On a desktop they answer nothing.
#pragma once

#include <string>

#include "game/core/Singleton.h"

namespace game {

class CommonSDK {
  public:
    void HideSplash() {}
    int GetStatusBarHeight() { return 0; }
    std::string GetNotchParams() { return {}; } // JSON; empty without a notch
};

class SDKManager : public Singleton<SDKManager> {
  public:
    void InitALLSDK() {}
    void SetUserID(const std::string&) {}
    game::CommonSDK& CommonSDK() { return common_; }

  private:
    game::CommonSDK common_;
};

} // namespace game
