#include "game/progression/shop/SubscribeGoods.h"

#include "game/player/Player.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/time/TimerMgr.h"

namespace game {

void SubscribeGoodsBase::Init() {
    if (auto isActive = NativeSubscribe()) return OnNativeSubscribeStateChange(*isActive);
    if (!SubscribeState() || SubscribeEndTime() >= TimerMgr::Instance().GetNow()) return;
    SubscribeState() = false;
    OnNativeSubscribeStateChange(false);
}

void SubscribeGoodsBase::OnNativeSubscribeStateChanged(bool isActive) {
    if (!Player::player || SubscribeState() == isActive) return;
    SubscribeState() = isActive;
    OnNativeSubscribeStateChange(isActive);
}

// ---- Members ----

bool& VipGoods::SubscribeState() const {
    return Player::player->isVipServer;
}
DateTime VipGoods::SubscribeEndTime() const {
    return Player::player->VipTime;
}
std::optional<bool> VipGoods::NativeSubscribe() const {
    const auto& subscriptions = PurchaseSystem::Instance().subscriptions;
    return subscriptions ? std::optional(subscriptions->isFreeSubscribe || subscriptions->isSubscribe)
                         : std::nullopt;
}
void VipGoods::OnNativeSubscribeStateChange(bool isActive) {
    Player::player->VIPChange(isActive);
}

bool& VipGoodsLocal::SubscribeState() const {
    return Player::player->isVipLocal;
}
DateTime VipGoodsLocal::SubscribeEndTime() const {
    return Player::player->VipLocalTime;
}

// ---- Members of the higher grade ----

bool& VipPlusGoods::SubscribeState() const {
    return Player::player->isPVPRemiumPlus;
}
DateTime VipPlusGoods::SubscribeEndTime() const {
    return Player::player->PVPPremiumPlusEndTime;
}
std::optional<bool> VipPlusGoods::NativeSubscribe() const {
    const auto& subscriptions = PurchaseSystem::Instance().subscriptions;
    return subscriptions ? std::optional(subscriptions->isSubscribePlus) : std::nullopt;
}
void VipPlusGoods::OnNativeSubscribeStateChange(bool isActive) {
    if (isActive)
        Player::player->isPVPRemiumPlus = true;
    else
        Player::player->PVPPremiumPlusEnd();
}

bool& VipPlusGoodsLocal::SubscribeState() const {
    return Player::player->isPVPRemiumPlusLocal;
}
DateTime VipPlusGoodsLocal::SubscribeEndTime() const {
    return Player::player->PVPPremiumPlusLocalEndTime;
}

} // namespace game
