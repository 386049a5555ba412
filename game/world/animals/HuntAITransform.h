// How an animal of the hunt looks and moves: its parts, the clips of its states, the route that carries it.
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
    // Binds it to the animal, which takes its hit points from the prey's row.
    void Init(AIBase& animal);

    // ---- What can be hit ----
    std::vector<Ref<HuntAnimalPart>> AnimalParts;   // they join by themselves
    std::shared_ptr<game::HuntingPrey> HuntingPrey; // how hits are scored; none for a copy
    void BackMeshCollider();                        // puts the body's collider where its skin is now
    void ShowWound(const engine::RayHit& hit, const Bullet& attack);

    // ---- For aiming and for showing a hit ----
    MaybeRef<Transform> AimPointTrans, DeadAimPointTrans; // where the view locks on, alive and dead
    std::vector<Vector3> Openings; // from the heart: where a scope opens on it, each scene in its own way
    void OpenAt(int scene) const;
    // By the rings that a shot there is worth, for a rival who aims by himself.
    std::vector<Ref<Transform>> AimPoint910, AimPoint78, AimPoint56, AimPoint34, AimPoint12;
    Curve HitFocusCurve;                     // by metres: how often a hit animal is magnified
    std::shared_ptr<Material> DecalMaterial; // blood on its fur
    MaybeRef<SceneObject> HitEffectParent;
    // What is seen of it in the battle, and what instead when its kill is seen again: first what hides heart
    // and lungs, then two things that hide the brain. Each may be missing.
    std::vector<Ref<SceneObject>> InBattlePurtenance, BattleEndPurtenance;

    // ---- What it does ----
    MaybeRef<ClipPlayer> Anim;
    Ref<TimelinePlayer> Timeline;                  // its route
    std::string LastPlayAnimName, CurPlayAnimName; // states, such as "Walk" or "Lying_Idle"
    void PlayState(const std::string& state, float speed, float fadeSeconds);
    bool IsPast(float part) const;       // of that state's clip; not while it reacts to a hit
    void React(const std::string& clip); // and goes on with what it did
    // For good, away from the shot, so that who shot sees legs and head: its run ends, a bird comes down.
    void Fall(const std::string& clip, Vector3 shot);

    REFLECT(HuntAITransform, AITransform, AimPointTrans, DeadAimPointTrans, Openings, AimPoint910, AimPoint78,
            AimPoint56, AimPoint34, AimPoint12, HitFocusCurve, DecalMaterial, HitEffectParent,
            InBattlePurtenance, BattleEndPurtenance, Anim)

  private:
    std::shared_ptr<engine::ClipState> Suffer(std::shared_ptr<engine::AnimationClip> clip);
    std::shared_ptr<engine::ClipState> state_; // what it does by itself
};

} // namespace game
