// Asks the server whether it accepts redeem codes now. The game redeems them with
// progression/codes/CDKeySystem.h; `Redeem` would send them as a topic (Service.h), which never succeeds.
#pragma once

#include "game/online/activities/Service.h"

namespace game {

class RedeemService : public Service<RedeemService> {
  public:
    RedeemService() : Service("RedeemCodeZellik") {}

    void InitCDKEnable() { IsRedeemEnable({}); }
    void IsRedeemEnable(std::function<void(bool)> callback); // whether the server accepts codes now
    // Calls `onSuccess` with the code's gifts, or `onFail` with the reason.
    void Redeem(Json parameters, std::function<void(const std::string&)> onSuccess,
                std::function<void(const std::string&)> onFail);

    bool CanShowCDK = true;
};

} // namespace game
