#include "game/progression/shop/FreeTimerPurchaseItem.h"

#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/ads/UIAdsController.h"
#include "game/progression/shop/StorePurchases.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"

namespace game {

void FreeTimerPurchaseItem::BuyFree(Done done) {
    UIAdsController& ads = UIAdsController::Instance();
    if (!ads.CanPlay(RewardAdsType::Shop)) {
        BlackFlyTipSpawner::Show(Words("New003"));
        return;
    }
    ads.ShowAds(RewardAdsType::Shop, "Shop", [this, done = std::move(done)] {
        const bool isDiamonds = !Contents().empty() && Contents()[0].CurrencyID == "diamond";
        if (auto constants = Row<Constant>(12); constants && isDiamonds)
            SpecialDisCount = Util::ToFloat(constants->value1);
        const Rewards rewards = GetObjDirect(SpecialDisCount);
        StorePurchases::PlaySound();
        EventCenter::Dispatch(ConstKey::Newbie_ReceiveFreeDiamond);
        if (done) done(rewards);
    });
}

PurchaseItem::Rewards FreeTimerPurchaseItem::GetObjDirect(float times) {
    return Unpack((times == 0 ? 1 : times) * static_cast<float>(GamePlay::Instance()->addRewardPercent));
}

} // namespace game
