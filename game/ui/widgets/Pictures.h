// Pictures that come from the package while a window is open.
#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

// Puts the picture "UI/…" in its place when it is loaded; of several, the one that was asked for last. An
// empty path hides the place.
void ShowPicture(Ref<Image> place, const std::string& path);

} // namespace game
