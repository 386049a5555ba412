// For animals and people alike.
#pragma once

#include <string>

#include "engine/frame/Routine.h"
#include "engine/render/models/Mesh.h"
#include "game/core/Common.h"

namespace game {

class AIBase;

// After so many seconds it plays that clip of its own.
Routine WaitPlayAnim(Ref<AIBase> ai, float waitTime, std::string name);

// Tints a mesh where its UVs mark it as cloth: from 0.1 to 0.7 across. An invisible colour changes nothing.
void SetColorAndMeshUV(engine::Mesh& mesh, Color color);

} // namespace game
