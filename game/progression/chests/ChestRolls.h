// What chance decides about chests. The numbers drawn come as arguments, so odds can be read off a table.
#pragma once

#include <span>
#include <string_view>

#include "game/data/config/ShopTables.h"

namespace game::ChestRolls {

// The first entry at which the sum of the weights so far is above the roll; the first of all when none is.
size_t Pick(std::span<const float> weights, float roll);

// Which chest of "120101_0.6|120102_0.4" a hunt drops, for a roll from 1 to 100. 0 when the text is empty.
int Drop(std::string_view chestDrop, int roll);

// ---- Rifle cards: green, blue, and whatever else there is ----
enum class Pool { Green, Blue, Other };
struct Cards {
    int drawn = 0;           // from pools that are rolled for
    int blue = 0, other = 0; // on top of those
};
Cards CardsOf(const HuntingChest& chest, float buff); // `buff`: what the player's tier adds
Pool PoolOf(const HuntingChest& chest, int roll);     // 1 to 100

int BulletClass(const HuntingChest& chest, float roll); // 0 to 1

// ---- Money: `share` lies within `awardFloat` of 1 ----
int Gold(const HuntingChest& chest, float share);
int Diamonds(const HuntingChest& chest, float share); // a started one counts

} // namespace game::ChestRolls
