#include "game/presentation/ground/GroundSounds.h"

namespace game {

REGISTER_COMPONENT(GroundSounds)

} // namespace game
