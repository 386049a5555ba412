// The end of an account: on the game server first, then of all that this device knows of the player.
#pragma once

namespace game {

// Whoever calls it has asked the player. If the server refuses, everything stays. Afterwards the closing
// notice ends the game.
void DeleteAccount();

} // namespace game
