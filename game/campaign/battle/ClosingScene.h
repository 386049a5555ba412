// The scene that a won battle ends with, if its level wants one.
#pragma once

#include <string>

#include "engine/frame/Routine.h"

namespace game {

// Of that level; most end alike.
std::string GetKOTimelineName(int levelID);

// In the scene, below its object "Animator", until it is over. Without such a timeline it is over at once,
// and the log says so.
engine::Routine PlayTimeline(std::string name);

} // namespace game
