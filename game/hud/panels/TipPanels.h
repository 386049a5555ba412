// Panels that the HUD shows for a moment: whose turn begins, what the last shot did, and the current rifle.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/battle/HuntRecords.h"

namespace game {

class HuntAITransform;
class HunterWeaponInfo;

class HudUI_Hunt_RoundTipsPanel : public Component {
  public:
    Ref<Text> TextRound, TextName1;
    Color PlayerColor, RivalColor;
    void InitData(bool isRobotTurn, int roundNumber);
    REFLECT(HudUI_Hunt_RoundTipsPanel, Component, TextRound, TextName1, PlayerColor, RivalColor)
};

// Its parts fade out by themselves.
class HudUI_Hunt_ShotTipsPanel : public Component {
  public:
    Ref<Text> TextKillType, Damage, HitDamage;
    Ref<Image> ImageKillIcon, KillPlate;
    std::shared_ptr<Sprite> PerfectKill, OneShotKill;
    std::vector<Color> PlateColors; // for `PerfectKill` and `OneShotKill`
    Ref<SceneObject> KillEffect, Kill, Hit;
    void InitData(const HuntShootScore& shotResult, E_ShootEvaluate verdict);
    // The wound is in the middle of the view. Puts the panel beside it, on the side of the animal's tail. In
    // a portrait window there is no room beside the animal, so the panel goes below it.
    void KeepClearOfHead(const HuntAITransform& animal);
    void OnCreated() override;
    REFLECT(HudUI_Hunt_ShotTipsPanel, Component, TextKillType, Damage, HitDamage, ImageKillIcon, KillPlate,
            PerfectKill, OneShotKill, PlateColors, KillEffect, Kill, Hit)

  private:
    Vector2 layoutPosition_{0}; // where the layout puts the panel
};

class HudUI_Hunt_WeaponTipsPanel : public Component {
  public:
    Ref<Image> ImageClass, Rifle;
    std::vector<Color> ClassColor; // by class, starting with class 1
    Ref<SceneObject> Plane;        // the details
    bool isShowPlane = false;
    Ref<Text> Power, Name, Damage, Speed, ScoreAdd, Zoom, BulletTime, AimTime;
    void InitData(const HunterWeaponInfo& rifle);
    void Click(); // opens and closes the details
    REFLECT(HudUI_Hunt_WeaponTipsPanel, Component, ImageClass, Rifle, ClassColor, Plane, isShowPlane, Power,
            Name, Damage, Speed, ScoreAdd, Zoom, BulletTime, AimTime, Click)
};

} // namespace game
