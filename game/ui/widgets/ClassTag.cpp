#include "game/ui/widgets/ClassTag.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"

namespace game {

REGISTER_COMPONENT(ClassTag)

void ClassTag::Show(int grade) {
    if (grade < 1 || grade > static_cast<int>(colours.size())) return;
    Get<Image>()->color = colours[static_cast<size_t>(grade - 1)];
    Ref<SceneObject> bars = object->Parent()->Child("Class");
    for (int i = 0; bars && i < bars->ChildCount(); ++i) bars->Child(std::to_string(i))->SetActive(i < grade);
}

} // namespace game
