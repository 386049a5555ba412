// What a developer starts, as steps of a script. Each is registered in a file beside this one:
//
//     battle NODE                     the proving mission, from this node on, as a battle for one
//     cut-scene SECONDS               the same mission, until its first scene has come so far
//     weather NAME                    over the yard: Rain01
//     shoot-can                       at the first can that still stands
//     fire-at UID                     at this person or animal
//     mission TIMES                   all of it in a row, by a hand that shoots at whatever is asked for
//     orders                          what it asks for, in the player's words
//     markers                         where the node's level puts what, drawn in its place
//     duel                            the same mission against the robot
//     ground NUMBER                   a duel on that hunting ground
//     rest SECONDS                    any battle is paused for so long
//     restart                         a duel begins anew, of a battle for one its node
//     mark                            marks over all that there is to hit
//     ruler WIND LESSON               the scope's scales; with LESSON 1 they ask for a line of theirs
//     open WINDOW                     any window, also those that no player opens
//     call HANDLER                    of the current window, as a button would that it doesn't have
//     fetch TAG                       the server's newest list, then all that has this tag
//     update                          the older way: a folder of content that is swapped whole
//     effect NAME                     on the hunter's picture, such as Bloom (see Effects.cpp)
//     tilt PITCH YAW                  the device is turned by so many degrees
//
// Steps for other guns stand in Arms.cpp.
#pragma once

#include "engine/program/Script.h"
#include "engine/scene/Transform.h"

namespace proving {

constexpr int kMission = 150101;

// Until the game has started, its lessons are over, and no window comes or goes.
engine::Routine Arrive(const engine::Script::Step& step);
// Through the scope of whatever the hunter carries.
engine::Routine FireAt(const engine::Script::Step& step, engine::Ref<engine::Transform> target);

} // namespace proving
