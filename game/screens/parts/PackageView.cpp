#include "game/screens/parts/PackageView.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Percent.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/RiflePages.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/progression/chests/ChestPages.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/screens/parts/RewardLook.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(HunterShopExtraGiftCell)
REGISTER_COMPONENT(PackageView)

namespace {

std::string TimeLeftText(int64_t seconds) {
    const int64_t minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    return days > 0 ? FormatText(Words("hunt_149"), days, hours % 24, minutes % 60)
                    : FormatText(Words("hunt_222"), hours, minutes % 60, seconds % 60);
}

} // namespace

// ---- An item of the pack ----

void HunterShopExtraGiftCell::OnChildAwake() {
    AddListener([this] {
        if (const Action openDetails = openDetails_) openDetails();
    });
}

void HunterShopExtraGiftCell::ShowItem(const Ref<Image>& usedImage, const std::string& picture, int grade,
                                       const std::string& name, int count) {
    object->SetActive(true);
    for (const Ref<Image>& image : {weaponIcon, bulletIcon, chestIcon, currIcon})
        ShowPicture(image, image == usedImage ? picture : "");
    Light->SetActive(usedImage == weaponIcon);
    giftbg->Show(grade);
    giftName->text = name;
    giftNum->text = Grouped(count);
}

void HunterShopExtraGiftCell::Show(const HunterChestInfo& reward) {
    const RewardLook rewardLook = RewardLook::Of(reward);
    openDetails_ = {};
    if (reward.AwardType == ChestAwardType::WeaponDebris) {
        const int piecesToUnlock = Rifles().GetWeaponUpdateCoust(reward.WeaponDebrisID, 1);
        ShowItem(weaponIcon, rewardLook.picture, rewardLook.grade, rewardLook.name, piecesToUnlock);
        giftNum->text = Grouped(piecesToUnlock) + " " + FormatText(Words("chest_pieces"), piecesToUnlock);
        openDetails_ = [id = reward.WeaponDebrisID] {
            const HunterWeaponSystem& rifles = Rifles();
            if (HunterWeaponInfo* rifle = rifles.GetWeapon(id))
                UIController::Instance().OpenWin(
                    WinName::HunterWeaponCompare, OpenFlag::MoveIndex,
                    ComparedRifles{.carried = rifles.currentWeapon, .other = rifle});
        };
    } else if (reward.AwardType == ChestAwardType::Bullet) {
        ShowItem(bulletIcon, rewardLook.bulletBoxPicture, rewardLook.grade, rewardLook.name,
                 reward.BulletCount);
        giftNum->text = FormatText(Words("bullet_hunts"), reward.BulletCount);
        openDetails_ = [id = reward.BulletID] {
            if (HunterBulletInfo* bullet = Bullets().GetBullet(id))
                UIController::Instance().OpenWin(WinName::HunterBulletInfoView, OpenFlag::Ignore,
                                                 BulletPage{.bullet = bullet, .withoutOffer = true});
        };
    } else {
        ShowItem(currIcon, rewardLook.picture, rewardLook.grade, rewardLook.name, reward.CurrencyCount);
    }
}

void HunterShopExtraGiftCell::ShowChest(int chestID, int count) {
    auto chest = Row<HuntingChest>(chestID);
    if (!chest) return object->SetActive(false);
    ShowItem(chestIcon, kChestPictures.Of(chest->icon), chest->grade, Words(chest->name), count);
    constexpr bool kIsOpening = false, kIsAnotherOpening = false, kIsButtonHidden = true;
    openDetails_ = [chestID] { OnClickObj(chestID, kIsOpening, 0, kIsAnotherOpening, kIsButtonHidden); };
}

void HunterShopExtraGiftCell::OnClickObj(int chestID, bool isOpen, int chestIndex, bool otherIsOpening,
                                         bool openButtonHide) {
    UIController::Instance().OpenWin(WinName::HunterChestUI_Info, OpenFlag::Popup,
                                     ChestPage{.chest = chestID,
                                               .isOpening = isOpen,
                                               .slot = chestIndex,
                                               .isAnotherOpening = otherIsOpening,
                                               .isOnlyLookedAt = openButtonHide});
}

// ---- The pack ----

