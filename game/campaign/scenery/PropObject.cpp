#include "game/campaign/scenery/PropObject.h"

#include "game/campaign/CampaignEvents.h"
#include "game/campaign/people/HumanBase.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"

namespace game {

REGISTER_COMPONENT(PropObject)
REGISTER_COMPONENT(IgnoreChangeMeshColor)
REGISTER_COMPONENT(Ore)
REGISTER_COMPONENT(ProspectingInstrument)

void Ore::OnStarted() {
    Ref<SphereCollider> sphere = Get<SphereCollider>();
    if (!sphere || Parameter1.empty()) return;
    sphere->radius = Radius = Util::ToFloat(Parameter1);
    sphere->Touch();
}

void Ore::SetSignalVisible(Collider& collider, bool isVisible) {
    if (Ref<ProspectingInstrument> instrument = collider.Get<ProspectingInstrument>())
        instrument->Eff->SetActive(isVisible);
}

void ProspectingInstrument::OnStarted() {
    EventCenter::GetEvent(ConstKey::Event_AiBeHurt)->Register(this, &ProspectingInstrument::OnAiBeHurt);
}
void ProspectingInstrument::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_AiBeHurt)->Unregister(this, &ProspectingInstrument::OnAiBeHurt);
}
void ProspectingInstrument::OnAiBeHurt(Ref<IHitObject>, Ref<AIBase> ai, Ref<IAttackObject>) {
    if (ai && goods && goods->owner == ai) Eff->SetActive(false);
}

} // namespace game
