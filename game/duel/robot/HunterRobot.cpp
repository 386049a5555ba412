#include "engine/base/Random.h"
#include "game/battle/HuntRecords.h"

namespace game {

void HunterRobot::RandomFriendlyNum() {
    const int mood = Random::IntInclusive(-100, 100);
    FriendlyNum = mood <= -70   ? E_AIFriendly::VeryUnfriendly
                  : mood <= -20 ? E_AIFriendly::Unfriendly
                  : mood <= 20  ? E_AIFriendly::Common
                  : mood <= 70  ? E_AIFriendly::GenerallyFriendly
                                : E_AIFriendly::Friendly;
}

} // namespace game
