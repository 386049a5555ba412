// The main screen between hunts. Shows the player, their money, equipment and chests, and the grounds to hunt
// on. Leads to all other windows.
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/scene/World.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/controls/Carousel.h"
#include "engine/ui/controls/InputField.h"
#include "engine/ui/controls/Toggle.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/Settlement.h"
#include "game/battle/TestLevelData.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/online/reports/ReportOnce.h"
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
#include "game/progression/ProgressionEvents.h"
#include "game/progression/RedDots.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/screens/Kept.h"
#include "game/screens/ScreenEvents.h"
#include "game/screens/main/HunterChestPanel.h"
#include "game/screens/main/HunterMainCell.h"
#include "game/screens/main/LivingGround.h"
#include "game/time/TimeUtil.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"
#include "game/world/HunterServer.h"

namespace game {
namespace {

void OpenWindow(WinName window, WinArgs args = {}) {
    UIController::Instance().OpenWin(window, OpenFlag::Ignore, std::move(args));
}

class HunterMainUI : public UIViewBase {
  public:
    Ref<Image> playerIcon;
    Ref<Text> playerName, AllRank, Money, DiamondNum;
    Ref<SceneObject> HunterRankIcon; // the player's tier
    Ref<Image> RankJiangbeiIcon;
    Ref<Text> RankName;
    std::vector<Ref<Image>> Star;

    Ref<Image> WeaponIcon;
    Ref<ClassTag> WeaponClassColor, BulletClassColor;
    Ref<Text> WeaponName, WeaponPower;
    Ref<Image> BulletIcon;
    Ref<Text> BulletName, BulletNum;

    Ref<LivingGround> Ground; // the 3D scene behind everything
    Ref<Carousel> scrollView; // a card for each ground
    Ref<UIBtnBase> StartBtn, startBtn_UnLock;
    Ref<Text> StartBtnCost, LockText, descText;
    Ref<HunterChestPanel> ChestBottom;
    std::vector<Ref<RedDotItem>> RedDotTips; // badges with the number of things to collect
    Ref<SceneObject> UnLockEffectMask;       // blocks touches while the unlocking of a ground plays
    Ref<SceneObject> Guide;                  // points a new player to the start button
    Ref<SceneObject> RifleGuide;             // points a player with only one rifle to the next one
    Ref<SceneObject> TaskGuide;              // warns of prizes that expire at midnight

    Ref<SceneObject> TestBtn, levelTest; // for developers: set up the next hunt, or add scores
    Ref<Toggle> isTest, lockLevel, isWin;
    Ref<InputField> levelID, scoreIF;

    void StartBattle();
    void UnEnableTOGroud(); // the start button of a locked ground
    void OpenShopUI() { OpenWindow(WinName::GiftBagUI, {WinName::HunterMainUI}); }
    void OpenShopUIGolds() { OpenWindow(WinName::GiftBagUI, {NewGiftType::Coins}); }
    void OpenShopUIDiamonds() { OpenWindow(WinName::GiftBagUI, {NewGiftType::Diamonds}); }
    void OpenTaskUI() { OpenWindow(WinName::HunterTaskUI); }
    void OpenRank() { OpenWindow(WinName::HunterRankUI); }
    void OpenSettingUI() { OpenWindow(WinName::HunterPlayerInfoUI); } // the player's profile
    void JumpWeapon() { OpenWindow(WinName::BuyingHunterWeaponsUI); }
    void JumpBullet() { OpenWindow(WinName::BuyingHunterBulletsUI); }
    void JumpShop() { // for a hidden button; opens the same shop as `OpenShopUI`
        UIController::Instance().OpenWin(WinName::HunterGiftBagUI, OpenFlag::Popup, {NewGiftType::Halloween});
    }
    void CheckNewSeason();
    void OnClickOpeningChest();
    void JumpGuideClick();                               // skips the guide
    void GuideStartBattleClick();                        // a tap on the guide's text starts the hunt, too
    void ShowLevelTest() { levelTest->SetActive(true); } // opens the developers' panel
    void CloseLevelTest();                               // also stores its choices for later hunts
    void TestRank();                                     // adds 20 million to the score on the leaderboard
    void TestGroundScore();                              // adds the typed number to the ground's score

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    Routine EnterAnimator() override;
    void OnPlayerChanged() override;
    void OnOpenComplete() override;
    void OnCloseStart() override;
    void OnUpdate() override;
    void OnPhysicalBack() override; // a second press within a second quits the game

