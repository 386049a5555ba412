// Chooses what the rival says about a shot, a turn, the match or the dice. This depends on how friendly the
// rival is. Often it says nothing.
#pragma once

#include <optional>
#include <string>

#include "game/battle/HuntRecords.h"

namespace game {

REFLECT_ENUM(E_AIChatType, Disappointment, Happy, Provoke, Good, Anger, Encourage)
REFLECT_ENUM(E_ChatIcon, Sunglasses, Scorn, Wow, Cry, Good, NiceShot, GoodLuck, Thanks, NiceWork)

// A message: either an emoji or a phrase.
struct ChatLine {
    std::string emoji, phrase; // a picture's name; a text's key
    static std::optional<ChatLine> Of(E_ChatIcon icon);
};

struct RobotChat {
    // What the rival may comment on. Has the arguments of `Event_Chat`.
    struct Moment {
        E_AIChatState reason{};
        bool isPlayerTurn = false;
        float ring = 0; // of the shot
        bool isPlayerBehind = false, hasPlayerLost = false;
    };
    static std::optional<E_AIChatType> Mood(E_AIFriendly friendliness, const Moment& moment);
    // Only the friendliest and the least friendly rival comment on the dice.
    static std::optional<E_AIChatType> DiceMood(E_AIFriendly friendliness, bool isRobotFirst);
    static ChatLine Says(E_AIChatType mood, bool playerShootsAgain); // picks one of several lines
};

} // namespace game
