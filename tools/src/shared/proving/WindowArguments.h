// Sample arguments for windows that are opened directly, with something of each kind that the window can
// show.
#pragma once

#include "game/core/WinName.h"
#include "game/ui/windows/WinArgs.h"

namespace proving {

game::WinArgs ArgumentsOf(game::WinName window);

} // namespace proving
