// A ground's score as the player reads it: on its card, before a match and after it.
#pragma once

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

struct HuntingGround;

// What a win and a loss would change there, and how much of the ground's greatest score the player has.
// Where a loss takes nothing, its line isn't shown.
void ShowGroundScore(const HuntingGround& ground, const Ref<Text>& win, const Ref<Text>& loss,
                     const Ref<Text>& score);

} // namespace game
