// Events of the shop, chests, tasks and rank.
#pragma once

#include <cstdint>

#include "engine/base/Ref.h"
#include "game/core/GameEvent.h"

namespace game {

class PurchaseItem;
enum class NewGiftType : int32_t;

namespace ConstKey {

// ---- The shop ----
inline constexpr EventName<Ref<PurchaseItem>> Event_ShelfPackage{"Event_ShelfPackage"};
inline constexpr EventName<Ref<PurchaseItem>> Event_UnShelfPackage{"Event_UnShelfPackage"};
inline constexpr EventName<> Event_RefreshGiftBagUI{"Event_RefreshGiftBagUI"};
inline constexpr EventName<> Event_RefreshGiftBagUIRedDot{"Event_RefreshGiftBagUIRedDot"};
inline constexpr EventName<> Event_BuyGiftSuccess{"Event_BuyGiftSuccess"};
inline constexpr EventName<> Event_RefreshGift{"Event_RefreshGift"};
inline constexpr EventName<> Event_SpecialGiftFalsh{"Event_SpecialGiftFalsh"};
inline constexpr EventName<NewGiftType> Event_SwitchType{"Event_SwitchType"};
inline constexpr EventName<NewGiftType> Event_SwitchSelectGiftType{"Event_SwitchSelectGiftType"};
inline constexpr EventName<> Event_OnBuyCurrencyRecommendationPopUI{"Event_OnBuyCurrencyRecommendationPopUI"};
// A new ground was unlocked. The shop then offers its packages.
inline constexpr EventName<> Event_HunterUnLockChapterUpdate{"Event_HunterUnLockChapterUpdate"};

// ---- Free offers and videos ----
inline constexpr EventName<> Event_RefreshFreePurchaseTip{"Event_RefreshFreePurchaseTip"};
inline constexpr EventName<> Newbie_ReceiveFreeDiamond{"Newbie_ReceiveFreeDiamond"};
inline constexpr EventName<> Event_RefMainAds{"Event_RefMainAds"};

// ---- Chests, tasks and rank ----
inline constexpr EventName<> Event_HunterBulletGetNewBullet{"Event_HunterBulletGetNewBullet"};
inline constexpr EventName<> Event_RefreshHunterTask{"Event_RefreshHunterTask"};
inline constexpr EventName<> Event_RankListDataGetEnd{"Event_RankListDataGetEnd"};
inline constexpr EventName<> Event_HunterRankTimeEndRafresh{"Event_HunterRankTimeEndRafresh"};
inline constexpr EventName<bool> Event_PVP_CompletePVP{"Event_PVP_CompletePVP"};

} // namespace ConstKey
} // namespace game
