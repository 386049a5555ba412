// The name, amount and pictures of a reward, for all windows that show rewards.
#pragma once

#include <string>

#include "game/progression/chests/HunterChestInfo.h"

namespace game {

struct RewardLook {
    enum Kind { Gold, Diamonds, Tokens, Rifle, Bullet } kind;
    std::string name;   // in the player's language
    std::string amount; // "+640", "X12"; offers show only the number
    std::string picture;
    int grade = 1;                // the reward's class, 1 to 6; sets the colour of its tag
    std::string pieceIcon;        // picture for one or several pieces of a rifle, in the colour of its class
    std::string bulletBoxPicture; // picture of a box of bullets, for offers and redeemed codes

    static RewardLook Of(const HunterChestInfo& reward);
};

} // namespace game
