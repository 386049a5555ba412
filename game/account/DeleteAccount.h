// Deletes the player's account: first on the game server, then all data about the player on this device.
#pragma once

namespace game {

// Ask the player before you call it. If the server refuses, nothing is deleted. Otherwise a notice appears at
// the end, which closes the game.
void DeleteAccount();

} // namespace game
