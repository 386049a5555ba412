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
    if (Ref<Renderer> renderer = object->FirstBelow<Renderer>()) renderer->OwnMaterial()->SetTint(color);
}

void AIGoods::OnUpdate() {
    if (Type != PartType::Back || !owner || !animator) return;
    const AiController* ctrl = owner->Ctrl();
    if (!ctrl || !ctrl->AnimCtrl) return;
    const AnimController::State& ownerClipState = ctrl->AnimCtrl->currentPlayingState();
    animator->SetEnabled(ownerClipState != nullptr);
    if (!ownerClipState) return;
    const std::string& clipFullName = ctrl->AnimCtrl->IsPlayingAnimFullName();
    animator->Play(clipFullName.substr(clipFullName.rfind('.') + 1), ownerClipState->NormalizedTime());
}

} // namespace game
