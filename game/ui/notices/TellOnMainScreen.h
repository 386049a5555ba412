// Notices that wait until the player is back on the main screen.
#pragma once

#include <functional>
#include <string>

namespace game {

// Returns whether the main screen, or a new player's welcome screen, is open with nothing in front of it.
bool IsMainScreenFree();
// Shows a notice as soon as `IsMainScreenFree`. `makeText` is called only then, because the game's texts may
// not be loaded yet. If it returns an empty text, nothing is shown.
void TellOnMainScreen(std::function<std::string()> makeText);
// Returns a line to append to such a notice, like "\nGold +900". Empty if `count` is 0. `textKey` names what
// is counted.
std::string SumLine(const char* textKey, int count);

} // namespace game
