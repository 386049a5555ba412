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
#include "game/world/animals/AIInfo.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class HuntAITransform;

REFLECT_ENUM(AIState, Relax, Idle, Patrol, RouteMove, Alert, Attack, Scare, Exploration, Check, Warning,
             CancleCheck, CancleShot, Vigilance, Give, Recive, Evacuate, Hide, Detonate, DetonateSelf,
             EvacuateSuccess, Sleep, Cripple, Shock, Die, Scream, Hurt, Shapeshifting, CallHelp)

class AIBase : public engine::Object {
  public:
    AIBase(AIInfo info, Ref<SceneObject> parent) : AiInfo(std::move(info)), parent_(parent) {}
    ~AIBase() override { UnloadView(); }

    const AIInfo AiInfo;
    int ID() const { return AiInfo.ID; } // the prey
    std::string CurPath;                 // the route it runs on, which tells animals of one kind apart

    // ---- Its looks ----
    Ref<HuntAITransform> aiView; // none before `LoadView` and after `UnloadView`
    bool LoadView();             // at once. False, with a log line, when there is no such model
    void UnloadView();
    std::function<void()> LoadViewComplete;
    void Destroy(); // it leaves the battle by itself

    // ---- Its life ----
    float hp = 1, MaxHp = 1;
    bool isDead() const { return isDead_; }
    AIState state() const { return state_; }
    void ChangeHp(float value); // takes them away; at 0 it is dead

    // With a death or a start, as the table has it for what it does just now. A dead one only flashes.
    void Hurt(float value, Ref<IHitObject> hitPart, Vector3 velocity);
    std::function<void(Vector3 velocity)> OnDie;

    std::string Label() const override;

  private:
    void BeDead(Ref<IHitObject> hitPart, Vector3 velocity);
    void RecordKill(Ref<IHitObject> hitPart) const;
    void ChangeStation(AIState state);

    const Ref<SceneObject> parent_;
    bool isDead_ = false;
    AIState state_{};
};

// The only kind that levels name.
class NoneAI final : public AIBase {
  public:
    using AIBase::AIBase;
};

} // namespace game