    REFLECT(HunterMainUI, UIViewBase, playerIcon, playerName, AllRank, Money, DiamondNum, HunterRankIcon,
            RankJiangbeiIcon, RankName, Star, WeaponIcon, WeaponClassColor, WeaponName, WeaponPower,
            BulletIcon, BulletClassColor, BulletName, BulletNum, Ground, scrollView, StartBtn,
            startBtn_UnLock, StartBtnCost, LockText, descText, ChestBottom, RedDotTips, UnLockEffectMask,
            Guide, RifleGuide, TaskGuide, TestBtn, levelTest, isTest, lockLevel, isWin, levelID, scoreIF,
            StartBattle, UnEnableTOGroud, OpenShopUI, OpenShopUIGolds, OpenShopUIDiamonds, OpenTaskUI,
            OpenRank, OpenSettingUI, JumpWeapon, JumpBullet, JumpShop, CheckNewSeason, OnClickOpeningChest,
            JumpGuideClick, GuideStartBattleClick, ShowLevelTest, CloseLevelTest, TestRank, TestGroundScore)

  private:
    void CheckGuide(); // points a new player to the start button
    void PlayMusic(bool isRestarted);
    void ShowPlayer();
    void ShowTier();
    void ShowRifle();
    void ShowBullet();
    void ShowGrounds();
    void ShowFees();
    void CheckRank();                 // shows the results of a season that has ended
    void ScheduleOffer(int occasion); // `occasion`: as for `HunterShopSystem::PushGift`

    // Another ground is in the middle of the list.
    void ChangeStartBattleCost(int cost, int groundIndex, bool isLocked);
    void HunterGroundUnLockEffectMask();          // blocks touches while the unlocking of a ground plays
    void RefreshGiftBagUIRedDot();                // updates all badges and hints
    void CloseHunterRankSeasonEndPopupOpenPush(); // makes the offer that waited for the season's results
    void NoUsefulBulletFromBulletInfoBack() { ScheduleOffer(3); } // the equipped bullets are used up

