#include "tools/src/shared/proving/WindowArguments.h"

#include "game/account/cloud/GoogleCloudSave.h"
#include "game/data/Rows.h"
#include "game/data/config/ShopTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/RiflePages.h"
#include "game/progression/chests/ChestPages.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/progression/shop/ShopPages.h"
#include "game/screens/shop/GoodsItemBase.h"
#include "game/spare/screens/VideoOffer.h"
#include "game/ui/notices/GeneralTipWindowUI.h"
#include "game/ui/notices/Question.h"

using namespace game;

namespace proving {
namespace {

constexpr int kChestID = 120104, kRifleID = 649901, kBulletID = 220401, kDiamondItemID = 3002, kPackID = 6002;

HuntingChestSystem::Rewards RewardsOfEachKind() {
    return {{.AwardType = ChestAwardType::Currency, .CurrencyID = "gold", .CurrencyCount = 1000},
            {.AwardType = ChestAwardType::Currency, .CurrencyID = "diamond", .CurrencyCount = 6},
            {.AwardType = ChestAwardType::WeaponDebris, .WeaponDebrisID = kRifleID, .WeaponDebrisCount = 12},
            {.AwardType = ChestAwardType::Bullet, .BulletID = kBulletID, .BulletCount = 24}};
}

} // namespace

WinArgs ArgumentsOf(WinName window) {
    const Action doNothing = [] {};
    PurchaseItem* const diamondItem = PurchaseSystem::Instance().GetPurchaseItems(kDiamondItemID);
    HunterWeaponInfo *const equippedRifle = Rifles().currentWeapon, *const otherRifle =
                                                                        Rifles().GetWeapon(kRifleID);
    switch (window) {
    case WinName::MessagePopUI:
    case WinName::MessageTwoPopUI:
    case WinName::UniversalPopWin:
        return QuestionArgs{"A question", "And what it is about.", doNothing, doNothing};
    case WinName::MessageCustomPopUI:
        return QuestionArgs{"", "A question.", doNothing, doNothing, "No", "Yes", true};
    case WinName::GeneralTipWindowUI: return Notice{"Something to know."};
    case WinName::GeneralPopWindow: return PriceQuestionArgs{"What it is for.", "Buy gold", 5000, 0};
    case WinName::GeneralPaymentWindowUI:
        return PriceQuestionArgs{"Enter the hunt", "The winner takes both fees.", 300, 0, "Not given back"};
    case WinName::GoogleCloudPopUI: return CloudPage{"C1"};

    case WinName::HunterMoneyDeficit: return {WinName::HunterMainUI};
    case WinName::MoneyNotEnoughWindowUI: return {1};
    case WinName::CurrencyRecommendationPopUI: return Purchase{PurchaseType::HunterGold, 5000};
    case WinName::PlayAdsRewardWindowUI: return VideoReward{PurchaseType::Diamond};
    case WinName::MainResultAdsPop: return {true};
    case WinName::ShowChestDetailPopWin: return {Row<ChestData>(1)};

    case WinName::HunterChestUI_Info: return ChestPage{.chest = kChestID, .isOnlyLookedAt = true};
    case WinName::HunterChestUI_OpenChest:
        return ChestOpening{.chest = kChestID, .rewards = RewardsOfEachKind()};
    case WinName::HunterChestUI_ShowChest: return ShowChestRewardSummary{RewardsOfEachKind()};
    case WinName::HunterWeaponLevelUp: return {equippedRifle};
    case WinName::HunterWeaponCompare: return ComparedRifles{equippedRifle, otherRifle};
    case WinName::HunterWeaponGunLevelUp:
        return RifleUpgrade{true, WinName::HunterWeaponCompare, otherRifle, equippedRifle, true};
    case WinName::HunterBulletInfoView: return BulletPage{Bullets().GetBullet(kBulletID)};
    case WinName::HunterShop_OkPOP: return PurchaseQuestion{diamondItem, {}};
    case WinName::HunterShopGetGiftPOP: return PurchaseThanks{diamondItem, diamondItem->Contents()};
    case WinName::HunterShopGiftPush: return {kPackID};
    default: return {};
    }
}

} // namespace proving
