// The model of an animal in the hunt: the parts that can be hit, its animations, and its route.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/base/Curve.h"
#include "engine/physics/Physics.h"
#include "game/data/config/WorldTables.h"
#include "game/world/animals/AITransform.h"

namespace game {

class Bullet;
class HuntAnimalPart;

class HuntAITransform : public AITransform {
  public:
    // Connects the model to its animal, and sets the animal's hit points from the table HuntingPrey.
    void Init(AIBase& animal);

    // ---- What can be hit ----
    std::vector<Ref<HuntAnimalPart>> AnimalParts;   // each part adds itself
    std::shared_ptr<game::HuntingPrey> HuntingPrey; // how hits are scored; null in the kill replay
    void BackMeshCollider();                        // fits the body's collider to the current pose
    void ShowWound(const RayHit& hit, const Bullet& bullet);

    // ---- Aiming and showing a hit ----
    // Where the view locks on: while the animal lives, and once it is dead.
    MaybeRef<Transform> AimPointTrans, DeadAimPointTrans;
    // Points beside the target, relative to the heart. When the scope opens, its centre is on one of them, so
    // that the player still has to aim.
    std::vector<Vector3> Openings;
    // Moves `AimPointTrans` to one of `Openings`. The same seed always selects the same one.
    void ChooseOpening(int seed) const;
    // Targets for a rival that aims without a recording, by the rings that a hit there is worth.
    std::vector<Ref<Transform>> AimPoint910, AimPoint78, AimPoint56, AimPoint34, AimPoint12;
    Curve HitFocusCurve;                     // magnification of the view on a hit, by distance in metres
    std::shared_ptr<Material> DecalMaterial; // the blood on its skin
    MaybeRef<SceneObject> HitEffectParent;
    // Objects that are only shown in the battle, and bones that are only shown in the kill replay. Bone 0 is
    // in front of heart and lungs, 1 and 2 are in front of the brain; each may be null. The replay hides
    // those in front of the organ that was hit.
    std::vector<Ref<SceneObject>> InBattlePurtenance, BattleEndPurtenance;

    // ---- Movement ----
    MaybeRef<ClipPlayer> Anim;
    Ref<TimelinePlayer> Timeline;                  // moves it along its route; null once it is dead
    std::string LastPlayAnimName, CurPlayAnimName; // states, such as "Walk" or "Lying_Idle"
    void PlayState(const std::string& state, float speed, float fadeSeconds);
    // Whether more than `fraction` (0 to 1) of the state's clip has played. False during a reaction to a hit.
    bool IsPast(float fraction) const;
    void React(const std::string& clipName); // plays the clip once, then continues the state
    // Plays the death and takes the animal off its route. It falls with its legs towards the hunter, so that
    // legs and head stay visible. Birds drop to the ground.
    void Fall(const std::string& clipName, Vector3 shotVelocity);

    REFLECT(HuntAITransform, AITransform, AimPointTrans, DeadAimPointTrans, Openings, AimPoint910, AimPoint78,
            AimPoint56, AimPoint34, AimPoint12, HitFocusCurve, DecalMaterial, HitEffectParent,
            InBattlePurtenance, BattleEndPurtenance, Anim)

  private:
    std::shared_ptr<ClipState> PlayReaction(std::shared_ptr<AnimationClip> clip);
    std::shared_ptr<ClipState> stateClip_; // the current state's clip, apart from reactions to hits
};

} // namespace game
