// Into a duel from anywhere, without the main screen's card. No fee is asked for.
//
//     EnterBattle(10001); // the log, or a notice, says why it can't be
#pragma once

namespace game {

struct HuntingGround;

void EnterBattle(); // the mission that tries everything
void EnterBattle(int missionID);
void EnterBattle(const HuntingGround& ground); // any of those it leads to
void GuidUIEnterBattle(int missionID);         // a moment later, behind the loading screen
void UIEnterBattle();                          // the first one, in place of the window that is open

} // namespace game
