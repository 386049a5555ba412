#include "game/progression/shop/SubscribeGoods.h"

#include "game/player/Player.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/time/TimerMgr.h"

namespace game {

void SubscribeGoodsBase::Init() {
    if (auto runs = NativeSubscribe()) return OnNativeSubscribeStateChange(*runs);
    if (!SubscribeState() || SubscribeEndTime() >= TimerMgr::Instance().GetNow()) return;
    SubscribeState() = false;
    OnNativeSubscribeStateChange(false);
}

void SubscribeGoodsBase::OnNativeSubscribeStateChanged(bool runs) {
    if (!Player::player || SubscribeState() == runs) return;
    SubscribeState() = runs;
    OnNativeSubscribeStateChange(runs);
}

// ---- Members ----

bool& VipGoods::SubscribeState() const {
    return Player::player->isVipServer;
}
DateTime VipGoods::SubscribeEndTime() const {
    return Player::player->VipTime;
}
std::optional<bool> VipGoods::NativeSubscribe() const {
    const auto& answer = PurchaseSystem::Instance().subscriptions;
    return answer ? std::optional(answer->isFreeSubscribe || answer->isSubscribe) : std::nullopt;
}
void VipGoods::OnNativeSubscribeStateChange(bool runs) {
    Player::player->VIPChange(runs);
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
    const auto& answer = PurchaseSystem::Instance().subscriptions;
    return answer ? std::optional(answer->isSubscribePlus) : std::nullopt;
}
void VipPlusGoods::OnNativeSubscribeStateChange(bool runs) {
    if (runs)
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
