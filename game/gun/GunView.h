// How a rifle looks and sounds: the mounts for its parts, the animations of the hands that hold it, and its
// sounds. This is the root component of every rifle's template.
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

// Clips of the hands that hold the gun, played by `GunBase::roleClipPlayer`.
struct FirstGunAnim {
    std::shared_ptr<AnimationClip> FP_Open, FP_Close; // raise to the eye, and lower again
    std::shared_ptr<AnimationClip> FP_Idle, FP_Idle_Up, FP_Idle_Down, FP_Idle_Left, FP_Idle_Right;
    std::shared_ptr<AnimationClip> FP_Reload, FP_Take;
    std::shared_ptr<AnimationClip> Hunt_IdleFight, Hunt_Idle; // holds the gun low; raises it to `FP_Idle`
    std::shared_ptr<AnimationClip> FP_IdleFire;               // recoil; the hunt's rifle has none
    // Not played by anything.
    std::shared_ptr<AnimationClip> FP_Reload1, FP_Reload2, FP_Reload3, FP_Death, FP_Back;
    REFLECT(FirstGunAnim, void, FP_Open, FP_Close, FP_Idle, FP_Idle_Up, FP_Idle_Down, FP_Idle_Left,
            FP_Idle_Right, FP_Reload, FP_Take, Hunt_IdleFight, Hunt_Idle, FP_IdleFire, FP_Reload1, FP_Reload2,
            FP_Reload3, FP_Death, FP_Back)
};

// Clips of the gun itself. Not played by anything.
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

    // ---- Showing the model of one level ----
    void Init(int level) { level_ = -1, SetLevel(level); }
    void SetLevel(int level); // 0 = the first; logs an error if there is no such level
    int Level() const { return level_; }
    Ref<SceneObject> LoadLevelModel(int level) const; // the original, not a copy; null if there is none

    REFLECT(GunPart, Component, EGunPart, Update)

  private:
    int level_ = -1; // of the current model; -1 = none yet
    Ref<SceneObject> currentModel_;
};

class WeaponInfo;

class GunView : public Component {
  public:
    // ---- Mounts ----
    Ref<Transform> qiangKouRoot, miaoJingRoot, danJiaRoot; // muzzle, sight, magazine
    MaybeRef<Transform> ammunitionRoot;
    Ref<Transform> bulletFirePoint; // end of the muzzle, or of the silencer
    std::vector<Ref<GunPart>> GunParts;

    MaybeRef<Transform> bolt;
    Ref<Transform> boltJoint; // joint of the hands that the bolt follows

    FirstGunAnim firstGunAnim;
    GunAnim gunAnim_man;
    std::shared_ptr<SoundClip> FireAudio, SilencerFireAudio;
    std::shared_ptr<SoundClip> ReloadAudio, DrawboltAudio; // may be null
    float EchoVolume = 1;                                  // of a shot's echo, which depends on the ground

    // Puts a model on the mount of each part in `partLevels`; level 0 leaves the mount empty. `newPart`
    // slides into place, as if just fitted. `customModels`, if given, replace the models of `GunParts`.
    using Levels = std::vector<std::pair<E_GunPart, int>>;
    using Models = std::map<E_GunPart, std::vector<Ref<SceneObject>>>;
    void LoadPart(const Levels& partLevels, WeaponPartName newPart = WeaponPartName::None,
                  const Models* customModels = nullptr, const WeaponInfo* weapon = nullptr);
    const WeaponInfo* currentWeapon = nullptr;            // as passed to the last `LoadPart`; may be null
    Ref<Transform> GetGunPartPoint(E_GunPart part) const; // null if that part has no mount
    void SetAmmunitionAct(bool isVisible);                // shows or hides the models on `ammunitionRoot`

    void OnLateUpdate() override;

    REFLECT(GunView, Component, qiangKouRoot, miaoJingRoot, danJiaRoot, ammunitionRoot, bulletFirePoint,
            GunParts, bolt, firstGunAnim, gunAnim_man, FireAudio, SilencerFireAudio, ReloadAudio,
            DrawboltAudio, EchoVolume)

  private:
    // Puts the part's model of this level on its mount.
    void LodPart(E_GunPart part, int upgradeLevel, bool isNewPart, const Models* customModels);
    const std::vector<Ref<SceneObject>>* ModelsOf(E_GunPart part, const Models* customModels) const;
};

} // namespace game
