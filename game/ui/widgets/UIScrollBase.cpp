#include "game/ui/widgets/UIScrollBase.h"

namespace game {
REGISTER_COMPONENT(UIScrollBase)
}
