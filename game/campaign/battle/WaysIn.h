// Starts a duel from anywhere: without the card on the main screen, and without a fee.
//
//     EnterBattle(10001); // if it can't start, the log or a notice says why
#pragma once

namespace game {

struct HuntingGround;

void EnterBattle(); // the mission for testing everything
void EnterBattle(int missionID);
void EnterBattle(const HuntingGround& ground); // a random level of the ground
void GuidUIEnterBattle(int missionID);         // after a moment, behind the loading screen
void UIEnterBattle();                          // closes the current window, then calls `EnterBattle()`

} // namespace game
