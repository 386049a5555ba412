// A note that waits until the main screen is open with nothing before it, or the one that greets a new
// player.
#pragma once

#include <functional>
#include <string>

namespace game {

// The words are asked for as it is shown: the game's texts may not be there yet. Without any there is no
// note.
void TellOnMainScreen(std::function<std::string()> words);
// A line of such a note: "Gold +900", or nothing for 0.
std::string SumLine(const char* what, int count);

} // namespace game
