// The hunters that a player can be. There is one, who comes into the scene with the hunt.
#pragma once

namespace game {

class RoleSystem {};

} // namespace game
