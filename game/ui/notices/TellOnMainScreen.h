// Notes for when nothing goes on.
#pragma once

#include <functional>
#include <string>

namespace game {

// The main screen is open with nothing before it, or the one that greets a new player.
bool IsMainScreenFree();
// A note that waits until then. Its words are asked for as it is shown: the game's texts may not be there
// yet. Without any there is no note.
void TellOnMainScreen(std::function<std::string()> words);
// A line of such a note: "Gold +900", or nothing for 0.
std::string SumLine(const char* what, int count);

} // namespace game
