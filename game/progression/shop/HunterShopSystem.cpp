#include "game/progression/shop/HunterShopSystem.h"

#include "game/core/StillToCome.h"

namespace game {

HunterShopSystem::HunterShopSystem() = default;

int64_t HunterShopSystem::OfferBackAt(PurchaseItemType, int) { return StillToCome(), 0; }
PurchaseItem::Rewards HunterShopSystem::TakeOffer(PurchaseItem&, int) { return StillToCome(), PurchaseItem::Rewards(); }
std::map<std::string, int> HunterShopSystem::GetFreeGotGift() const {
    return StillToCome(), std::map<std::string, int>();
}
void HunterShopSystem::PushGift(int) { StillToCome(); }
void HunterShopSystem::OpenShopSupplementCurrency(NewGiftType, bool) { StillToCome(); }

} // namespace game
