// All tables of the configuration database, in the order in which they are opened.
#pragma once

#include "game/data/TableList.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/config/GeneralTables.h"
#include "game/data/config/RankTables.h"
#include "game/data/config/ShopTables.h"
#include "game/data/config/WorldTables.h"

namespace game {

using ConfigTables =
    TableList<Constant, WeaponData, GoodsData, BuffData, LevelData, RoleLevelData, RoleData, WeaponPartData,
              AiHurtData, IapData, AIData, KillWayData, BotProperty, ChapterData, MissionData,
              PurchaseItemData, ChestData, WeaponPartTypeData, PortraitData, skill, Genius, Attribute,
              FileData, SeasonData, HunterWeaponData, HunterWeaponUpgrade, HuntingGround, HuntingPrey,
              HuntingAi, HuntingAiLevel, HuntingChest, HunterAnimation, HunterTask, HunterShop, HuntGiftGroup,
              HunterRank, HuntingPath, HunterBullet, HunterAiRank>;

} // namespace game
