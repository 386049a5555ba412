// Crosshairs of bows, crossbows and hidden weapons (`WeaponType::Hidden`). Guns don't use them.
#pragma once

#include "engine/render/effects/ParticleSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"
#include "game/spare/ui/SmallMotions.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class Buff;

class CrosshairBase : public Component {
  public:
    MaybeRef<SceneObject> dieIcon; // shown for a second after each `Event_PopDeclarationOfDeath`

    virtual void OnFirePointUp() {}
    virtual void Restart() {}
    void OnActive(bool isShown) { object->SetActive(isShown); }

    void OnCreated() override;
    void OnUpdate() override;
    REFLECT(CrosshairBase, Component, dieIcon)

  protected:
    virtual void OnAddBuff(Ref<Buff>) {}
    virtual void OnRemoveBuff(Ref<Buff>) {}

  private:
    void ShowDeclarationOfDeath();
    float time = 0; // seconds until `dieIcon` is hidden
};

// For bows. Narrows while the hunter draws.
class CompositeCrosshair : public CrosshairBase {
  public:
    Ref<UIShakeTools> ShakeTools;
    Ref<RectTransform> Content; // narrows while the hunter draws
    Ref<Image> NewXING;         // flashes when the bow is drawn
    // `Quxiao_go` replaces `CancelFireContent` while letting go of the string would cancel the shot.
    Ref<Transform> CancelFireContent, Quxiao_go;
    MaybeRef<ParticleSystem> particleSystem; // plays while `NewXING` flashes
    Ref<SceneObject> HitEnemy;
    float MinBianPos = 25, MaxBianPos = 70;       // canvas units: size of `Content` when narrowed, and before
    float ShootTime = 0.5f;                       // `Close(seconds)` takes `(1 - ShootTime) * seconds`
    float MinShakeScale = 22, MaxShakeScale = 32; // canvas units: size of `Content` while the arms tire
    float FullShakeStrong = 60, FullShakeSpeed = 20;

    void Open(float seconds);
    void Close(float seconds);
    void ShowHitEnemy(Color color);
    void Restart() override { ShowCancelIcon(false, 0); }

    void OnCreated() override;
    REFLECT(CompositeCrosshair, CrosshairBase, ShakeTools, Content, NewXING, CancelFireContent, Quxiao_go,
            particleSystem, HitEnemy, MinBianPos, MaxBianPos, ShootTime, MinShakeScale, MaxShakeScale,
            FullShakeStrong, FullShakeSpeed)

  private:
    void SwitchBattleType(); // adapts the crosshair to the type of battle
    void OnRoleDie(Ref<IRole> deadRole, Ref<IRole>, HitMaterial, Ref<IArrow>);
    void OnAddBuff(Ref<Buff> buff) override;
    void OnRemoveBuff(Ref<Buff> buff) override;
    void ShowCancelIcon(bool isShown, float seconds);
    void FlashFullDrawMark();
    void PulseContentSize();
    Sequence sequence;          // the running animation of `Open` or `Close`
    Sequence DrawBreaksequence; // the running animation of `ShowCancelIcon`
    Tween scaleShakeTweener;    // the running animation of `PulseContentSize`
};

// For crossbows. Four marks that move apart diagonally with each shot.
class HandCrosshair : public CrosshairBase {
  public:
    std::vector<Ref<Transform>> star;
    // Largest spread; growth per shot; decrease per second.
    float dis = 8, increaseSpeed = 1, decreaseSpeed = 0.5f;
    float diffuseValue = 0;

    void OnFirePointUp() override;
    void Restart() override;
    void OnCreated() override;
    void OnUpdate() override;
    REFLECT(HandCrosshair, CrosshairBase, star, dis, increaseSpeed, decreaseSpeed)

  private:
    void PlaceMarks();
    std::vector<Vector3> recordDir; // the direction in which each mark moves
};

class HiddenCrosshair : public CrosshairBase {
  public:
    Ref<RectTransform> ContentRect;
    float aimMinSize = 40, scaleRange = 0.2f, scaleTime = 0.3f;
    void OnDrawFull(); // pulses until the shot
    REFLECT(HiddenCrosshair, CrosshairBase, ContentRect, aimMinSize, scaleRange, scaleTime)

  private:
    void OnAddBuff(Ref<Buff> buff) override;
    Tween tweener; // the running animation of `OnDrawFull`
};

} // namespace game
