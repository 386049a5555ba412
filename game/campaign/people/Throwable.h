// Things that fly out of a person's hands, or off their back, when the person dies. They are components of
// objects below the person's `HumanView`.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "engine/physics/Rigidbody.h"
#include "game/core/Common.h"

namespace game {

class AIBase;

class IThrowable {
  public:
    virtual ~IThrowable() = default;
    virtual void ResetItem() = 0; // the person holds it again
    virtual void Throw(Vector3 force) = 0;
    virtual void Throw(AIBase& carrier, Vector3 force) = 0;
    virtual bool inContro() const = 0; // the person holds it
};

class ThrowableItem : public Component, public IThrowable {
  public:
    void ResetItem() override;
    void Throw(Vector3 force) override;
    void Throw(AIBase& /*carrier*/, Vector3 force) override { Throw(force); }
    bool inContro() const override { return isHeld_; }
    Routine SetPos(); // unused: after three frames, puts the item back to where it is now

    void OnCreated() override { rigidbody = Get<Rigidbody>(); }

    REFLECT(ThrowableItem, Component)

  protected:
    Ref<Rigidbody> rigidbody; // null: the item doesn't move when it is thrown

  private:
    bool isHeld_ = false;
};

// Carries a person through the air, and explodes when they die.
class FeiXingQi : public ThrowableItem {
  public:
    using ThrowableItem::Throw;
    void Throw(Vector3 force) override;

    REFLECT(FeiXingQi, ThrowableItem)
};

// A paraglider. When its pilot dies, it turns and flies on to where the pilot would have fled. It flies along
// its own y axis, with z to the left.
class HuaXiangSan : public ThrowableItem {
  public:
    MaybeRef<SceneObject> StayItem; // the harness, which stays with the pilot
    using ThrowableItem::Throw;
    void Throw(AIBase& carrier, Vector3 force) override;
    Routine Move(Vector3 destination, float degreesPerFrame); // `degreesPerFrame`: of its turn

    void OnDestroyed() override { flightRoutine_.Stop(); }

    REFLECT(HuaXiangSan, ThrowableItem, StayItem)

  private:
    RoutineHandle flightRoutine_;
};

// Explodes a moment after it was thrown, and hurts everybody nearby.
class Grenade : public ThrowableItem {
  public:
    float fuse = 2.5f; // seconds
    float range = 4, damage = 1;
    using ThrowableItem::Throw;
    void Throw(Vector3 force) override;
    // With the range and damage of the person's table row.
    void Throw(AIBase& carrier, Vector3 force) override;
    void OnCollisionEnter(Collider&) override; // brakes it, so that it stays near where it lands

    REFLECT(Grenade, ThrowableItem, fuse, range, damage)

  private:
    Routine ExplodeAfterFuse();
    Ref<AIBase> thrower_;
};

} // namespace game
