// An animal of the hunt: its hit points, its reactions to hits, and its death.
//
//     animal->Hurt(damage, part, bullet.velocity);
//     if (animal->isDead()) …
//
// The object outlives its model: the records of the match still refer to it after `UnloadView`.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/battle/HuntRecords.h"
#include "game/core/Registry.h"
#include "game/world/animals/AIInfo.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class AITransform;
class HuntAITransform;

REFLECT_ENUM(AIState, Relax, Idle, Patrol, RouteMove, Alert, Attack, Scare, Exploration, Check, Warning,
             CancleCheck, CancleShot, Vigilance, Give, Recive, Evacuate, Hide, Detonate, DetonateSelf,
             EvacuateSuccess, Sleep, Cripple, Shock, Die, Scream, Hurt, Shapeshifting, CallHelp)

// The behaviour of a creature without a route: how it walks, greets, fights. Not used in a duel.
class IAiCtrl {
  public:
    virtual ~IAiCtrl() = default;
    virtual void OnHurt(Ref<IHitObject> part) = 0;
    virtual void OnDie(HitMaterial hitPart) = 0; // a random part if none was hit
    virtual void Freeze(bool freeze) = 0;
};

class AIBase : public Object {
  public:
    AIBase(AIInfo info, Ref<SceneObject> parent) : AiInfo(std::move(info)), modelParent_(parent) {}
    ~AIBase() override { UnloadView(); }

    const AIInfo AiInfo;
    int ID() const { return AiInfo.ID; } // row in the table HuntingPrey; people have none
    std::string CurPath;                 // name of its route, which tells animals of one species apart

    // ---- Model ----
    Ref<HuntAITransform> aiView;           // null before `LoadView`, after `UnloadView`, and for people
    virtual Ref<AITransform> view() const; // the model's root, also for people
    // Loads the model synchronously. Logs an error and returns false if there is no such model.
    virtual bool LoadView();
    virtual void UnloadView(); // overrides must also call it from their destructor
    std::function<void()> LoadViewComplete;
    virtual void Destroy(); // removes the animal from the battle

    // ---- Hit points and death ----
    float hp = 1, MaxHp = 1;
    bool isDead() const { return isDead_; }
    AIState state() const { return state_; }
    void ChangeHp(float damage); // subtracts `damage`; at 0 the animal is dead

    // Subtracts `damage` hit points. Plays the death or the flinch that the tables list for the animal's
    // current animation. If it is already dead, its model only flashes.
    virtual void Hurt(float damage, Ref<IHitObject> hitPart, Vector3 shotVelocity);
    std::function<void(Vector3 velocity)> OnDie;
    std::shared_ptr<IAiCtrl> AiCtrl; // null after `UnloadView`

    std::string Label() const override;

  protected:
    void ChangeStation(AIState state);
    static HitMaterial RandomBodyPart();

    const Ref<SceneObject> modelParent_;
    bool isDead_ = false;

  private:
    // Tells everything else that the animal has died.
    void BeDead(Ref<IHitObject> hitPart, Vector3 shotVelocity);
    AIState state_{};
};

// The classes of animals, by the `type` that a level's entry names. People without a type have the class
// "Human".
using AIKinds = Registry<AIBase, const AIInfo&, Ref<SceneObject>>;

class NoneAI final : public AIBase {
  public:
    using AIBase::AIBase;
};

} // namespace game
