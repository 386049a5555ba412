#include "engine/ui/CanvasGroup.h"

namespace engine {
REGISTER_COMPONENT(CanvasGroup)
}
