// Script steps for parts of the game that players can't reach. Each is registered in a file of this folder:
//
//     battle NODE         starts the proving mission at this node, as a single-player battle
//     cut-scene SECONDS   plays the first cut scene of the proving mission up to this second
//     weather NAME        changes the weather, for example to Rain01
//     shoot-can           shoots at the first can that still stands
//     fire-at UID         shoots at this person or animal
//     mission TIMES       plays the whole proving mission TIMES times in a row
//     orders              opens the window that lists the proving mission's tasks
//     markers             draws a marker wherever the node's level places something
//     duel                starts the proving mission as a duel against the rival
//     ground NUMBER       starts a duel on this hunting ground
//     rest SECONDS        pauses a battle of any kind
//     restart             restarts a duel, or the current node of a single-player battle
//     mark                puts marks over all targets
//     ruler WIND LESSON   shows the scope's scales; WIND below 0 = to the left, LESSON 1 = as in tutorials
//     open WINDOW         opens any window
//     call HANDLER        calls a handler of the current window
//     fetch TAG           downloads the server's newest list of files, then all files with this tag
//     update              updates the content in the older way, which replaces its whole folder
//     effect NAME         applies an image effect, such as Bloom (see Effects.cpp)
//     tilt PITCH YAW      tilts the device by these degrees
//
// Steps for other guns are in Arms.cpp.
#pragma once

#include "engine/program/Script.h"
#include "engine/scene/Transform.h"

namespace proving {

constexpr int kProvingMissionID = 150101;

// Ends the last battle and the tutorial. Returns when the game has started and no window is opening or
// closing.
engine::Routine EndBattleAndTutorial(const engine::Script::Step& step);
// Shoots at the target, through the scope of the hunter's gun.
engine::Routine FireAt(const engine::Script::Step& step, engine::Ref<engine::Transform> target);

} // namespace proving
