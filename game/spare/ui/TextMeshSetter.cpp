#include "game/spare/ui/TextMeshSetter.h"

namespace game {
REGISTER_COMPONENT(TextMeshSetter)
}
