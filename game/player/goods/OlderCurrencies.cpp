#include "game/player/goods/OlderCurrencies.h"

#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/player/PlayerOtherModes.h"
#include "game/player/goods/Currencies.h"
#include "game/player/goods/Goods.h"
#include "game/presentation/sound/AudioController.h"
#include "game/ui/windows/UIController.h"

namespace game {

void OlderCurrency::StoreCount(int64_t count) {
    OnOwnCountChanged.Raise(OwnCount(), count);
    balance_.SetCount(count);
}

bool OlderCurrency::Spend(int64_t cost) {
    if (!JudgeEnough(cost)) {
        UIController::Instance().PopupWin(WinName::CurrencyRecommendationPopUI, OpenFlag::Ignore,
                                          Purchase{currency_, cost - OwnCount()});
        return false;
    }
    StoreCount(OwnCount() - cost);
    OnSpent(cost);
    return true;
}

bool OlderCurrency::Spend(int64_t cost, std::function<void()> retry) {
    RetryAfterReward({});
    if (Spend(cost)) return true;
    RetryAfterReward(std::move(retry));
    return false;
}

void OlderCurrency::GetObjDirect(int64_t count, bool playAudio) {
    if (playAudio) PlayEarnSound();
    SetData(count);
}

void OlderCurrency::SetData(int64_t addedCount) {
    StoreCount(OwnCount() + addedCount);
}

// ---- Tokens ----

void PVPGold::SetData(int64_t addedCount) {
    AnalyticsSDKManager::UserAddSet("total_gettoken_num", addedCount);
    if (!PlayerOtherModes::Instance().PlayerUnlockPVPgold) Player::player->SetPlayerUnlockPVPgold();
    OlderCurrency::SetData(addedCount);
}

void PVPGold::OnSpent(int64_t cost) {
    AnalyticsSDKManager::UserAddSet("total_usetoken_num", cost);
    AudioController::Instance().PlayOneShot(AudioName::Diamond_Spend);
}

void PVPGold::PlayEarnSound() {
    AudioController::Instance().PlayOneShot(AudioName::Diamond_Add);
}

// ---- Skill points ----

void SkillPoint::GetObjDirect(int64_t amountChange) {
    balance_.SetCount(OwnCount() + amountChange);
    EventCenter::Dispatch(ConstKey::Event_SkillPointChange, OwnCount());
}

bool SkillPoint::Spend(int64_t cost) {
    if (!JudgeEnough(cost)) return false;
    GetObjDirect(-cost);
    return true;
}

} // namespace game
