// Pictures that come from the package while a window is open.
#pragma once

#include <string>

#include "engine/frame/Routine.h"
#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

// Puts the picture "UI/…" in its place when it is loaded; of several, the one that was asked for last. An
// empty path hides the place.
void ShowPicture(Ref<Image> place, const std::string& path);

// Gets a window's large pictures ready, one a frame, also those that are still hidden: the game doesn't pause
// when they come.
Routine MeetPictures(Ref<SceneObject> window);

} // namespace game
