#include "game/hud/aim/FreePlace.h"

#include <algorithm>
#include <limits>

namespace game {

constexpr float kGap = 12;

static bool IsFree(const Rect& candidate, const std::vector<Rect>& obstacles, const Rect& area) {
    return glm::all(glm::greaterThanEqual(candidate.Min(), area.Min())) &&
           glm::all(glm::lessThanEqual(candidate.Max(), area.Max())) &&
           std::ranges::none_of(obstacles, [&](const Rect& obstacle) {
               const Rect overlap = candidate.Common(obstacle);
               return overlap.width * overlap.height > 0;
           });
}

// On each axis, the nearest free place is either the preferred one, or right beside an obstacle.
Rect FreePlace(const Rect& preferred, const std::vector<Rect>& obstacles, const Rect& area) {
    std::vector<Vector2> corners{preferred.Min()};
    for (const Rect& obstacle : obstacles) {
        corners.push_back(obstacle.Min() - preferred.Size() - kGap);
        corners.push_back(obstacle.Max() + kGap);
    }
    Rect nearestFree = preferred;
    float minDistance = std::numeric_limits<float>::max();
    for (const Vector2& xCorner : corners)
        for (const Vector2& yCorner : corners) {
            const Rect candidate{xCorner.x, yCorner.y, preferred.width, preferred.height};
            const float distance = glm::distance(candidate.Min(), preferred.Min());
            if (distance >= minDistance || !IsFree(candidate, obstacles, area)) continue;
            nearestFree = candidate;
            minDistance = distance;
        }
    return nearestFree;
}

} // namespace game
