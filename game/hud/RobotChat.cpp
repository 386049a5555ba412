#include "game/hud/RobotChat.h"

#include <vector>

#include "engine/base/Random.h"

namespace game {

namespace {

const ChatLine kSunglasses{"emojiicon_1", {}}, kScorn{"emojiicon_2", {}}, kWow{"emojiicon_3", {}},
    kCry{"emojiicon_4", {}}, kThumb{"emojiicon_5", {}};
const ChatLine kWellShot{{}, "hunt_267"}, kGoodLuck{{}, "hunt_268"}, kThanks{{}, "hunt_269"},
    kNicelyDone{{}, "hunt_270"};

using Mood = std::optional<E_AIChatType>;
constexpr Mood None, Provoke = E_AIChatType::Provoke, Good = E_AIChatType::Good, Anger = E_AIChatType::Anger,
                     Encourage = E_AIChatType::Encourage;

// The rival's mood after each event. `kMoods` has a row for each `E_AIFriendly`. Only very good and very
// bad shots get a comment.
struct Moods {
    Mood playersGoodShot, playersBadShot, ownGoodShot, ownBadShot;
    Mood playerNotBehind, playerBehind, playerNotLost, playerLost;
};
constexpr Moods kMoods[] = {
    {Good, None, Good, None, Encourage, Good, Encourage, Good},
    {None, None, Good, None, None, None, None, Good},
    {None, None, Encourage, Encourage, Anger, Encourage, Anger, Encourage},
    {Provoke, Anger, None, None, None, Provoke, None, None},
    {Provoke, Anger, Anger, Provoke, Provoke, Provoke, Provoke, Provoke},
};

} // namespace

std::optional<ChatLine> ChatLine::Of(E_ChatIcon icon) {
    static const ChatLine kLines[] = {kSunglasses, kScorn,    kWow,    kCry,       kThumb,
                                      kWellShot,   kGoodLuck, kThanks, kNicelyDone};
    size_t iconIndex = static_cast<size_t>(icon);
    return iconIndex < std::size(kLines) ? std::optional(kLines[iconIndex]) : std::nullopt;
}

Mood RobotChat::Mood(E_AIFriendly friendliness, const Moment& moment) {
    size_t friendlinessIndex = static_cast<size_t>(friendliness);
    if (friendlinessIndex >= std::size(kMoods)) return None;
    const Moods& moods = kMoods[friendlinessIndex];
    switch (moment.reason) {
    case E_AIChatState::Ring:
        if (moment.ring > 9) return moment.isPlayerTurn ? moods.playersGoodShot : moods.ownGoodShot;
        if (moment.ring < 6) return moment.isPlayerTurn ? moods.playersBadShot : moods.ownBadShot;
        return None;
    case E_AIChatState::RoundScore: return moment.isPlayerBehind ? moods.playerBehind : moods.playerNotBehind;
    case E_AIChatState::AllRoundScore: return moment.hasPlayerLost ? moods.playerLost : moods.playerNotLost;
    case E_AIChatState::RandomNum: return None;
    }
    return None;
}

Mood RobotChat::DiceMood(E_AIFriendly friendliness, bool isRobotFirst) {
    if (friendliness != E_AIFriendly::Friendly && friendliness != E_AIFriendly::VeryUnfriendly) return None;
    return isRobotFirst ? E_AIChatType::Happy : E_AIChatType::Disappointment;
}

ChatLine RobotChat::Says(E_AIChatType mood, bool playerShootsAgain) {
    static const std::vector<ChatLine> kLines[] = {
        {kScorn, kCry},                    // Disappointment
        {kSunglasses, kThanks},            // Happy
        {kSunglasses, kWellShot, kThanks}, // Provoke
        {kThumb, kWellShot, kWow},         // Good
        {kScorn, kGoodLuck},               // Anger
        {kThumb, kWellShot, kGoodLuck},    // Encourage
    };
    std::vector<ChatLine> lines = kLines[static_cast<size_t>(mood)];
    if (!playerShootsAgain) // no "Good luck" for a player who has no more shots
        std::erase_if(lines, [](const ChatLine& line) { return line.phrase == kGoodLuck.phrase; });
    return Random::Pick(lines);
}

} // namespace game
