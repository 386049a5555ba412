// Whether codes bring gifts now, and their way by a topic. The game redeems them by a call:
// progression/codes/CDKeySystem.h.
#pragma once

#include "game/online/activities/Service.h"

namespace game {

class RedeemService : public Service<RedeemService> {
  public:
    RedeemService() : Service("RedeemCodeZellik") {}

    void InitCDKEnable() { IsRedeemEnable({}); }
    void IsRedeemEnable(std::function<void(bool)> callback); // whether the server takes codes now
    // With what a code brings, or with why it brings nothing.
    void Redeem(Json parameters, std::function<void(const std::string&)> success,
                std::function<void(const std::string&)> fail);

    bool CanShowCDK = true;
};

} // namespace game
