#include "game/campaign/arms/view/WeaponPieces.h"

#include "game/campaign/CampaignEvents.h"
#include "game/core/EventCenter.h"

namespace game {

REGISTER_COMPONENT(WeaponFireEffect)
REGISTER_COMPONENT(UpdateBonesRotation)
REGISTER_COMPONENT(UIWeaponPartTwinkleObj)
REGISTER_COMPONENT(WeaponRotateAndPosition)
REGISTER_COMPONENT(Weapon3DShow)

void WeaponFireEffect::OnCreated() {
    EventCenter::GetEvent(ConstKey::Event_PlayerShot)->Register(this, &WeaponFireEffect::OnFire);
}
void WeaponFireEffect::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_PlayerShot)->Unregister(this, &WeaponFireEffect::OnFire);
}
void WeaponFireEffect::OnFire() {
    for (const auto& each : object->AllBelow<ParticleSystem>(true)) each->Play();
}

} // namespace game
