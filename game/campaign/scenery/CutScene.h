// Plays a cut scene in a battle. The name is that of a template below "CutScene/":
//
//     Ref<AnimatorObject> scene = CutScene::Play("Closing", [] { … }); // once, when it is over or skipped
//     scene->Stop();                                                   // removes its last picture
//     co_await CutScene::Watch("Arrival");                             // or all of that in a routine
//
// A button lets the player skip the scene. Its last picture stays until `Stop`, or until the ground is
// destroyed. The camera below its root draws over the hunter's view.
#pragma once

#include <functional>
#include <string>

#include "engine/frame/Routine.h"
#include "game/campaign/scenery/AnimatorObject.h"

namespace game::CutScene {

// If there is no such scene or no battle, logs an error, calls `onOver` at once and returns null.
Ref<AnimatorObject> Play(const std::string& name, std::function<void()> onOver = nullptr);
Routine Watch(std::string name);

} // namespace game::CutScene
