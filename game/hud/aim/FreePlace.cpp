#include "game/hud/aim/FreePlace.h"

#include <algorithm>
#include <limits>

namespace game {

constexpr float kGap = 12;

static bool IsFree(const Rect& place, const std::vector<Rect>& others, const Rect& room) {
    return glm::all(glm::greaterThanEqual(place.Min(), room.Min())) &&
           glm::all(glm::lessThanEqual(place.Max(), room.Max())) &&
           std::ranges::none_of(others, [&](const Rect& other) {
               const Rect covered = place.Common(other);
               return covered.width * covered.height > 0;
           });
}

// On each axis, the nearest free place is either the wanted one, or right beside one of the others.
Rect FreePlace(const Rect& wanted, const std::vector<Rect>& others, const Rect& room) {
    std::vector<Vector2> corners{wanted.Min()};
    for (const Rect& other : others) {
        corners.push_back(other.Min() - wanted.Size() - kGap);
        corners.push_back(other.Max() + kGap);
    }
    Rect best = wanted;
    float nearest = std::numeric_limits<float>::max();
    for (const Vector2& across : corners)
        for (const Vector2& up : corners) {
            const Rect place{across.x, up.y, wanted.width, wanted.height};
            const float distance = glm::distance(place.Min(), wanted.Min());
            if (distance >= nearest || !IsFree(place, others, room)) continue;
            best = place;
            nearest = distance;
        }
    return best;
}

} // namespace game
