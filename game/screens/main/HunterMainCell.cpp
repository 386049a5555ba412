#include "game/screens/main/HunterMainCell.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Carousel.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/GroundScore.h"
#include "game/battle/Kept.h"
#include "game/battle/Settlement.h"
#include "game/battle/TestLevelData.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/data/config/WorldTables.h"
#include "game/online/phone/SDKManager.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterMissionController.h"
#include "game/player/HunterPlayer.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/Kept.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/screens/ScreenEvents.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(HunterMainCell)

namespace {

std::shared_ptr<HuntingGround> GroundAt(int index) {
    const auto& grounds = HunterMissionController::Instance().HunterMission;
    return index >= 0 && index < static_cast<int>(grounds.size()) ? grounds[static_cast<size_t>(index)]
                                                                  : nullptr;
}

} // namespace

void HunterMainCell::OnCreated() {
    EventCenter::GetEvent(ConstKey::Event_HunterMainUIStartBattle)
        ->Register(this, &HunterMainCell::StartGame);
}

void HunterMainCell::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_HunterMainUIStartBattle)
        ->Unregister(this, &HunterMainCell::StartGame);
}

void HunterMainCell::Click() {
    object->NearestAbove<Carousel>()->ScrollTo(index);
}

// Fades the cards on both sides of the middle one, more so the further out they are.
void HunterMainCell::UpdatePosition(float position) {
    constexpr float kMiddleDistance = 0.13f, kOuterAlpha = 0.15f;
    const float distanceFromMiddle = std::abs((position - 0.5f) * 6);
    object->GetOrAdd<CanvasGroup>()->alpha = distanceFromMiddle < kMiddleDistance ? 1
                                             : distanceFromMiddle > 1             ? kOuterAlpha
                                                                                  : 1 - distanceFromMiddle;
}

void HunterMainCell::ShowItem(int groundIndex) {
    auto ground = GroundAt(groundIndex);
    if (!ground) return;
    const HunterPlayer& career = *HunterPlayer::hunterPlayer;
    const bool isSelected = object->NearestAbove<Carousel>()->Selected() == groundIndex;
    const bool isLocked = !career.IsGroundOpen(*ground), isNewlyUnlocked = career.NewGround == ground->ID;
    ClickObj->SetActive(!isSelected);
    Lock->SetActive(isLocked || isNewlyUnlocked);
    Facts->SetActive(!Lock->ActiveSelf());
    LockSign->SetActive(true);
    Unlock_Effect->SetActive(false);
    NewGround->SetActive(false);
    // Grounds are unlocked by the player's total score, not by the one on the card's bar.
    UnlockScore->text =
        Grouped(std::min(career.HunterScore, ground->UnlockScore)) + "/" + Grouped(ground->UnlockScore);

    Name->text = LockedName->text = Words(ground->Name);
    NameNum->text = Words(ground->GroundName);
    Prize->text = Grouped(ground->Award);
    ShowFee();
    ShowPicture(BgIcon, kGroundPictures.Of(ground->Pic));
    ShowPicture(PreyIcon, kGroundPictures.Of(ground->PreyPic));
    ShowScore(*ground);

    if (!isSelected) return;
    PlayUISound("tongyonganniu");
    EventCenter::Dispatch(ConstKey::Event_HunterMainUIChangeStartBattleCost, ground->EntranceCost,
                          groundIndex, isLocked);
    if (isNewlyUnlocked && !unlockRoutine_) unlockRoutine_ = StartRoutine(this, PlayUnlocking(ground->ID));
}

void HunterMainCell::ShowFee() {
    if (const auto ground = GroundAt(index))
        ShowPrice(EntryFee, ground->EntranceCost, HunterPlayer::hunterPlayer->HunterGold.ownCount);
}

void HunterMainCell::ShowScore(const HuntingGround& ground) {
    ShowGroundScore(ground, WinNum, LoseNum, Score);
    const int score = ScoreOn(ground);
    const bool isFull = score >= ground.MaxScore;
    Score->color = isFull ? Color(0, 0, 0, 1) : Color(1);
    Score->outline = isFull ? 0 : 3;
    Slider->fill->object->Get<Image>()->color = isFull ? MaxSliderColor : SliderColor;
    Slider->SetValue(score == 0 ? 0 : static_cast<float>(score) / static_cast<float>(ground.MaxScore));
}

// Plays the unlocking of the ground. If the player leaves before the end, it plays again next time.
Routine HunterMainCell::PlayUnlocking(int groundId) {
    const bool isChestArriving = kNewChestSlot >= 0;
    if (isChestArriving) co_await RealSeconds(1.5f); // the new chest's arrival covers the card at first
    EventCenter::Dispatch(ConstKey::Event_HunterGroundUnLockEffectMask);
    co_await RealSeconds(0.5f);
    LockSign->SetActive(false);
    Unlock_Effect->SetActive(true);
    PlayUISound("oneOpenChest");
    co_await RealSeconds(0.45f);
    Appear(NewGround, true);
    PlayUISound("guanqshengli");
    co_await RealSeconds(0.55f);
    Appear(Lock, false);
    Appear(Facts, true);
    co_await RealSeconds(0.2f);
    Unlock_Effect->SetActive(false);
    HunterPlayer::hunterPlayer->NewGround = 0;
    constexpr int kSecondGround = 2;
    if (groundId == kSecondGround) SDKManager::Instance().MyCommonSDK.Review();
}

void HunterMainCell::StartGame(int groundIndex, const std::shared_ptr<const TestLevelData>& testLevel) {
    if (groundIndex < 0 || groundIndex != index) return;
    auto ground = GroundAt(groundIndex);
    if (!ground) return;
    if (HunterPlayer::hunterPlayer->HunterGold.ownCount < ground->EntranceCost)
        return HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Coins, true);
    Hunt().InitHuntingGround(ground);
    UIController::Instance().OpenWin(WinName::HudUI_Hunt_GameStartPanel, OpenFlag::Ignore,
                                     RivalSearch{ground, testLevel});
    kLastGround = groundIndex;
    AnalyticsSDKManager::AnalyticsEvent("hunting_start", E_AnalyticsType::QarnData,
                                        {{"huntingground_name", "tour" + std::to_string(ground->ID)}});
}

} // namespace game
