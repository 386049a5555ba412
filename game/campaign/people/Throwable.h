// What flies out of somebody's hands, or off his back, when he dies: a component below his view.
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
    virtual void ResetItem() = 0; // he holds it again
    virtual void Throw(Vector3 force) = 0;
    virtual void Throw(AIBase& carrier, Vector3 force) = 0;
    virtual bool inContro() const = 0; // it is held
};

class ThrowableItem : public Component, public IThrowable {
  public:
    void ResetItem() override;
    void Throw(Vector3 force) override;
    void Throw(AIBase& /*carrier*/, Vector3 force) override { Throw(force); }
    bool inContro() const override { return inContro_; }
    Routine SetPos(); // it is back where it was after three frames

    void OnCreated() override { rigidbody = Get<Rigidbody>(); }

    REFLECT(ThrowableItem, Component)

  protected:
    Ref<Rigidbody> rigidbody; // none: it only knows that it was thrown

  private:
    bool inContro_ = false;
};

// Carries somebody through the air, and bursts with him.
class FeiXingQi : public ThrowableItem {
  public:
    using ThrowableItem::Throw;
    void Throw(Vector3 force) override;

    REFLECT(FeiXingQi, ThrowableItem)
};

// A paraglider. Without its pilot it turns, and sails on to where he would have fled. It flies along its own
// y axis, with z to its left.
class HuaXiangSan : public ThrowableItem {
  public:
    MaybeRef<SceneObject> StayItem; // the harness, which stays with him
    using ThrowableItem::Throw;
    void Throw(AIBase& carrier, Vector3 force) override;
    Routine Move(Vector3 point, float speed);

    void OnDestroyed() override { coroutine_.Stop(); }

    REFLECT(HuaXiangSan, ThrowableItem, StayItem)

  private:
    RoutineHandle coroutine_;
};

// Bursts a moment after it was thrown, and hurts whoever is near.
class Grenade : public ThrowableItem {
  public:
    float fuse = 2.5f; // seconds
    float range = 4, damage = 1;
    using ThrowableItem::Throw;
    void Throw(Vector3 force) override;
    void Throw(AIBase& carrier, Vector3 force) override; // as his row of the tables says
    void OnCollisionEnter(engine::Collider&) override;   // it lies about where it falls

    REFLECT(Grenade, ThrowableItem, fuse, range, damage)

  private:
    Routine Burst();
    Ref<AIBase> thrower_;
};

} // namespace game
