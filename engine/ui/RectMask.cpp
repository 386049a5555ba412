#include "engine/ui/RectMask.h"

namespace engine {
REGISTER_COMPONENT(RectMask)
}
