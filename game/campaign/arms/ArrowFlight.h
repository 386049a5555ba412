// How a bow is drawn, and how its arrow falls. Guns have none of these numbers: then there is nothing to
// draw.
#pragma once

#include "game/data/config/ArsenalTables.h"

namespace game {

// Seconds until the string is fully drawn, and until letting go still takes the shot back.
float GetDrawFullTime(const WeaponData& bow);
float CancelTime(const WeaponData& bow);
inline float GetShotFullTime(const WeaponData& bow) {
    return GetDrawFullTime(bow);
}
inline float GetDrawSpeed(const WeaponData& bow) {
    return bow.drawSpeed_V;
}

enum class DrawStation { TooEarly = -1, Drawing, Full, Tires, LetGo };

struct ArrowFlight {
    DrawStation station{};
    float lengthD = 0; // metres that the string is drawn
    float weight = 0;  // the arrow falls by it
};
ArrowFlight GetArrowWeight(const WeaponData& bow, float secondsDrawn);
float GetMaxWeight(const WeaponData& bow); // fully drawn

} // namespace game
