// The game speaks the engine's names without saying where they come from.
#pragma once

namespace engine {}

namespace game {
using namespace engine; // where both have a name, the game's own is meant
}
