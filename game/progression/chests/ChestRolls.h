// The random decisions about chests. Callers pass the random numbers, so that tests can check the odds.
#pragma once

#include <span>
#include <string_view>

#include "game/data/config/ShopTables.h"

namespace game::ChestRolls {

// Returns the index of the first entry at which the running sum of the weights exceeds `roll`, else 0.
size_t Pick(std::span<const float> weights, float roll);

// Returns the ID of the chest that a hunt drops, or 0 if `chestDrop` is empty. It lists IDs and odds, such as
// "120101_0.6|120102_0.4". `roll` is from 1 to 100.
int Drop(std::string_view chestDrop, int roll);

// ---- Rifle pieces, by quality: green, blue, and all others. Each "card" is one piece of a rifle ----
enum class Pool { Green, Blue, Other };
struct Cards {
    int drawn = 0;           // pieces of random qualities
    int blue = 0, other = 0; // additional pieces of these qualities
};
// `tierBonus`: share of additional pieces for the player's tier; 0.1 = 10 %.
Cards CardsOf(const HuntingChest& chest, float tierBonus);
Pool PoolOf(const HuntingChest& chest, int roll); // `roll`: 1 to 100

int BulletClass(const HuntingChest& chest, float roll); // `roll`: 0 to 1

// ---- Money; `factor` is a random factor that differs from 1 by at most `awardFloat` ----
int Gold(const HuntingChest& chest, float factor);
int Diamonds(const HuntingChest& chest, float factor); // rounds up

} // namespace game::ChestRolls
