// Receives the signals of a route and plays the animation they name: "128|1.35|Walk" makes the animal with ID
// 128 walk at that speed. Sits on the object "SignalReceiver" of each route. Also holds the route's values
// from the table HuntingPath.
#pragma once

#include <string>

#include "game/world/animals/HuntAITransform.h"

namespace game {

class PlayPreyAnim : public Component {
  public:
    int CurPreyId = -1;      // ID of the animal on this route
    Ref<HuntAITransform> ai; // its model
    float RoundTime = 0;     // length of a turn in seconds
    // For previewing a route: the first object beside this one obeys all signals, whatever their ID.
    bool IsTestMode = false;
    float AimValue = 0, AimValueMin = 0, AimValueMax = 0; // the scope's field of view in degrees

    void ReadPath(); // reads `RoundTime` and the aim values; called by `RouteNamed`

    void PlayAnim(const std::string& signal);

    REFLECT(PlayPreyAnim, Component, IsTestMode, PlayAnim)
};

} // namespace game
