// Shows the player's score on a ground: on the ground's card, before a match and after it.
#pragma once

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

struct HuntingGround;

// Writes what a win and a loss would change, and the player's score out of the ground's maximum. Hides the
// line of the loss if a loss costs nothing.
void ShowGroundScore(const HuntingGround& ground, const Ref<Text>& winText, const Ref<Text>& lossText,
                     const Ref<Text>& scoreText);

} // namespace game
