// All scenes of the game. A scene's path in the package is "Scene/" + name + "/" + name. Stored and authored
// files contain the numbers: never change them.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(SceneName, UIScene = 0, SceneKO = 9, PVP1 = 21, PVP1_bangwan = 23, Gamble = 30,
             Chapter_hell = 39, Chapter_heaven = 40, Chicago = 58, NewYork = 59, Los_Angeles = 60,
             Las_Vegas = 61, Miami = 62, PVP_NewYork = 63, SanFrancisco = 64, Hunt = 10001, Hunt02 = 10002,
             Hunt02_Winter = 10003, Hunt03 = 10004)

} // namespace game
