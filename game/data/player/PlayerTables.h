// All tables of the player's own database, in the order in which they are opened.
#pragma once

#include "game/data/TableList.h"
#include "game/data/player/ArsenalTables.h"
#include "game/data/player/HuntingTables.h"
#include "game/data/player/OlderTables.h"
#include "game/data/player/ProfileTables.h"
#include "game/data/player/ShopTables.h"
#include "game/data/player/TaskTables.h"

namespace game {

using PlayerTables =
    TableList<PlayerData, PlayerSettingData, PlayerProgressData, PlayerWeaponData, PlayerWeaponPartData,
              PlayerTimeData, PlayerFileData, PlayerGuideData, PlayerGeniusData, PlayerHeadsData,
              PlayerNewbieTaskData, PlayerGiftNumData, PlayerGetSealsData, ModePassData, PlayerSeasonData,
              RoleSuit, PlayerCheckPassActivity, HunterPlayerWeaponData, HunterPlayerData,
              HunterPlayerWeaponDebrisData, HunterPlayerChestData, HunterPlayerLevelScoreData,
              HunterPlayerTaskData, HunterShopRefresh, HunterShopGiftShelf, PlayerMissionRewardData,
              HunterPlayerChapterData, HunterPlayerBulletData, HunterPlayerCurrentSeasonData,
              FirstPurchaseStatus, UnLockHunterGroundRecord, PlayerUsedCDKeyData, HunterSeasonEndData,
              DeliveredOrder, HuntStake>;

// The tables in the cloud archive, in its order.
using ArchiveTables =
    TableList<PlayerData, PlayerSettingData, HunterPlayerBulletData, HunterPlayerChapterData,
              HunterPlayerChestData, HunterPlayerData, HunterPlayerLevelScoreData, HunterPlayerTaskData,
              HunterPlayerWeaponData, HunterPlayerWeaponDebrisData, HunterShopGiftShelf, HunterShopRefresh,
              HunterPlayerCurrentSeasonData, FirstPurchaseStatus, UnLockHunterGroundRecord,
              PlayerUsedCDKeyData>;

} // namespace game
