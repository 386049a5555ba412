// The hub between hunts: who the player is, what they own, what they carry, and the way to everything else.
#include "engine/frame/Time.h"
#include "engine/scene/World.h"
#include "engine/services/Application.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/StillToCome.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/HunterMissionController.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/presentation/sound/AudioPlayer.h"
#include "game/progression/RedDots.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/shop/NewGiftType.h"
#include "game/screens/main/HunterMainCell.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {
namespace {

class HunterMainUI : public UIViewBase {
  public:
    Ref<Image> playerIcon;
    Ref<Text> playerName, AllRank, Money, DiamondNum;
    Ref<SceneObject> HunterRankIcon; // shown in a season

    Ref<Image> WeaponIcon;
    Ref<ClassTag> WeaponClassColor, BulletClassColor;
    Ref<Text> WeaponName, WeaponPower;
    Ref<Image> BulletIcon;
    Ref<Text> BulletName, BulletNum;
    Ref<UIBtnBase> WeaponBuyBtn, BulletBuyBtn;

    Ref<SceneObject> scrollView; // the ground's card lies in it
    Ref<HunterMainCell> cell;    // its original
    Ref<Text> StartBtnCost;
    std::vector<Ref<SceneObject>> RedDotTips; // numbers of things to collect

    void StartBattle();
    void UnEnableTOGroud(); // the ground is still locked
    void OpenShopUI();
    void OpenShopUIGolds();
    void OpenTaskUI();
    void OpenRank();
    void OpenSettingUI();
    void JumpWeapon();
    void JumpBullet();
    void JumpGuideClick() { StillToCome(); }
    void GuideStartBattleClick() { StillToCome(); }
    void CloseLevelTest() { StillToCome(); }

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    Routine EnterAnimator() override;
    void OnPhysicalBack() override; // a second press within a second quits the game

    REFLECT(HunterMainUI, UIViewBase, playerIcon, playerName, AllRank, Money, DiamondNum, HunterRankIcon, WeaponIcon,
            WeaponClassColor, WeaponName, WeaponPower, BulletIcon, BulletClassColor, BulletName, BulletNum, WeaponBuyBtn,
            BulletBuyBtn, scrollView, cell, StartBtnCost, RedDotTips, StartBattle, UnEnableTOGroud,
            OpenShopUI, OpenShopUIGolds, OpenTaskUI, OpenRank, OpenSettingUI, JumpGuideClick, GuideStartBattleClick,
            CloseLevelTest)

  private:
    void ShowGround();
    void ShowRifle();
    void ShowBullet();

    Ref<HunterMainCell> ground_;
    Ref<AudioPlayer> audioPlayer; // the menu's music
    double lastBackPressedTime = 0;
};

REGISTER_COMPONENT(HunterMainUI)

std::string Words(const std::string& key) { return LanguageController::Instance().GetContent(key); }

void HunterMainUI::OnChildStart() {
    UIViewBase::OnChildStart();
    WeaponBuyBtn->AddListener([this] { JumpWeapon(); });
    BulletBuyBtn->AddListener([this] { JumpBullet(); });
}

void HunterMainUI::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    auto& guide = CultivateSystem::Instance().hunterGuideSystam;
    if (!guide->IsHunterGuideEnd) guide->GuideEnd();
    if (!audioPlayer)
        audioPlayer = AudioManager::Instance().Play(EAudioChannel::Voice, EAudioLayer::MainBGM, "UI_BGM", true, 1, false);

    const Player& player = *Player::player;
    const HunterPlayer& hunter = *HunterPlayer::hunterPlayer;
    ShowPicture(playerIcon, "Jibie/" + (player.HeadImage.empty() ? "touxiang_001" : player.HeadImage));
    playerName->text = player.nickName;
    AllRank->text = std::to_string(hunter.HunterScore);
    Money->text = UICommpont::Numdispose(std::to_string(hunter.HunterGold.ownCount));
    DiamondNum->text = UICommpont::Numdispose(std::to_string(hunter.HunterDiamond));
    HunterRankIcon->SetActive(false); // no season runs
    for (const Ref<SceneObject>& number : RedDotTips) number->Get<RedDotItem>()->RefreshRedDotNum();
    ShowGround();
    ShowRifle();
    ShowBullet();
}

