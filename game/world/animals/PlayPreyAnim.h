// Hears what a route tells the animal on it: "128|1.35|Walk" is wolf 128, at that speed. It stands on the
// node "SignalReceiver" of each route and knows how the route is hunted.
#pragma once

#include <string>

#include "game/world/animals/HuntAITransform.h"

namespace game {

class PlayPreyAnim : public Component {
  public:
    int CurPreyId = -1;      // who runs here
    Ref<HuntAITransform> ai; // its looks
    float RoundTime = 0;     // seconds of a turn
    bool IsTestMode = false; // to look at a route: who stands first beside this obeys, whatever the number
    float AimValue = 0, AimValueMin = 0, AimValueMax = 0; // the scope's field of view, in degrees

    void ReadPath(); // the four above; who looks for a route by `RouteNamed` needn't ask

    void PlayAnim(const std::string& signal);

    REFLECT(PlayPreyAnim, Component, IsTestMode, PlayAnim)
};

} // namespace game
