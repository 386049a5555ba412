#include "game/campaign/arms/ArrowFlight.h"

namespace game {

static float RatioOrZero(float dividend, float divisor) {
    return divisor == 0 ? 0 : dividend / divisor;
}

static float DropStrength(const WeaponData& bow, float drawnFraction) {
    return RatioOrZero(bow.arrowRealSpeed * (2 * bow.max_height * bow.arrowRealSpeed),
                       drawnFraction * drawnFraction * bow.max_distance * bow.max_distance);
}

float GetDrawFullTime(const WeaponData& bow) {
    return RatioOrZero(bow.drawMaxLength - bow.drawLength_D0, bow.drawSpeed_V);
}

float CancelTime(const WeaponData& bow) {
    return GetDrawFullTime(bow) * bow.drawLengthPercent;
}

float GetMaxWeight(const WeaponData& bow) {
    return DropStrength(bow, 1);
}

ArrowFlight GetArrowWeight(const WeaponData& bow, float secondsDrawn) {
    const float drawnLength = bow.drawLength_D0 + bow.drawSpeed_V * secondsDrawn;
    if (drawnLength < bow.drawMaxLength)
        return {secondsDrawn < CancelTime(bow) ? DrawStation::TooEarly : DrawStation::Drawing, drawnLength,
                DropStrength(bow, drawnLength / bow.drawMaxLength)};
    const float secondsAtFullDraw = RatioOrZero(drawnLength - bow.drawMaxLength, bow.drawSpeed_V);
    if (secondsAtFullDraw < bow.abortArcheryTime - bow.accumulatingTime)
        return {DrawStation::Full, bow.drawMaxLength, 0};
    return {secondsAtFullDraw < bow.abortArcheryTime ? DrawStation::Tires : DrawStation::LetGo,
            bow.drawMaxLength, GetMaxWeight(bow)};
}

} // namespace game
