#include "game/campaign/arms/OlderScore.h"

#include <algorithm>

#include "game/data/config/WorldTables.h"

namespace game::older {

float CalcRing(const HuntingPrey& prey, std::span<const RingCenter> centers, Vector3 point) {
    if (centers.empty()) return 0;
    const RingCenter& center = *std::ranges::min_element(
        centers, {}, [point](const RingCenter& each) { return glm::distance(each.Position, point); });
    const bool isBrain = center.PartType == E_BodyPort::Brain;
    const float floor = isBrain ? prey.BrainFloor : prey.HeartFloor;
    const float unit = isBrain ? prey.BrainScore : prey.HeartScore;
    if (unit <= 0) return 0;
    return std::clamp(10 - (glm::distance(center.Position, point) - floor) / unit, 0.f, 10.f);
}

float GetDamagePrecent(E_BodyPort part, const HuntingPrey& prey) {
    switch (part) {
    case E_BodyPort::None: return 0;
    case E_BodyPort::Head:
    case E_BodyPort::Heart: return prey.k3;
    case E_BodyPort::Lung: return prey.k2;
    default: return prey.k1;
    }
}

Score CalcScore(const HuntingPrey& prey, int fired, float averageRing, const ShotPower& power) {
    return {prey.KillScore * (1 - prey.KillScoreK * static_cast<float>(fired - 1)) * (power.KillBonus + 1),
            static_cast<float>(prey.UnitScore) * averageRing * (power.ScoreAdd + 1)};
}

} // namespace game::older
