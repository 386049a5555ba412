#include "game/ui/widgets/TextMeshSetter.h"

namespace game {
REGISTER_COMPONENT(TextMeshSetter)
}
