// How a rifle looks and sounds: the mounts for its parts, the clips of the hands that hold it, its sounds. It
// stands at the top of every rifle's template.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/audio/SoundClip.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"
#include "game/player/weapons/WeaponProperty.h"

namespace game {

REFLECT_ENUM(E_GunPart, Default, Clip, Silencer, Sight, Ammunition)

// What the hands do with the rifle, at the role's `roleClipPlayer`.
struct FirstGunAnim {
    std::shared_ptr<AnimationClip> FP_Open, FP_Close; // to the eye, and back
    std::shared_ptr<AnimationClip> FP_Idle, FP_Idle_Up, FP_Idle_Down, FP_Idle_Left, FP_Idle_Right;
    std::shared_ptr<AnimationClip> FP_Reload, FP_Take;
    std::shared_ptr<AnimationClip> Hunt_IdleFight, Hunt_Idle; // held low, and taken up
    REFLECT(FirstGunAnim, void, FP_Open, FP_Close, FP_Idle, FP_Idle_Up, FP_Idle_Down, FP_Idle_Left,
            FP_Idle_Right, FP_Reload, FP_Take, Hunt_IdleFight, Hunt_Idle)
};

// The models of one kind of part, level 1 first.
class GunPart : public Component {
  public:
    E_GunPart EGunPart{};
    std::vector<Ref<SceneObject>> Update;
    REFLECT(GunPart, Component, EGunPart, Update)
};

class GunView : public Component {
  public:
    // ---- Mounts ----
    Ref<Transform> qiangKouRoot, miaoJingRoot, danJiaRoot; // muzzle, sight, magazine
    MaybeRef<Transform> ammunitionRoot;
    Ref<Transform> bulletFirePoint; // the muzzle's end, in front of a silencer
    std::vector<Ref<GunPart>> GunParts;

    MaybeRef<Transform> bolt;
    Ref<Transform> boltJoint; // of the hands, which work it

    FirstGunAnim firstGunAnim;
    std::shared_ptr<SoundClip> FireAudio, SilencerFireAudio;
    std::shared_ptr<SoundClip> ReloadAudio, DrawboltAudio; // may be none
    float EchoVolume = 1;                                  // of what the ground answers to a shot

    // Puts a model on each mount that is named; level 0 leaves it empty. `newPart` slides into its place, as
    // a part that was just fitted.
    using Levels = std::vector<std::pair<E_GunPart, int>>;
    void LoadPart(const Levels& partLevel, WeaponPartName newPart = WeaponPartName::None);
    Ref<Transform> GetGunPartPoint(E_GunPart part) const; // none for a kind without a mount

    void OnLateUpdate() override;

    REFLECT(GunView, Component, qiangKouRoot, miaoJingRoot, danJiaRoot, ammunitionRoot, bulletFirePoint,
            GunParts, bolt, firstGunAnim, FireAudio, SilencerFireAudio, ReloadAudio, DrawboltAudio,
            EchoVolume)

  private:
    void LodPart(E_GunPart part, int level, bool playAim);
};

} // namespace game