    Ref<AudioPlayer> audioPlayer;                       // the menu's music
    std::shared_ptr<const TestLevelData> testLevelData; // a developer's choices for later hunts, or null
    int index = 0;                                      // index of the ground in the middle
    int groundFee_ = 0;                                 // for a hunt on that ground
    int currentHunterGround = -1; // ID of the newest ground that this screen has scrolled to, -1 = none yet
    MoneyCount goldDisplay_, diamondDisplay_;
    bool OpenGiftPush = false; // an offer waits until the season's results were shown
    int dueOfferOccasion_ = 0; // occasion of an offer that waits for a free moment, 0 = none
    double noOfferUntil_ = 0;  // no offers until this time, so that the player sees a new ground
    double lastBackPressedTime = -10;
    Cancellable unlockMaskTimer_, startButtonTimer_; // end the blocking of touches
};

REGISTER_COMPONENT(HunterMainUI)

constexpr float kSecondPressSeconds = 1;   // seconds in which a second press of the back key quits the game
constexpr float kOfferDelaySeconds = 1.5f; // seconds without offers after a ground was unlocked

bool HasExpiringPrizes() {
    return Tasks().GetTaskRedPoint().contains(TaskRules::Daily);
}

void HunterMainUI::OnChildStart() {
    UIViewBase::OnChildStart();
    PurchaseSystem::Instance().ConsumeOrder();
    TestBtn->SetActive(Settings::Int("developer") != 0);

    auto listen = [this](auto event, auto handler) { EventCenter::GetEvent(event)->Register(this, handler); };
    listen(ConstKey::Event_HunterMainUIChangeStartBattleCost, &HunterMainUI::ChangeStartBattleCost);
    listen(ConstKey::Event_HunterGroundUnLockEffectMask, &HunterMainUI::HunterGroundUnLockEffectMask);
    listen(ConstKey::Event_RefreshGiftBagUIRedDot, &HunterMainUI::RefreshGiftBagUIRedDot);
    listen(ConstKey::Event_closeHunterRankSeasonEndPopup,
           &HunterMainUI::CloseHunterRankSeasonEndPopupOpenPush);
    listen(ConstKey::Event_HunterBulletNotEnoughFromBulletInfoBack,
           &HunterMainUI::NoUsefulBulletFromBulletInfoBack);
}

// ---- Opening ----

// `args[0]`: "BattleEndBackHunterMainUI" after a hunt; `WinName::HunterChestUI_ShowChest` after a chest,
// which restarts the music.
void HunterMainUI::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    EventCenter::GetEvent(ConstKey::Event_HunterRankTimeEndRafresh)->Register(this, &HunterMainUI::CheckRank);
    const bool isFirstOpening = currentHunterGround < 0;
    const WinName* previousWindow = args.empty() ? nullptr : args[0].As<WinName>();
    UnLockEffectMask->SetActive(false);
    CheckGuide();
    PlayMusic(previousWindow && *previousWindow == WinName::HunterChestUI_ShowChest);
    if (HunterBulletInfo* bullet = Bullets().currentBullet) Bullets().ChangeBaseBullet(*bullet);

    ShowPlayer();
    ShowTier();
    ShowRifle();
    ShowBullet();
    ShowGrounds();
    ChestBottom->UpdateChest();
    ChestBottom->CheckIsChestGuideEnd();
    RefreshGiftBagUIRedDot();

