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

// What the hands do with the gun, at the role's `roleClipPlayer`.
struct FirstGunAnim {
    std::shared_ptr<AnimationClip> FP_Open, FP_Close; // to the eye, and back
    std::shared_ptr<AnimationClip> FP_Idle, FP_Idle_Up, FP_Idle_Down, FP_Idle_Left, FP_Idle_Right;
    std::shared_ptr<AnimationClip> FP_Reload, FP_Take;
    std::shared_ptr<AnimationClip> Hunt_IdleFight, Hunt_Idle; // held low, and taken up
    std::shared_ptr<AnimationClip> FP_IdleFire;               // the kick of a shot; of the hunt's rifle none
    // Nobody plays these.
    std::shared_ptr<AnimationClip> FP_Reload1, FP_Reload2, FP_Reload3, FP_Death, FP_Back;
    REFLECT(FirstGunAnim, void, FP_Open, FP_Close, FP_Idle, FP_Idle_Up, FP_Idle_Down, FP_Idle_Left,
            FP_Idle_Right, FP_Reload, FP_Take, Hunt_IdleFight, Hunt_Idle, FP_IdleFire, FP_Reload1, FP_Reload2,
            FP_Reload3, FP_Death, FP_Back)
};

// What the gun does by itself. Nobody plays these.
struct GunAnim {
    std::shared_ptr<AnimationClip> GunIdle, GunOpenFire, GunReload, GunReload1, GunReload2, GunReload3;
    std::shared_ptr<AnimationClip> GunIdle_UI, GunIdle1_UI;
    REFLECT(GunAnim, void, GunIdle, GunOpenFire, GunReload, GunReload1, GunReload2, GunReload3, GunIdle_UI,
            GunIdle1_UI)
};

// The models of one kind of part, level 1 first.
class GunPart : public Component {
  public:
    E_GunPart EGunPart{};
    std::vector<Ref<SceneObject>> Update;

    // ---- A part that shows its level where it stands ----
    void Init(int level) { level_ = -1, SetLevel(level); }
    void SetLevel(int level); // from 0 on; one that it hasn't leaves it as it is
    int Level() const { return level_; }
    Ref<SceneObject> LoadLevelModel(int level) const; // the template's own; none for an unknown level

    REFLECT(GunPart, Component, EGunPart, Update)

  private:
    int level_ = -1;
    Ref<SceneObject> current_;
};

class WeaponInfo;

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
    GunAnim gunAnim_man;
    std::shared_ptr<SoundClip> FireAudio, SilencerFireAudio;
    std::shared_ptr<SoundClip> ReloadAudio, DrawboltAudio; // may be none
    float EchoVolume = 1;                                  // of what the ground answers to a shot

    // Puts a model on each mount that is named; level 0 leaves it empty. `newPart` slides into its place, as
    // a part that was just fitted. `models` go before those of `GunParts`.
    using Levels = std::vector<std::pair<E_GunPart, int>>;
    using Models = std::map<E_GunPart, std::vector<Ref<SceneObject>>>;
    void LoadPart(const Levels& partLevel, WeaponPartName newPart = WeaponPartName::None,
                  const Models* models = nullptr, const WeaponInfo* weapon = nullptr);
    const WeaponInfo* currentWeapon = nullptr;            // that was told last; may be none
    Ref<Transform> GetGunPartPoint(E_GunPart part) const; // none for a kind without a mount
    void SetAmmunitionAct(bool isAct);                    // shows or hides what lies there

    void OnLateUpdate() override;

    REFLECT(GunView, Component, qiangKouRoot, miaoJingRoot, danJiaRoot, ammunitionRoot, bulletFirePoint,
            GunParts, bolt, firstGunAnim, gunAnim_man, FireAudio, SilencerFireAudio, ReloadAudio,
            DrawboltAudio, EchoVolume)

  private:
    void LodPart(E_GunPart part, int level, bool playAim, const Models* models);
    const std::vector<Ref<SceneObject>>* ModelsOf(E_GunPart part, const Models* models) const;
};

} // namespace game
