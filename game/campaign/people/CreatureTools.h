// Functions for both animals and people.
#pragma once

#include <string>

#include "engine/frame/Routine.h"
#include "engine/render/models/Mesh.h"
#include "game/core/Common.h"

namespace game {

class AIBase;

// After `waitTime` seconds, plays a clip of the animal or person.
Routine WaitPlayAnim(Ref<AIBase> ai, float waitTime, std::string clipName);

// Tints the cloth of a mesh, which has U coordinates from 0.1 to 0.7. Does nothing if the colour is
// transparent.
void SetColorAndMeshUV(Mesh& mesh, Color color);

} // namespace game
