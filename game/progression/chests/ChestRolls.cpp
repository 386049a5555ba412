#include "game/progression/chests/ChestRolls.h"

#include <cmath>
#include <vector>

#include "engine/base/Math.h"
#include "game/core/Util.h"

namespace game::ChestRolls {

size_t Pick(std::span<const float> weights, float roll) {
    float sum = 0;
    for (size_t i = 0; i < weights.size(); ++i)
        if ((sum += weights[i]) > roll) return i;
    return 0;
}

int Drop(std::string_view chestDrop, int roll) {
    if (chestDrop.empty()) return 0;
    std::vector<int> chestIds;
    std::vector<float> weights;
    for (std::string_view entry : Util::Split(chestDrop, '|')) {
        std::vector<std::string_view> idAndOdds = Util::Split(entry, '_');
        chestIds.push_back(Util::ToInt(idAndOdds[0]));
        weights.push_back(idAndOdds.size() > 1 ? std::trunc(Util::ToFloat(idAndOdds[1]) * 100) : 0);
    }
    return chestIds[Pick(weights, static_cast<float>(roll))];
}

Cards CardsOf(const HuntingChest& chest, float tierBonus) {
    auto scaledCount = [factor = 1 + tierBonus](int cardCount) {
        return static_cast<int>(RoundHalfEven(factor * static_cast<float>(cardCount)));
    };
    return {scaledCount(chest.pondCards1), scaledCount(chest.pondCards2), scaledCount(chest.pondCards3)};
}

Pool PoolOf(const HuntingChest& chest, int roll) {
    const float greenPercent = chest.cardProp1 * 100, bluePercent = chest.cardProp2 * 100;
    if (roll <= static_cast<int>(greenPercent)) return Pool::Green;
    return roll <= static_cast<int>(greenPercent + bluePercent) ? Pool::Blue : Pool::Other;
}

int BulletClass(const HuntingChest& chest, float roll) {
    constexpr int kLowestClass = 2;
    int bulletClass = kLowestClass;
    for (float odds : {chest.bulletProp1, chest.bulletProp2, chest.bulletProp3}) {
        if (odds >= roll) return bulletClass;
        roll -= odds;
        ++bulletClass;
    }
    return kLowestClass;
}

int Gold(const HuntingChest& chest, float factor) {
    return static_cast<int>(RoundHalfEven(factor * static_cast<float>(chest.gold)));
}
int Diamonds(const HuntingChest& chest, float factor) {
    return static_cast<int>(std::ceil(factor * static_cast<float>(chest.diamond)));
}

} // namespace game::ChestRolls
