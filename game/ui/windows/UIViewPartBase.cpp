#include "game/ui/windows/UIViewPartBase.h"

#include "engine/scene/SceneObject.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

void UIViewPartBase::OnCreated() {
    if (Ref<UIViewBase> view = object->NearestAbove<UIViewBase>()) view->RegistPart(this);
}

void UIViewPartBase::OnDestroyed() {
    if (Ref<UIViewBase> view = object->NearestAbove<UIViewBase>()) view->UnRegistPart(this);
}

} // namespace game
