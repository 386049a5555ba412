// The hunter's hit points. Heals and hurts the hunter in whole points, independent of the weapon.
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

    void AddHp(int addedHp);     // up to `MaxHp`
    void ChangeHp(float damage); // subtracts `damage`, rounded up to whole points; a negative value heals
    void Dispose() { parent->elements.clear(); }

    // ---- For subclasses, in other kinds of battle ----
    virtual void Hurt() {}
    virtual void Init() {}
    virtual void InitBirthProperty() {}
    virtual void Rebirth() {}
    virtual void OnDestroy() {}
    virtual void OnUpdate() {}

  private:
    void SetHp(float newHp);
};

class HuntPlayerRoleFunc : public PlayerRoleFuncBase {
  public:
    using PlayerRoleFuncBase::PlayerRoleFuncBase;
};

} // namespace game
