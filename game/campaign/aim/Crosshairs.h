// Crosshairs of bows, crossbows and thrown weapons: they narrow while the hunter draws, spread with each
// shot, and follow his states by themselves.
#pragma once

#include "engine/render/effects/ParticleSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"
#include "game/spare/ui/SmallMotions.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class Buff;

class CrosshairBase : public engine::Component {
  public:
    MaybeRef<SceneObject> dieIcon; // for a second after each kill that is announced

    virtual void OnFirePointUp() {}
    virtual void Restart() {}
    void OnActive(bool isShown) { object->SetActive(isShown); }

    void OnCreated() override;
    void OnUpdate() override;
    REFLECT(CrosshairBase, engine::Component, dieIcon)

  protected:
    virtual void OnAddBuff(Ref<Buff>) {}
    virtual void OnRemoveBuff(Ref<Buff>) {}

  private:
    void ShowDeclarationOfDeath();
    float time = 0; // that the icon is still shown
};

class CompositeCrosshair : public CrosshairBase {
  public:
    Ref<UIShakeTools> ShakeTools;
    Ref<RectTransform> Content; // narrows
    Ref<Image> NewXING;         // flashes when the bow is drawn
    // The mark, and the one in its place while he may take it back.
    Ref<Transform> CancelFireContent, Quxiao_go;
    MaybeRef<engine::ParticleSystem> particleSystem; // with the flash
    Ref<SceneObject> HitEnemy;
    float MinBianPos = 25, MaxBianPos = 70;       // canvas units, drawn and at the start
    float ShootTime = 0.5f;                       // share of the time to close that a shot takes
    float MinShakeScale = 22, MaxShakeScale = 32; // while he tires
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
    engine::Sequence sequence, DrawBreaksequence;
    engine::Tween scaleShakeTweener;
};

// Four marks that fly apart, each in its own direction.
class HandCrosshair : public CrosshairBase {
  public:
    std::vector<Ref<Transform>> star;
    float dis = 8, increaseSpeed = 1, decreaseSpeed = 0.5f; // at most; by each shot; back in a second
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
    void OnDrawFull(); // it breathes until the shot
    REFLECT(HiddenCrosshair, CrosshairBase, ContentRect, aimMinSize, scaleRange, scaleTime)

  private:
    void OnAddBuff(Ref<Buff> buff) override;
    engine::Tween tweener;
};

} // namespace game
