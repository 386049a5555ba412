// Shows the tasks of the chosen mission before it begins.
#pragma once

namespace game {

void SwitchToCommandExhibitionUI(); // opens the window after a moment; ignores touches until then

} // namespace game
