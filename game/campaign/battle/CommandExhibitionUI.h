// What the chosen mission will ask for, before it begins.
#pragma once

namespace game {

void SwitchToCommandExhibitionUI(); // opens in a moment; until then no touch counts

} // namespace game
