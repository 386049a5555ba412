#include "game/player/goods/Currencies.h"

#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/data/player/HuntingTables.h"
#include "game/data/player/ProfileTables.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/player/PlayerOtherModes.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/windows/UIController.h"

namespace game {

void RetryAfterReward(std::function<void()> retry) {
    auto* event = EventCenter::GetEvent(ConstKey::Event_PopRewardEnd);
    event->Clear();
    if (retry) event->Register(std::move(retry));
}

static bool PayDiamonds(int64_t price, std::function<void()> retry) {
    HunterPlayer& career = *HunterPlayer::hunterPlayer;
    const int64_t missingDiamonds = price - career.HunterDiamond;
    RetryAfterReward(missingDiamonds > 0 ? std::move(retry) : nullptr);
    if (missingDiamonds > 0) {
        UIController::Instance().PopupWin(WinName::CurrencyRecommendationPopUI, OpenFlag::Ignore,
                                          Purchase{PurchaseType::Diamond, missingDiamonds});
        return false;
    }
    PlayPaySound();
    AnalyticsSDKManager::UserAddSet("total_usegold_num", price);
    career.UpdateHunterDiamond(-static_cast<int>(price));
    EventCenter::Dispatch(ConstKey::Event_SpendDiamond, price);
    return true;
}

bool PayPrice(PurchaseType currency, int64_t price, std::function<void()> retry) {
    switch (currency) {
    case PurchaseType::Diamond: return PayDiamonds(price, std::move(retry));
    case PurchaseType::Gold: return PlayerOtherModes::Instance().gold.Spend(price, std::move(retry));
    case PurchaseType::PVPGold: return PlayerOtherModes::Instance().pvpGold.Spend(price, std::move(retry));
    default: return false;
    }
}

// ---- Gold ----

void HunterGold::StoreCount(int64_t count) {
    OnOwnHunterGoldCountChanged.Raise(ownCount, count);
    ownCount = count;
    Table<HunterPlayerData>().Update(nullptr, "HunterCurrency", ownCount);
}

bool HunterGold::Spend(int64_t cost) {
    if (!JudgeEnough(cost)) return false;
    StoreCount(ownCount - cost);
    return true;
}

bool HunterGold::Spend(int64_t cost, std::function<void()> retry) {
    RetryAfterReward({});
    if (Spend(cost)) return true;
    RetryAfterReward(std::move(retry));
    UIController::Instance().PopupWin(WinName::CurrencyRecommendationPopUI, OpenFlag::Ignore,
                                      Purchase{PurchaseType::HunterGold, cost - ownCount});
    return false;
}

bool HunterGold::SpendTest(int64_t cost) {
    StoreCount(ownCount - cost);
    return true;
}

void HunterGold::GetObjDirect(int64_t count) {
    PlayGainSound();
    GetObjDirect(count, false);
}

void HunterGold::GetObjDirect(int64_t count, bool) {
    HunterPlayer::hunterPlayer->UpdateHunterCurrency(static_cast<int>(count));
}

void HunterGold::SetData(int64_t addedCount) {
    StoreCount(ownCount + addedCount);
}

// ---- Diamonds ----

bool Diamond::SpendIfEnough(int64_t cost) {
    if (!JudgeEnough(cost)) {
        BlackFlyTipSpawner::Show("Diamond Is Not Enough!");
        return false;
    }
    PlayPaySound();
    AnalyticsSDKManager::UserAddSet("total_usegold_num", cost);
    OnOwnCountChanged.Raise(ownCount, ownCount - cost);
    ownCount -= cost;
    Table<PlayerData>().Update(nullptr, "diamond", ownCount);
    return true;
}

bool Diamond::Spend(int64_t cost) {
    return SpendIfEnough(cost);
}

bool Diamond::Spend(int64_t cost, std::function<void()> retry) {
    RetryAfterReward({});
    if (!SpendIfEnough(cost)) {
        RetryAfterReward(std::move(retry));
        return false;
    }
    EventCenter::Dispatch(ConstKey::Event_SpendDiamond, cost);
    return true;
}

void Diamond::GetObjDirect(int64_t count, bool playAudio) {
    if (playAudio) PlayGainSound();
    SetData(count);
}

void Diamond::SetData(int64_t addedCount) {
    HunterPlayer::hunterPlayer->UpdateHunterDiamond(static_cast<int>(addedCount));
}

// ---- Others ----

HeadFrame::HeadFrame(int id) : name(std::to_string(id)) {
    if (auto portrait = Player::player->CheckHeadImage(id)) icon = portrait->icon;
}

void HeadFrame::GetObjDirect(int64_t) {
    Player::player->GetHeadImage(Util::ToInt(name));
}

bool CurrencyIntegral::Spend(int64_t cost) {
    Player::player->AddCurrencyIntegral(static_cast<int>(-cost));
    return true;
}

void CurrencyIntegral::GetObjDirect(int64_t count) {
    Player::player->AddCurrencyIntegral(static_cast<int>(count));
}

} // namespace game
