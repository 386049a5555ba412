#include "game/ui/UIScrollBase.h"

namespace game {
REGISTER_COMPONENT(UIScrollBase)
}