    if (isFirstOpening) {
        OpenGiftPush = (Ranks().IsNewSeason && Ranks().CurPlayerInRankList) || Guide->ActiveSelf();
        if (!OpenGiftPush) ScheduleOffer(1);
    }
    TellCostOfAbandonedMatch();
    if (Hunt().PlayerBattleResult == -1) ScheduleOffer(2);
    if (HunterPlayer::hunterPlayer->NewGround != 0) ScheduleOffer(4);
    CheckRank();
    if (args.Text(0) == "BattleEndBackHunterMainUI") Ranks().CheckBattleEndRefreshRank();
}

Routine HunterMainUI::EnterAnimator() {
    GamePlay::Instance()->ShowMain();
    co_await UIViewBase::EnterAnimator();
}

void HunterMainUI::OnOpenComplete() {
    UIViewBase::OnOpenComplete();
    GoogleCloudSave::CheckNeedPop(); // offers the cloud save of another device, if there is one
    // At first, ignores taps on the start button. The player may still be tapping "Continue", which was in
    // its place.
    const Ref<CanvasGroup> startButton = StartBtn->object->GetOrAdd<CanvasGroup>();
    startButton->blocksTouches = false;
    startButtonTimer_.Cancel();
    startButtonTimer_ = After(0.5f, engine::Clock::Real, [startButton] {
        if (startButton) startButton->blocksTouches = true;
    });
}

void HunterMainUI::OnCloseStart() {
    UIViewBase::OnCloseStart();
    EventCenter::GetEvent(ConstKey::Event_HunterRankTimeEndRafresh)
        ->Unregister(this, &HunterMainUI::CheckRank);
}

// Points to the start button when the player first comes back from the tutorial's hunt.
void HunterMainUI::CheckGuide() {
    HunterGuideSystam& guide = *CultivateSystem::Instance().hunterGuideSystam;
    Guide->SetActive(!guide.IsHunterGuideEnd);
    if (guide.IsHunterGuideEnd) {
        ReportOnce("tutorial_step_3-18");
    } else {
        guide.GuideEnd();
        AnalyticsSDKManager::AnalyticsGuide("tutorial_step_2_12");
    }
    if (kReportedFirstGround) return;
    kReportedFirstGround = true;
    AnalyticsSDKManager::AnalyticsEvent("huntingground_unlock", E_AnalyticsType::QarnData,
                                        {{"huntingground_name", "tour1"}});
}

void HunterMainUI::PlayMusic(bool isRestarted) {
    AudioManager& audioManager = AudioManager::Instance();
    if (isRestarted && audioPlayer) audioManager.OnPlayEnd(std::exchange(audioPlayer, nullptr));
    if (!audioPlayer)
        audioPlayer = audioManager.Play(EAudioChannel::Voice, EAudioLayer::MainBGM, "UI_BGM", true, 1, false);
}

// ---- What is shown ----

void HunterMainUI::ShowPlayer() {
    const Player& player = *Player::player;
    const HunterPlayer& career = *HunterPlayer::hunterPlayer;
    ShowPicture(playerIcon, kPortraits.Of(player.HeadImage));
    playerName->plain = true;
    playerName->text = player.nickName;
    AllRank->text = Grouped(career.HunterScore);
    goldDisplay_.Show(Money, career.HunterGold.ownCount);
    diamondDisplay_.Show(DiamondNum, career.HunterDiamond);
}

void HunterMainUI::ShowTier() {
    auto tier = Row<HunterRank>(HunterPlayer::hunterPlayer->PlayerRank);
    HunterRankIcon->SetActive(tier && (Ranks().CurPlayerInRankList || Ranks().IsNewPlayeRank));
    if (!tier) return;
    ShowPicture(RankJiangbeiIcon, kTierPictures.Of(tier->icon));
    RankName->text = Words("Rank_" + std::to_string(tier->ID));
    for (size_t i = 0; i < Star.size(); ++i) Star[i]->greyed = static_cast<int>(i) >= tier->star;
}

void HunterMainUI::ShowRifle() {
    const HunterWeaponInfo* rifle = Rifles().currentWeapon;
    if (!rifle) return;
    WeaponName->text = Words(rifle->weaponInfo.name);
    WeaponPower->text = Grouped(rifle->Power);
    ShowPicture(WeaponIcon, kRiflePictures.Of(rifle->weaponInfo.weaponData->icon));
    WeaponClassColor->Show(rifle->hunterWeaponData->weaponClass);
}

void HunterMainUI::ShowBullet() {
    const HunterBulletInfo* bullet = Bullets().currentBullet;
    if (!bullet) return;
    BulletName->text = Words(bullet->hunterBullet->BulletName);
    ShowPicture(BulletIcon, kBulletPictures.Of(bullet->hunterBullet->icon));
    BulletNum->text = (bullet->IsUnlimited() ? "" : Words("hunt_154")) + bullet->CountText();
    BulletClassColor->Show(bullet->hunterBullet->bulletClass);
}

// Scrolls to the newest ground at first and whenever another one was unlocked. Otherwise, stays at the ground
// that the player has chosen.
void HunterMainUI::ShowGrounds() {
    HunterPlayer& career = *HunterPlayer::hunterPlayer;
    career.CheckLockChapter();
    // An update may have added grounds or lowered the scores that unlock them.
    if (career.HunterScore > 0) career.OpenGrounds();
    scrollView->SetCount(static_cast<int>(HunterMissionController::Instance().HunterMission.size()));
    if (career.CurLockChapter <= currentHunterGround) return;
    scrollView->ScrollTo(career.CurLockChapter - 1, currentHunterGround < 0 ? 0 : scrollView->snapSeconds);
    currentHunterGround = career.CurLockChapter;
}

void HunterMainUI::ChangeStartBattleCost(int cost, int groundIndex, bool isLocked) {
    index = groundIndex;
    StartBtn->object->SetActive(!isLocked);
    startBtn_UnLock->object->SetActive(isLocked);
    const Ref<CanvasGroup> guideGroup = Guide->GetOrAdd<CanvasGroup>(); // points to `StartBtn`
    guideGroup->alpha = isLocked ? 0 : 1;
    guideGroup->blocksTouches = !isLocked;
    groundFee_ = cost;
    ShowFees();
    LockText->text = Words("hunt_126");
    const HuntingGround& ground =
        *HunterMissionController::Instance().HunterMission.at(static_cast<size_t>(groundIndex));
    Ground->Show(ground.Pic);
    const int missingScore = ground.UnlockScore - HunterPlayer::hunterPlayer->HunterScore;
    descText->text = FormatText(Words("hunt_120"), Grouped(missingScore), 0);
}

void HunterMainUI::ShowFees() {
    ShowPrice(StartBtnCost, groundFee_, HunterPlayer::hunterPlayer->HunterGold.ownCount);
    for (const auto& cell : scrollView->Cells())
        if (const auto card = cell.As<HunterMainCell>()) card->ShowFee();
}

// Gold, pieces or bullets may arrive while this screen is open, for example from a slow purchase or a task.
void HunterMainUI::OnPlayerChanged() {
    ShowPlayer();
    ShowTier();
    ShowRifle();
    ShowBullet();
    ShowFees();
    RefreshGiftBagUIRedDot();
}

void HunterMainUI::RefreshGiftBagUIRedDot() {
    for (const Ref<RedDotItem>& badge : RedDotTips) badge->RefreshRedDotNum();
    const bool hasOnlyFirstRifle = Rifles().ownerWeaponList.size() <= 1;
    RifleGuide->SetActive(hasOnlyFirstRifle && RedDotItem::CountOf(RedDotType::BetterWeapons) > 0);
    TaskGuide->SetActive(HasExpiringPrizes());
}

void HunterMainUI::HunterGroundUnLockEffectMask() {
    UnLockEffectMask->SetActive(true);
    unlockMaskTimer_.Cancel();
    unlockMaskTimer_ = After(1.7f, engine::Clock::Real, [self = Ref(this)] {
        if (self) self->UnLockEffectMask->SetActive(false);
    });
}

// ---- Seasons and offers ----

// Shows the results of a season that has ended, if the player took part.
void HunterMainUI::CheckRank() {
    if (!Ranks().IsNewSeason || !Ranks().CurPlayerInRankList) return;
    Ranks().IsNewSeason = false;
    Leaderboard leaderboard = Ranks().GetLocalSeasonData();
    if (leaderboard.empty())
        return Log::Error("HunterMainUI: there is no leaderboard of the season that has ended");
    // Newcomers have no seasons. If they have moved up and haven't seen it yet, the window shows the ladder
    // of tiers instead of a leaderboard.
    auto tier = Row<HunterRank>(Ranks().LastSeasonEndPlayerRank);
    const bool isLadderShown = tier && tier->isAlone == 1;
    UIController::Instance().OpenWin(WinName::HunterRankSeasonEndPopup, OpenFlag::Ignore,
                                     isLadderShown ? WinArgs{true} : WinArgs{leaderboard});
}

void HunterMainUI::ScheduleOffer(int occasion) {
    if (!Guide->ActiveSelf()) dueOfferOccasion_ = occasion;
}

// Opens a waiting offer, but not while another window covers this screen or a new ground is being unlocked.
void HunterMainUI::OnUpdate() {
    if (HunterPlayer::hunterPlayer->NewGround != 0) noOfferUntil_ = Time::realTime + kOfferDelaySeconds;
    if (dueOfferOccasion_ != 0 && Time::realTime >= noOfferUntil_ &&
        UIController::Instance().IsInFront(winName))
        Shop().PushGift(std::exchange(dueOfferOccasion_, 0));
}

void HunterMainUI::CloseHunterRankSeasonEndPopupOpenPush() {
    if (Guide->ActiveSelf() || !std::exchange(OpenGiftPush, false)) return;
    ScheduleOffer(1);
}

// ---- Starting a hunt ----

void HunterMainUI::StartBattle() {
    // No hunt can start while the season is being settled.
    if (Ranks().CheckCanEnterBattle())
        return BlackFlyTipSpawner::Show(
            TimeUtil::ToTimeFormat(static_cast<double>(Ranks().SecondsToSeasonEnd()), "hunt_225"));
    if (HunterServer::Instance().EnterHunter()) return; // a window shows the download of missing assets
    const bool isGuideShown = Guide->ActiveSelf();
    if (isGuideShown) AnalyticsSDKManager::AnalyticsGuide("tutorial_step_2_13");
    const auto& ground = HunterMissionController::Instance().HunterMission.at(static_cast<size_t>(index));
    const bool canPay = HunterPlayer::hunterPlayer->HunterGold.ownCount >= ground->EntranceCost;
    if (!canPay && !isGuideShown) PlayUISound("jinggao1");
    if (canPay && audioPlayer) AudioManager::Instance().OnPlayEnd(std::exchange(audioPlayer, nullptr));
    EventCenter::Dispatch(ConstKey::Event_HunterMainUIStartBattle, index, testLevelData);
    ReportOnce("tutorial_step_2_13");
}

void HunterMainUI::UnEnableTOGroud() {
    PlayUISound("jinggao1");
}

void HunterMainUI::JumpGuideClick() {
    Appear(Guide, false);
    HunterPlayer::hunterPlayer->UpdateHunterGuide(static_cast<int>(HunterGuide::Over));
}

void HunterMainUI::GuideStartBattleClick() {
    EventCenter::Dispatch(ConstKey::Event_Hunt_GuideStartBattle);
    HunterPlayer::hunterPlayer->UpdateHunterGuide(static_cast<int>(HunterGuide::BattleStart));
    StartBattle();
}

void HunterMainUI::CloseLevelTest() {
    levelTest->SetActive(false);
    if (!isTest->IsOn()) return;
    testLevelData = std::make_shared<TestLevelData>(TestLevelData{.IsTest = true,
                                                                  .IsLockLevel = lockLevel->IsOn(),
                                                                  .IsWin = isWin->IsOn(),
                                                                  .LevelID = Util::ToInt(levelID->Written()),
                                                                  .Score = Util::ToInt(scoreIF->Written())});
}

void HunterMainUI::TestRank() {
    HunterPlayer::hunterPlayer->UpdateRankScore(20'000'000);
    Ranks().CheckBattleEndRefreshRank();
}

void HunterMainUI::TestGroundScore() {
    HunterPlayer::hunterPlayer->UpdateHunterChapterScoreTest(index + 1, Util::ToInt(scoreIF->Written()));
    ShowPlayer();
    ShowGrounds();
}

// ---- To other windows ----

// No button of the layout calls these two functions. They show the results of the last season, and a chest
// without contents.
void HunterMainUI::CheckNewSeason() {
    if (Ranks().IsNewSeason)
        OpenWindow(WinName::HunterRankBattleEndUI,
                   PlaceWon{Ranks().GetLocalSeasonData(), HunterPlayer::hunterPlayer->LastPlayerRanking});
}
void HunterMainUI::OnClickOpeningChest() {
    OpenWindow(WinName::HunterChestUI_OpenChest);
}

void HunterMainUI::OnPhysicalBack() {
    if (Time::time - lastBackPressedTime <= kSecondPressSeconds) {
        AnalyticsSDKManager::HuntUserPlayerProgress();
        Application::Quit();
        return;
    }
    lastBackPressedTime = Time::time;
    BlackFlyTipSpawner::Show(Words(HasExpiringPrizes() ? "quit_with_prizes" : "hunt_134"),
                             kSecondPressSeconds);
}

} // namespace
} // namespace game
