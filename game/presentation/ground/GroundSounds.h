// What a hunting ground sounds like: underfoot, and when it answers a shot. It stands on the ground's land.
#pragma once

#include <memory>
#include <string>

#include "engine/audio/SoundClip.h"
#include "game/core/SceneSingleton.h"

namespace game {

class GroundSounds : public SceneSingleton<GroundSounds> { // none where nobody hunts
  public:
    std::string land, water; // as steps there are called: "Grass" for "Step_Grass_Heavy_1"
    std::shared_ptr<SoundClip> echo;

    REFLECT(GroundSounds, Component, land, water, echo)
};

} // namespace game
