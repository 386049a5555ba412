// Makes the engine's names available in the game's namespace.
#pragma once

namespace engine {}

namespace game {
using namespace engine; // if both define a name, the game's is used
}
