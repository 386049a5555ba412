// The hunter seen by his hit points: what heals and hurts him in whole points, whatever he carries.
#pragma once

#include "game/gun/Role.h"

namespace game {

class PlayerRoleFuncBase {
  public:
    explicit PlayerRoleFuncBase(Role& role) : parent(&role) {}
    virtual ~PlayerRoleFuncBase() = default;

    const Ref<Role> parent;
    float MaxHp = 100;
    float hp() const { return parent->hp; }
    bool isDead() const { return parent->isDead(); }
    Ref<Transform> view() const { return parent->view(); }
    Ref<Transform> GetHeadPoint() const { return parent->GetHeadPoint(); }
    Ref<Transform> GetChestPoint() const { return parent->GetChestPoint(); }
    template <class T>
    T* GetElement() const {
        return parent->GetElement<T>();
    }

    void AddHp(int value);      // never above what he can have
    void ChangeHp(float value); // he loses so many whole points, at least one; below 0 he gains them
    void Dispose() { parent->elements.clear(); }

    // ---- What another kind of battle may answer ----
    virtual void Hurt() {}
    virtual void Init() {}
    virtual void InitBirthProperty() {}
    virtual void Rebirth() {}
    virtual void OnDestroy() {}
    virtual void OnUpdate() {}

  private:
    void Have(float now);
};

class HuntPlayerRoleFunc : public PlayerRoleFuncBase {
  public:
    using PlayerRoleFuncBase::PlayerRoleFuncBase;
};

} // namespace game
