// Crosshairs of bows, crossbows and thrown weapons. They follow the hunter's buffs: they narrow while the
// hunter draws, and widen with each shot.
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
    MaybeRef<SceneObject> dieIcon; // shown for a second after each announced kill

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
    float time = 0; // seconds until the icon is hidden
};

class CompositeCrosshair : public CrosshairBase {
  public:
    Ref<UIShakeTools> ShakeTools;
    Ref<RectTransform> Content; // narrows while the hunter draws
    Ref<Image> NewXING;         // flashes when the bow is drawn
    // The usual mark, and the one that replaces it while the shot can be cancelled.
    Ref<Transform> CancelFireContent, Quxiao_go;
    MaybeRef<ParticleSystem> particleSystem; // plays with the flash
    Ref<SceneObject> HitEnemy;
    float MinBianPos = 25, MaxBianPos = 70;       // canvas units: at full draw, and at the start
    float ShootTime = 0.5f;                       // shortens the closing animation by this share
    float MinShakeScale = 22, MaxShakeScale = 32; // canvas units, while the hunter's arms tire
    float FullShakeStrong = 60, FullShakeSpeed = 20;

    void Open(float seconds);
    void Close(float seconds);
    void ShowHitEnemy(Color color);
    void Restart() override { ShowCancel(false, 0); }

    void OnCreated() override;
    REFLECT(CompositeCrosshair, CrosshairBase, ShakeTools, Content, NewXING, CancelFireContent, Quxiao_go,
            particleSystem, HitEnemy, MinBianPos, MaxBianPos, ShootTime, MinShakeScale, MaxShakeScale,
            FullShakeStrong, FullShakeSpeed)

  private:
    void SwitchBattleType();
    void OnRoleDie(Ref<IRole> dead, Ref<IRole>, HitMaterial, Ref<IArrow>);
    void OnAddBuff(Ref<Buff> buff) override;
    void OnRemoveBuff(Ref<Buff> buff) override;
    void ShowCancel(bool isShown, float seconds);
    void Flash();
    void Pulse();
    Sequence sequence, DrawBreaksequence;
    Tween scaleShakeTweener;
};

// Four marks that move apart diagonally with each shot.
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
    void Place();
    std::vector<Vector3> recordDir;
};

class HiddenCrosshair : public CrosshairBase {
  public:
    Ref<RectTransform> ContentRect;
    float aimMinSize = 40, scaleRange = 0.2f, scaleTime = 0.3f;
    void OnDrawFull(); // pulses until the shot
    REFLECT(HiddenCrosshair, CrosshairBase, ContentRect, aimMinSize, scaleRange, scaleTime)

  private:
    void OnAddBuff(Ref<Buff> buff) override;
    Tween tweener;
};

} // namespace game
