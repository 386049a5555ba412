#include "game/progression/ads/AdsItem.h"

#include <cmath>

#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/player/Player.h"
#include "game/time/Clock.h"
#include "game/time/TimerMgr.h"

namespace game {

namespace {

// Returns whether the player takes part in this A/B test.
bool IsInAbTest(const char* tag) {
    const Ref<GamePlay> gamePlay = GamePlay::Instance();
    return gamePlay && gamePlay->tagName.find(tag) != std::string::npos;
}

int DailyAdLimit(const AdsItem::Rules& rules) {
    if (rules.isFixed || rules.limitTime == AdsItem::kEndless || !IsInAbTest("Tag4")) return rules.limitTime;
    return static_cast<int>(
        std::ceil(static_cast<float>(rules.limitTime * GamePlay::Instance()->addNumPercent)));
}

std::optional<bool> IsMissionComplete(int missionId) {
    return AdsItem::isMissionComplete ? AdsItem::isMissionComplete(missionId) : std::nullopt;
}

} // namespace

AdsItem::AdsItem(const Rules& rules)
    : type(rules.type), adsType(rules.adsType), limitTime(DailyAdLimit(rules)), totalTimer(rules.totalTimer),
      limitMission(rules.limitMission), slotName_(ToText(rules.type)), adCountToday_(slotName_),
      conditionName_(rules.adsCondition ? rules.adsCondition : "") {
    if (Clock* cooldownClock = CooldownClock()) cooldownClock->OnClockEnd.Add(this, &AdsItem::Refresh);
    if (!conditionName_.empty()) condition_ = AdsConditions::Make(conditionName_);
}

Clock* AdsItem::CooldownClock() const {
    return Clock::Get(slotName_);
}

int AdsItem::currentPlayTime() const {
    return adCountToday_;
}

// An A/B test lifts the limits of one slot, for players who have spent the sum `payLimit` and completed the
// mission `levelid`.
bool AdsItem::IsWithoutLimits() const {
    return type == RewardAdsType::CompleteInterstitial && IsInAbTest("Tag2") &&
           Player::player->allBuyPrice == GamePlay::Instance()->payLimit &&
           IsMissionComplete(GamePlay::Instance()->levelid).value_or(false);
}

bool AdsItem::CanPlay() const {
    auto logRefusal = [](const char* reason) {
        GameDebug::Log(reason);
        return false;
    };
    if (!IsWithoutLimits()) {
        if (limitMission && !IsMissionComplete(limitMission).value_or(true))
            return logRefusal("广告limitMission");
        if (IsUsedUp()) return logRefusal("广告currentPlayTime");
        if (const Clock* cooldownClock = CooldownClock(); cooldownClock && !cooldownClock->IsTimeOut())
            return logRefusal("广告clock");
    }
    return !condition_ || condition_->Passed() || logRefusal("广告Passed");
}

void AdsItem::StartCooldown() {
    if (IsUsedUp() || totalTimer <= 0) return; // no cool-down is needed after the last ad of the day
    Clock::AddOrUpdate(slotName_, TimerMgr::Instance().GetNow(), totalTimer)
        .OnClockEnd.Add(this, &AdsItem::Refresh);
}

void AdsItem::ResetCondition() {
    if (condition_) condition_->OnAfterPlay();
}

void AdsItem::AddPlayTime() {
    adCountToday_ = currentPlayTime() + 1;
    StartCooldown();
    ResetCondition();
    Refresh();
}

void AdsItem::ResetTimer() {
    StartCooldown();
    ResetCondition();
}

void AdsItem::SetPassedCondition() {
    if (conditionName_ == kPassedMission) ResetCondition();
}

void AdsItem::Reset() {
    adCountToday_ = 0;
    if (Clock* cooldownClock = CooldownClock()) cooldownClock->Reset();
}

} // namespace game
