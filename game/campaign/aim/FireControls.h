// The HUD's controls for the guns of campaign battles: a drag turns the hunter, buttons fire and reload, and
// a slider zooms the scope. They are part of the hunt's HUD while the hunter holds a `FieldGun`.
#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Slider.h"
#include "game/campaign/aim/AimRuler.h"
#include "game/spare/hud/ZoomTick.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/widgets/UIScrollBase.h"

namespace game {

class AIBase;
class Buff;
class GunBase;
class IAttackObject;
class IHitObject;

class FireControls : public Component {
  public:
    static void ShowFor(const std::shared_ptr<GunBase>& gun); // hides the controls if it isn't a `FieldGun`

    Ref<UIScrollBase> scroll, zoomWheel; // a drag on `scroll` turns the hunter, on `zoomWheel` it zooms
    Ref<SceneObject> Firecontent;
    Ref<UIBtnBase> fireBtn, Hud_fireBtn, reloadBtn; // a fire button for each hand, and reload
    Ref<Text> currentBulletText, maxBulletText, sliderFovValue;
    Ref<Slider> fovSlider; // percent
    Ref<Image> shotIntervalImage, reloadFillImage, holdImage;
    Ref<SceneObject> hurtAIObj;
    Ref<AimRuler> aimRuler;

    void OnFovSliderChange(float zoomPercent);
    Vector2 GetAimOffset() const; // the point on the screen at which shots are aimed

    void OnCreated() override;
    void OnUpdate() override;
    REFLECT(FireControls, Component, scroll, zoomWheel, Firecontent, fireBtn, Hud_fireBtn, reloadBtn,
            currentBulletText, maxBulletText, sliderFovValue, fovSlider, shotIntervalImage, reloadFillImage,
            holdImage, hurtAIObj, aimRuler)

  private:
    void OnScrollDrag(PointerEvent& event);
    void OnScrollDragUp(PointerEvent& event);
    void OnZoomWheel(PointerEvent& event);
    void OnPointDown(); // on a fire button
    void OnPointUp();
    void OnClickReload();

    void OnAddBuff(Ref<Buff> buff) { ShowBreathHold(buff, true); }
    void OnRemoveBuff(Ref<Buff> buff) { ShowBreathHold(buff, false); }
    void ShowBreathHold(const Ref<Buff>& buff, bool isHolding);
    // Called when the player gains or loses control of the gun.
    void CanBeController(bool canControl) { isCanUseSlider = canControl; }
    void OnUAVFly() { Firecontent->SetActive(isCanUseSlider = false); }
    void OnUAVFlyEnd() { Firecontent->SetActive(isCanUseSlider = true); }
    // Zooms out. Called for the event of this name.
    void Event_RestSniperGunSlider() { fovSlider->SetValue(0); }
    void OnBattleResult(bool, int);
    void OnAiBeHurt(Ref<IHitObject> part, Ref<AIBase> ai, Ref<IAttackObject> attack);

    ZoomTick zoomVibration_;
    bool isCanUseSlider = true; // the player may use the gun and its zoom
    bool isPressed = false;     // the fire button is held, and fires on release
};

} // namespace game
