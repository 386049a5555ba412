// The hub between hunts: who the player is, what they own, what they carry, and the way to everything else.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/presentation/AudioPlayer.h"
#include "game/screens/main/HunterMainCell.h"
#include "game/ui/UIBtnBase.h"
#include "game/ui/UIViewBase.h"

namespace game {

class HunterMainUI : public UIViewBase {
  public:
    Color White{1}, Green{1}, Blue{1}, Purple{1}, Orange{1}, Golden{1}; // of the classes 1 to 6

    Ref<Image> playerIcon;
    Ref<Text> playerName, AllRank, Money, DiamondNum;
    Ref<SceneObject> HunterRankIcon; // shown in a season

    Ref<Image> WeaponIcon, WeaponClassColor;
    Ref<Text> WeaponName, WeaponPower;
    Ref<Image> BulletIcon, BulletClassColor;
    Ref<Text> BulletName, BulletNum;
    Ref<UIBtnBase> WeaponBuyBtn, BulletBuyBtn;

    Ref<SceneObject> scrollView; // the ground's card lies in it
    Ref<HunterMainCell> cell;    // its original
    Ref<Text> StartBtnCost;
    std::vector<Ref<SceneObject>> RedDotTips; // numbers of things to collect

    void StartBattle();
    void OpenShopUI();
    void OpenShopUIGolds();
    void OpenTaskUI();
    void OpenRank();
    void OpenSettingUI();
    void JumpWeapon();
    void JumpBullet();

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    Routine EnterAnimator() override;
    void OnPhysicalBack() override; // a second press within a second quits the game

    REFLECT(HunterMainUI, UIViewBase, White, Green, Blue, Purple, Orange, Golden, playerIcon, playerName, AllRank, Money,
            DiamondNum, HunterRankIcon, WeaponIcon, WeaponClassColor, WeaponName, WeaponPower, BulletIcon, BulletClassColor,
            BulletName, BulletNum, WeaponBuyBtn, BulletBuyBtn, scrollView, cell, StartBtnCost, RedDotTips, StartBattle, OpenShopUI, OpenShopUIGolds, OpenTaskUI, OpenRank,
            OpenSettingUI)

  private:
    void ShowGround();
    void ShowRifle();
    void ShowBullet();
    void ShowClass(Image& head, int grade);

    Ref<HunterMainCell> ground_;
    Ref<AudioPlayer> audioPlayer; // the menu's music
    double lastBackPressedTime = 0;
};

} // namespace game
