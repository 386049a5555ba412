// An animal of the hunt: its hit points, how it takes a hit, and its death.
//
//     animal->Hurt(damage, part, bullet.velocity);
//     if (animal->isDead()) …
//
// It goes on without looks once they are unloaded: the records of the match still ask who it was.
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

// What goes on in a creature that follows no route: how it walks, greets, fights. None in a duel.
class IAiCtrl {
  public:
    virtual ~IAiCtrl() = default;
    virtual void OnHurt(Ref<IHitObject> part) = 0;
    virtual void OnDie(HitMaterial by) = 0; // drawn at random when no part was hit
    virtual void Freeze(bool freeze) = 0;
};

class AIBase : public engine::Object {
  public:
    AIBase(AIInfo info, Ref<SceneObject> parent) : AiInfo(std::move(info)), parent_(parent) {}
    ~AIBase() override { UnloadView(); }

    const AIInfo AiInfo;
    int ID() const { return AiInfo.ID; } // the prey
    std::string CurPath;                 // the route it runs on, which tells animals of one kind apart

    // ---- Its looks ----
    Ref<HuntAITransform> aiView;           // none before `LoadView` and after `UnloadView`, and for people
    virtual Ref<AITransform> view() const; // of whoever it is
    virtual bool LoadView();               // at once. False, with a log line, when there is no such model
    virtual void UnloadView();             // whoever overrides it also calls it from his destructor
    std::function<void()> LoadViewComplete;
    virtual void Destroy(); // it leaves the battle by itself

    // ---- Its life ----
    float hp = 1, MaxHp = 1;
    bool isDead() const { return isDead_; }
    AIState state() const { return state_; }
    void ChangeHp(float value); // takes them away; at 0 it is dead

    // With a death or a start, as the table has it for what it does just now. A dead one only flashes.
    virtual void Hurt(float value, Ref<IHitObject> hitPart, Vector3 velocity);
    std::function<void(Vector3 velocity)> OnDie;
    std::shared_ptr<IAiCtrl> AiCtrl; // gone with the view

    std::string Label() const override;

  protected:
    void ChangeStation(AIState state);
    static HitMaterial AnyPart();

    const Ref<SceneObject> parent_;
    bool isDead_ = false;

  private:
    void BeDead(Ref<IHitObject> hitPart, Vector3 velocity);
    AIState state_{};
};

// By what a level calls them; who wears an ordinary model is a "Human".
using AIKinds = Registry<AIBase, const AIInfo&, Ref<SceneObject>>;

class NoneAI final : public AIBase {
  public:
    using AIBase::AIBase;
};

} // namespace game