// The newest one that is open.
std::shared_ptr<HuntingGround> NewestGround() {
    const HunterMissionController& grounds = HunterMissionController::Instance();
    if (grounds.HunterMission.empty()) return nullptr;
    return grounds.HunterMission[static_cast<size_t>(grounds.GetNewGround())];
}

void HunterMainUI::ShowGround() {
    auto newest = NewestGround();
    if (!newest) return;
    if (!ground_) ground_ = Instantiate(cell->object, scrollView)->Get<HunterMainCell>();
    ground_->object->SetActive(true);
    ground_->Show(*newest);
    StartBtnCost->text = std::to_string(newest->EntranceCost);
}

void HunterMainUI::ShowRifle() {
    const HunterWeaponInfo* rifle = CultivateSystem::Instance().hunterWeaponSystem->currentWeapon;
    if (!rifle) return;
    WeaponName->text = Words(rifle->weaponInfo.name);
    WeaponPower->text = std::to_string(rifle->Power);
    ShowPicture(WeaponIcon, "NewHuntUI/HunterWeaponImage/" + rifle->weaponInfo.weaponData->icon);
    WeaponClassColor->Show(rifle->hunterWeaponData->weaponClass);
}

void HunterMainUI::ShowBullet() {
    const HunterBulletInfo* bullet = CultivateSystem::Instance().hunterBulletSystem->currentBullet;
    if (!bullet) return;
    constexpr int kUnlimited = 1, kCounted = 2;
    BulletName->text = Words(bullet->hunterBullet->BulletName);
    if (bullet->hunterBullet->NumType == kUnlimited) BulletNum->text = "∞";
    if (bullet->hunterBullet->NumType == kCounted) {
        const auto& stock = bullet->hunterPlayerBulletData;
        BulletNum->text = Words("hunt_154") + std::to_string(stock ? stock->ReleaseNum : 0);
    }
    BulletClassColor->Show(bullet->hunterBullet->bulletClass);
}

Routine HunterMainUI::EnterAnimator() {
    GamePlay::Instance()->ShowMain();
    co_await UIViewBase::EnterAnimator();
}

void HunterMainUI::OnPhysicalBack() {
    if (Time::time - lastBackPressedTime <= 1) {
        AnalyticsSDKManager::HuntUserPlayerProgress();
        engine::Application::Quit();
        return;
    }
    lastBackPressedTime = Time::time;
    BlackFlyTipSpawner::Show(Words("hunt_134"));
}

void HunterMainUI::StartBattle() {
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, "tongyonganniu");
    if (CultivateSystem::Instance().hunterRankSystem->CheckCanEnterBattle()) {
        BlackFlyTipSpawner::Show(Words("hunt_225")); // the season is about to be settled
        return;
    }
    std::shared_ptr<HuntingGround> ground = NewestGround();
    if (!ground) return;
    if (HunterPlayer::hunterPlayer->HunterGold.ownCount < ground->EntranceCost)
        return HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Coins, true);
    if (audioPlayer) AudioManager::Instance().OnPlayEnd(std::exchange(audioPlayer, nullptr));
    Hunt().InitHuntingGround(ground);
    UIController::Instance().OpenWin(WinName::HudUI_Hunt_GameStartPanel, OpenFlag::Ignore, {ground});
}
void HunterMainUI::UnEnableTOGroud() {
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, "jinggao1");
}
void HunterMainUI::OpenShopUI() { UIController::Instance().OpenWin(WinName::GiftBagUI, OpenFlag::Ignore, {WinName::HunterMainUI}); }
void HunterMainUI::OpenShopUIGolds() { UIController::Instance().OpenWin(WinName::GiftBagUI, OpenFlag::Ignore, {2}); }
void HunterMainUI::OpenTaskUI() { UIController::Instance().OpenWin(WinName::HunterTaskUI); }
void HunterMainUI::OpenRank() { UIController::Instance().OpenWin(WinName::HunterRankUI); }
void HunterMainUI::OpenSettingUI() { UIController::Instance().OpenWin(WinName::HunterPlayerInfoUI); }
void HunterMainUI::JumpWeapon() { UIController::Instance().OpenWin(WinName::BuyingHunterWeaponsUI); }
void HunterMainUI::JumpBullet() { UIController::Instance().OpenWin(WinName::BuyingHunterBulletsUI); }

} // namespace
} // namespace game
