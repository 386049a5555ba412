#include "game/campaign/people/AIGoods.h"

#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/Tinder.h"

namespace game {

REGISTER_COMPONENT(AIGoods)
REGISTER_COMPONENT(AICamera)
REGISTER_COMPONENT(Tinder)
REGISTER_COMPONENT(Butt)

void AIGoods::OnCreated() {
    animator = object->FirstBelow<StateMachine>();
}

void AIGoods::SetColor(Color color) {
    if (Ref<Renderer> first = object->FirstBelow<Renderer>()) first->OwnMaterial()->SetTint(color);
}

void AIGoods::OnUpdate() {
    if (Type != PartType::Back || !owner || !animator) return;
    const AiController* ctrl = owner->Ctrl();
    if (!ctrl || !ctrl->AnimCtrl) return;
    const AnimController::State& doing = ctrl->AnimCtrl->currentPlayingState();
    animator->SetEnabled(doing != nullptr);
    if (!doing) return;
    const std::string& name = ctrl->AnimCtrl->IsPlayingAnimFullName();
    animator->Play(name.substr(name.rfind('.') + 1), doing->NormalizedTime());
}

} // namespace game