void PackageView::ShowRifle(int rifleID, const std::string& backgroundPath) {
    const HunterWeaponInfo* rifle = Rifles().GetWeapon(rifleID);
    const auto firstLevel = Rifles().UpgradeRow(rifleID, 0);
    if (!rifle || !firstLevel) return;
    ShowPicture(gunbgImage, backgroundPath);
    ShowPicture(gunImage, kRiflePictures.Of(rifle->weaponInfo.weaponData->icon));
    gunName->text = Words(rifle->weaponInfo.name);
    gunPowerText->text = Grouped(firstLevel->power);
    gunDamageText->text = Grouped(firstLevel->damage);
    gunMuzzleSpeedText->text = Grouped(firstLevel->speed);
    gunScoreAddText->text = Percent(firstLevel->scoreAdd);
    gunAimText->text = std::to_string(firstLevel->zoom);
    gunBulletTimeText->text = std::to_string(firstLevel->bulletTime);
    gunAimTimeText->text = std::to_string(firstLevel->openTime);
    gunDebris->text = "X" + std::to_string(firstLevel->debris);
    if (Head) Head->Show(rifle->hunterWeaponData->weaponClass);
}

void PackageView::ShowBullet(int bulletID, const std::string& backgroundPath) {
    auto bullet = Row<HunterBullet>(bulletID);
    if (!bullet) return;
    ShowPicture(bulletbgImage, backgroundPath);
    ShowPicture(bulletImage, kBulletPictures.Of(bullet->icon));
    bulletName->text = Words(bullet->BulletName);
    bulletCountText->text = std::to_string(bullet->bulletNum);
    bulletDamageText->text = Percent(bullet->DamageBonus);
    bulletScoreText->text = Percent(bullet->killBonus);
    bulletLengthText->text = ToText(bullet->Penetration) + "m";
    if (Head) Head->Show(bullet->bulletClass);
}

void PackageView::Show(const PurchaseItem& package) {
    const PurchaseItemData& packRow = *package.m_data;
    const PurchaseItem::Rewards contents = package.Contents();
    auto findFirstReward = [&](ChestAwardType type) {
        return std::ranges::find_if(contents, [=](const auto& reward) { return reward.AwardType == type; });
    };
    if (gun && bullet) {
        const auto rifleReward = findFirstReward(ChestAwardType::WeaponDebris),
                   bulletReward = findFirstReward(ChestAwardType::Bullet);
        const std::string backgroundPath =
            "NewHuntUI/HunterShop/" + (packRow.pic.empty() ? "shop_qiangdi1" : packRow.pic);
        const bool hasRifle = rifleReward != contents.end();
        gun->SetActive(hasRifle);
        bullet->SetActive(!hasRifle && bulletReward != contents.end());
        if (hasRifle)
            ShowRifle(rifleReward->WeaponDebrisID, backgroundPath);
        else if (bulletReward != contents.end())
            ShowBullet(bulletReward->BulletID, backgroundPath);
    }
    if (giftTitleName) giftTitleName->text = Words(packRow.nameIndex);
    const float discount = packRow.OnSale.empty() ? 0 : Util::ToFloat(packRow.OnSale);
    if (onSaleDiscount) onSaleDiscount->SetActive(discount != 0);
    if (onSaleDiscountText) onSaleDiscountText->text = Percent(discount);
    if (countTime) countTime->SetActive(package.UnShelfTime != 0);
    if (countTimeText)
        Countdown::Show(countTimeText, package.UnShelfTime, Deadline::By::Server, TimeLeftText);

    // Rifles and bullets first, then chests, then gold, then diamonds.
    size_t itemCount = 0;
    auto fillNextSlot = [&](auto&& fillCell) {
        if (itemCount < hunterShopExtraGift.size()) fillCell(*hunterShopExtraGift[itemCount]);
        ++itemCount;
    };
    auto showRewards = [&](auto&& isIncluded) {
        for (const HunterChestInfo& reward : contents)
            if (isIncluded(reward)) fillNextSlot([&](HunterShopExtraGiftCell& cell) { cell.Show(reward); });
    };
    showRewards([](const HunterChestInfo& reward) { return reward.AwardType != ChestAwardType::Currency; });
    for (auto [chestId, count] : HuntingChestSystem::SplitPurchaseItemDataChest(packRow.chest))
        fillNextSlot(
            [&, id = chestId, count = count](HunterShopExtraGiftCell& cell) { cell.ShowChest(id, count); });
    showRewards([](const HunterChestInfo& reward) { return reward.CurrencyID == "gold"; });
    showRewards([](const HunterChestInfo& reward) { return reward.CurrencyID == "diamond"; });
    for (size_t i = itemCount; i < hunterShopExtraGift.size(); ++i)
        hunterShopExtraGift[i]->object->SetActive(false);
    if (itemCount > hunterShopExtraGift.size())
        Log::Error("package " + std::to_string(packRow.ID) + " holds " + std::to_string(itemCount) +
                   " things, and not all are shown");
}

} // namespace game
