#include "game/hud/aim/FreePlace.h"

#include <algorithm>
#include <limits>

namespace game {

constexpr float kObstacleGap = 12; // canvas units

static bool IsFree(const Rect& candidate, const std::vector<Rect>& obstacles, const Rect& area) {
    return glm::all(glm::greaterThanEqual(candidate.Min(), area.Min())) &&
           glm::all(glm::lessThanEqual(candidate.Max(), area.Max())) &&
           std::ranges::none_of(obstacles, [&](const Rect& obstacle) {
               const Rect overlap = candidate.Common(obstacle);
               return overlap.width * overlap.height > 0;
           });
}

// On each axis, the nearest free place is either the preferred one, or right beside an obstacle.
Rect FreePlace(const Rect& preferredRect, const std::vector<Rect>& obstacles, const Rect& area) {
    std::vector<Vector2> candidateCorners{preferredRect.Min()};
    for (const Rect& obstacle : obstacles) {
        candidateCorners.push_back(obstacle.Min() - preferredRect.Size() - kObstacleGap);
        candidateCorners.push_back(obstacle.Max() + kObstacleGap);
    }
    Rect nearestFree = preferredRect;
    float minDistance = std::numeric_limits<float>::max();
    for (const Vector2& xCorner : candidateCorners)
        for (const Vector2& yCorner : candidateCorners) {
            const Rect candidate{xCorner.x, yCorner.y, preferredRect.width, preferredRect.height};
            const float distance = glm::distance(candidate.Min(), preferredRect.Min());
            if (distance >= minDistance || !IsFree(candidate, obstacles, area)) continue;
            nearestFree = candidate;
            minDistance = distance;
        }
    return nearestFree;
}

} // namespace game
