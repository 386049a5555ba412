// Deletes the player's account: first on the game server, then all that this device knows of the player.
#pragma once

namespace game {

// Ask the player before you call it. If the server refuses, nothing is deleted. Otherwise a notice appears at
// the end, which closes the game.
void DeleteAccount();

} // namespace game
