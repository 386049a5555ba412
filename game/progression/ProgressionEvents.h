// Events of the shop, chests, tasks and rank. The comments say when each is raised, and what its argument is.
// "Not raised": only tests raise it.
#pragma once

#include <cstdint>

#include "engine/base/Ref.h"
#include "game/core/GameEvent.h"

namespace game {

class PurchaseItem;
enum class NewGiftType : int32_t;

namespace ConstKey {

// ---- The shop ----
// This pack has gone on sale. No listeners.
inline constexpr EventName<Ref<PurchaseItem>> Event_ShelfPackage{"Event_ShelfPackage"};
// The sale of this pack has ended, or this item is now sold out. Raised in the next frame.
inline constexpr EventName<Ref<PurchaseItem>> Event_UnShelfPackage{"Event_UnShelfPackage"};
// The player has bought an item with the button on its card, or taken a free offer. Open shop windows then
// update.
inline constexpr EventName<> Event_RefreshGiftBagUI{"Event_RefreshGiftBagUI"};
// The number of free offers has changed: the player has taken one, or a card's cool-down is over.
inline constexpr EventName<> Event_RefreshGiftBagUIRedDot{"Event_RefreshGiftBagUIRedDot"};
// The player has received a pack that they paid for.
inline constexpr EventName<> Event_BuyGiftSuccess{"Event_BuyGiftSuccess"};
// Not raised. Would update the shop's packs.
inline constexpr EventName<> Event_RefreshGift{"Event_RefreshGift"};
// Not raised. Would update the shop's chests.
inline constexpr EventName<> Event_SpecialGiftFalsh{"Event_SpecialGiftFalsh"};
// The player has bought diamonds or gold for money. The argument is the shop's tab with these items. Campaign
// battles raise it, too, when they pay their reward.
inline constexpr EventName<NewGiftType> Event_SwitchType{"Event_SwitchType"};
// Not raised. Would open this tab of the shop.
inline constexpr EventName<NewGiftType> Event_SwitchSelectGiftType{"Event_SwitchSelectGiftType"};
// The player has pressed the button on an item's card and received the item, bought or free.
// `CurrencyRecommendationPopUI` then closes.
inline constexpr EventName<> Event_OnBuyCurrencyRecommendationPopUI{"Event_OnBuyCurrencyRecommendationPopUI"};
// A hunt has changed `HunterPlayerData::CurLockChapter`. If the player has reached a new ground, the shop
// then offers the ground's packs.
inline constexpr EventName<> Event_HunterUnLockChapterUpdate{"Event_HunterUnLockChapterUpdate"};

// ---- Free offers and videos ----
// Unused.
inline constexpr EventName<> Event_RefreshFreePurchaseTip{"Event_RefreshFreePurchaseTip"};
// The player has received an item for watching a video (`FreeTimerPurchaseItem`). No listeners.
inline constexpr EventName<> Newbie_ReceiveFreeDiamond{"Newbie_ReceiveFreeDiamond"};
// Raised only by a window in `game/spare/`, after a video. No listeners.
inline constexpr EventName<> Event_RefMainAds{"Event_RefMainAds"};

// ---- Chests, tasks and rank ----
// A chest has given bullets; raised once for each kind. No listeners.
inline constexpr EventName<> Event_HunterBulletGetNewBullet{"Event_HunterBulletGetNewBullet"};
// A new day has begun: the daily tasks have started over or were replaced.
inline constexpr EventName<> Event_RefreshHunterTask{"Event_RefreshHunterTask"};
// The server has answered a request for the leaderboard.
inline constexpr EventName<> Event_RankListDataGetEnd{"Event_RankListDataGetEnd"};
// A season has ended and the next one's leaderboard has arrived, or a newcomer has moved up after two days.
inline constexpr EventName<> Event_HunterRankTimeEndRafresh{"Event_HunterRankTimeEndRafresh"};
// Not raised. Would tell that a duel against another player has ended. Listeners ignore the argument.
inline constexpr EventName<bool> Event_PVP_CompletePVP{"Event_PVP_CompletePVP"};

} // namespace ConstKey
} // namespace game
