// What a window is opened with when no game leads there: something of each kind that it can show.
#pragma once

#include "game/core/WinName.h"
#include "game/ui/windows/WinArgs.h"

namespace proving {

game::WinArgs ArgumentsOf(game::WinName window);

} // namespace proving
