// Notices that wait until the player is back on the main screen.
#pragma once

#include <functional>
#include <string>

namespace game {

// Returns whether the main screen, or a new player's welcome screen, is open with nothing in front of it.
bool IsMainScreenFree();
// Shows a notice as soon as `IsMainScreenFree`. `words` is called only then, because the game's texts may not
// be loaded yet. If it returns an empty text, nothing is shown.
void TellOnMainScreen(std::function<std::string()> words);
// Returns a line to append to such a notice, like "\nGold +900". Empty if `count` is 0. `what` is a text key.
std::string SumLine(const char* what, int count);

} // namespace game
