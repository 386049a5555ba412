#include "game/presentation/light/SceneInfoConfig.h"

namespace game {

REGISTER_COMPONENT(SceneInfoConfig)

} // namespace game
