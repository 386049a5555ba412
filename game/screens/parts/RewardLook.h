// How something that the player gets looks in a list, whichever window the list is in.
#pragma once

#include <string>

#include "game/progression/chests/HunterChestInfo.h"

namespace game {

struct RewardLook {
    enum Kind { Gold, Diamonds, Tokens, Rifle, Bullet } kind;
    std::string name;   // in the player's language
    std::string amount; // "+640", "X12"; what is only offered tells the bare number
    std::string picture;
    int grade = 1;     // of its tag
    std::string cards; // a rifle comes in pieces: one or several, in the colour of its class
    std::string box;   // bullets lie in it where they are offered, or come with a code

    static RewardLook Of(const HunterChestInfo& reward);
};

} // namespace game
