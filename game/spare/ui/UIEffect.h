// Short effects that play over a window. They are kept and reused:
//
//     UIEffectSpawner::Spawn(UIEffectName::Weapon_LVUP_TX, icon->object, Vector3(0));
#pragma once

#include <deque>
#include <map>

#include "engine/render/effects/ParticleSystem.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"
#include "game/core/Singleton.h"

namespace game {

REFLECT_ENUM(UIEffectName, Weapon_LVUP_TX) // its template is in "UI/Effect/"

class UIEffect : public Component {
  public:
    game::UIEffectName uiEffectName{};
    virtual void Play();
    virtual float GetDuration() const { return 0; } // seconds
    void SetPosition(Vector3 position) { RectOf(object)->SetAnchoredPosition(Vector2(position)); }
    void SetParentPosition(const Ref<SceneObject>& parent, Vector3 position);
    REFLECT(UIEffect, Component, uiEffectName)
};

class UIEffect_WeaponPartLevelUp : public UIEffect {
  public:
    MaybeRef<ParticleSystem> p1, p2, p3;
    void Play() override;
    void PlayDelay(float seconds);
    float GetDuration() const override { return 0.5f; }
    REFLECT(UIEffect_WeaponPartLevelUp, UIEffect, p1, p2, p3)
};

class UIEffectSpawner : public Singleton<UIEffectSpawner> {
  public:
    static void Spawn(UIEffectName name, Ref<SceneObject> parent, Vector3 position) {
        Instance().Play(name, parent, position);
    }
    static void Recycle(const Ref<UIEffect>& effect);
    void Play(UIEffectName name, Ref<SceneObject> parent, Vector3 position);
    // Plays any built-in template once.
    void PlayEffect(const std::string& path, Vector3 position, float seconds);

  private:
    Ref<UIEffect> TakeEffect(UIEffectName name); // an unused or a new one; null if there is no template
    std::map<UIEffectName, std::deque<Ref<UIEffect>>> effectCache; // unused ones, by name
};

} // namespace game
