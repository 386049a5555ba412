// Plays a cut scene by its name, a template below "CutScene/", on the battle's stage:
//
//     Ref<AnimatorObject> scene = CutScene::Play("Closing", [] { … }); // once, when it is over or skipped
//     scene->Stop();                                                   // takes its last picture away
//     co_await CutScene::Watch("Arrival");                             // or all of that in a routine
//
// A button skips it meanwhile. Its last picture stands until it is taken away or the ground goes. The camera
// below its root draws before the hunter's eyes.
#pragma once

#include <functional>
#include <string>

#include "engine/frame/Routine.h"
#include "game/campaign/scenery/AnimatorObject.h"

namespace game::CutScene {

// None, with a log line, where there is no such scene or no stage: then it is over at once.
Ref<AnimatorObject> Play(const std::string& name, std::function<void()> done = nullptr);
Routine Watch(std::string name);

} // namespace game::CutScene
