// What the rival says to a shot, a turn, a match and the dice. It depends on how friendly he is, and not
// every moment is worth a word.
#pragma once

#include <optional>
#include <string>

#include "game/battle/HuntRecords.h"

namespace game {

REFLECT_ENUM(E_AIChatType, Disappointment, Happy, Provoke, Good, Anger, Encourage)
REFLECT_ENUM(E_ChatIcon, Sunglasses, Scorn, Wow, Cry, Good, NiceShot, GoodLuck, Thanks, NiceWork)

// A face or a phrase.
struct ChatLine {
    std::string emoji, phrase; // a picture's name; a text's key
    static std::optional<ChatLine> Of(E_ChatIcon icon);
};

struct RobotChat {
    // What moves him; all that "Event_Chat" tells.
    struct Moment {
        E_AIChatState state{};
        bool isPlayer = false;                     // whose turn it is
        float ring = 0;                            // of the shot
        bool roundScore = false, allScore = false; // the player is behind; has lost
    };
    static std::optional<E_AIChatType> Mood(E_AIFriendly friendly, const Moment& moment);
    // Only the warmest and the coldest rival care who shoots first.
    static std::optional<E_AIChatType> DiceMood(E_AIFriendly friendly, bool robotFirst);
    static ChatLine Says(E_AIChatType mood, bool playerShootsAgain); // one of several
};

} // namespace game
