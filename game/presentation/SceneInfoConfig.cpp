#include "game/presentation/SceneInfoConfig.h"

namespace game {

REGISTER_COMPONENT(SceneInfoConfig)

} // namespace game
