#include "game/world/animals/Wound.h"

#include "engine/base/Random.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/player/PlayerSetting.h"
#include "game/presentation/effects/DecalSet.h"
#include "game/presentation/effects/EffectPlay.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

void ShowWound(const SceneObject& body, Ref<SceneObject> parent, const std::shared_ptr<Material>& decal,
               Vector3 point, Vector3 shotDirection) {
    // The view needs the wound even if the player has switched blood off.
    Ref<SceneObject> wound = Create("wound", parent);
    wound->transform->SetPosition(point);
    Hunt().HitLockPoint = wound->transform;
    if (PlayerSetting::playerSetting && !PlayerSetting::playerSetting->OpenBlood) return;

    auto* effects = Battle().effects;
    if (auto blood = effects ? effects->Play(EffectName::PenXue02, point, Vector3(0), parent) : nullptr) {
        blood->effect->transform->SetForward(-Normalized(shotDirection));
        blood->SetDispear(true);
    }
    // Projects the decal from the hunter's camera, so that it lands on the visible side.
    Ref<DecalSet> decals = body.FirstBelow<DecalSet>();
    Ref<PlayerCameraCtrl> cameras = PlayerCameraCtrl::Instance();
    if (decals && cameras && cameras->environCamera)
        decals->AddDecal(*cameras->environCamera->transform, point, decal, 0.05f,
                         static_cast<float>(Random::Int(0, 360)));
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Battle_Effect,
                                  "penxue" + std::to_string(Random::Int(1, 3)));
}

} // namespace game
