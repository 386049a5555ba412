// Calculates how long a bow takes to draw, and how its arrow drops. Guns don't have these values in their
// data; their draw times are 0.
#pragma once

#include "game/data/config/ArsenalTables.h"

namespace game {

float GetDrawFullTime(const WeaponData& bow); // seconds until the string is fully drawn
float CancelTime(const WeaponData& bow);      // letting go within these seconds cancels the shot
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
    float weight = 0;  // how strongly the arrow drops; 0 at full draw, until the arms tire
};
ArrowFlight GetArrowWeight(const WeaponData& bow, float secondsDrawn);
float GetMaxWeight(const WeaponData& bow); // at full draw, when the arms tire

} // namespace game
