// The sounds of a hunting ground: footsteps, and the echo of a shot. Sits on the ground's terrain.
#pragma once

#include <memory>
#include <string>

#include "engine/audio/SoundClip.h"
#include "game/core/SceneSingleton.h"

namespace game {

class GroundSounds : public SceneSingleton<GroundSounds> { // `Instance` is null outside hunting grounds
  public:
    // The part of a footstep's name that stands for the surface: "Grass" in "Step_Grass_Heavy_1".
    std::string land, water;
    std::shared_ptr<SoundClip> echo;

    REFLECT(GroundSounds, Component, land, water, echo)
};

} // namespace game
