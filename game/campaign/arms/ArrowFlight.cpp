#include "game/campaign/arms/ArrowFlight.h"

namespace game {

static float Ratio(float value, float by) {
    return by == 0 ? 0 : value / by;
}

// `drawn`: share of the full length.
static float Weight(const WeaponData& bow, float drawn) {
    return Ratio(bow.arrowRealSpeed * (2 * bow.max_height * bow.arrowRealSpeed),
                 drawn * drawn * bow.max_distance * bow.max_distance);
}

float GetDrawFullTime(const WeaponData& bow) {
    return Ratio(bow.drawMaxLength - bow.drawLength_D0, bow.drawSpeed_V);
}

float CancelTime(const WeaponData& bow) {
    return GetDrawFullTime(bow) * bow.drawLengthPercent;
}

float GetMaxWeight(const WeaponData& bow) {
    return Weight(bow, 1);
}

ArrowFlight GetArrowWeight(const WeaponData& bow, float secondsDrawn) {
    const float length = bow.drawLength_D0 + bow.drawSpeed_V * secondsDrawn;
    if (length < bow.drawMaxLength)
        return {secondsDrawn < CancelTime(bow) ? DrawStation::TooEarly : DrawStation::Drawing, length,
                Weight(bow, length / bow.drawMaxLength)};
    const float held = Ratio(length - bow.drawMaxLength, bow.drawSpeed_V);
    if (held < bow.abortArcheryTime - bow.accumulatingTime) return {DrawStation::Full, bow.drawMaxLength, 0};
    return {held < bow.abortArcheryTime ? DrawStation::Tires : DrawStation::LetGo, bow.drawMaxLength,
            GetMaxWeight(bow)};
}

} // namespace game
