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

std::string TimeLeft(int64_t seconds) {
    const int64_t minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    return days > 0 ? FormatText(Words("hunt_149"), days, hours % 24, minutes % 60)
                    : FormatText(Words("hunt_222"), hours, minutes % 60, seconds % 60);
}

} // namespace

// ---- An item of the pack ----

void HunterShopExtraGiftCell::OnChildAwake() {
    AddListener([this] {
        if (const Action open = openDetails_) open();
    });
}

void HunterShopExtraGiftCell::ShowItem(const Ref<Image>& place, const std::string& picture, int grade,
                                       const std::string& name, int count) {
    object->SetActive(true);
    for (const Ref<Image>& each : {weaponIcon, bulletIcon, chestIcon, currIcon})
        ShowPicture(each, each == place ? picture : "");
    Light->SetActive(place == weaponIcon);
    giftbg->Show(grade);
    giftName->text = name;
    giftNum->text = Grouped(count);
}

void HunterShopExtraGiftCell::Show(const HunterChestInfo& reward) {
    const RewardLook look = RewardLook::Of(reward);
    openDetails_ = {};
    if (reward.AwardType == ChestAwardType::WeaponDebris) {
        const int pieces = Rifles().GetWeaponUpdateCoust(reward.WeaponDebrisID, 1); // to unlock the rifle
        ShowItem(weaponIcon, look.picture, look.grade, look.name, pieces);
        giftNum->text = Grouped(pieces) + " " + FormatText(Words("chest_pieces"), pieces);
        openDetails_ = [id = reward.WeaponDebrisID] {
            const HunterWeaponSystem& rifles = Rifles();
            if (HunterWeaponInfo* rifle = rifles.GetWeapon(id))
                UIController::Instance().OpenWin(
                    WinName::HunterWeaponCompare, OpenFlag::MoveIndex,
                    ComparedRifles{.carried = rifles.currentWeapon, .other = rifle});
        };
    } else if (reward.AwardType == ChestAwardType::Bullet) {
        ShowItem(bulletIcon, look.box, look.grade, look.name, reward.BulletCount);
        giftNum->text = FormatText(Words("bullet_hunts"), reward.BulletCount);
        openDetails_ = [id = reward.BulletID] {
            if (HunterBulletInfo* bullet = Bullets().GetBullet(id))
                UIController::Instance().OpenWin(WinName::HunterBulletInfoView, OpenFlag::Ignore,
                                                 BulletPage{.bullet = bullet, .withoutOffer = true});
        };
    } else {
        ShowItem(currIcon, look.picture, look.grade, look.name, reward.CurrencyCount);
    }
}

void HunterShopExtraGiftCell::ShowChest(int chestID, int count) {
    auto chest = Row<HuntingChest>(chestID);
    if (!chest) return object->SetActive(false);
    ShowItem(chestIcon, kChestPictures.Of(chest->icon), chest->grade, Words(chest->name), count);
    constexpr bool kOpening = false, kAnotherOpens = false, kWithoutButton = true;
    openDetails_ = [chestID] { OnClickObj(chestID, kOpening, 0, kAnotherOpens, kWithoutButton); };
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

void PackageView::ShowRifle(int rifleID, const std::string& background) {
    const HunterWeaponInfo* rifle = Rifles().GetWeapon(rifleID);
    const auto first = Rifles().Upgrade(rifleID, 0);
    if (!rifle || !first) return;
    ShowPicture(gunbgImage, background);
    ShowPicture(gunImage, kRiflePictures.Of(rifle->weaponInfo.weaponData->icon));
    gunName->text = Words(rifle->weaponInfo.name);
    gunPowerText->text = Grouped(first->power);
    gunDamageText->text = Grouped(first->damage);
    gunMuzzleSpeedText->text = Grouped(first->speed);
    gunScoreAddText->text = Percent(first->scoreAdd);
    gunAimText->text = std::to_string(first->zoom);
    gunBulletTimeText->text = std::to_string(first->bulletTime);
    gunAimTimeText->text = std::to_string(first->openTime);
    gunDebris->text = "X" + std::to_string(first->debris);
    if (Head) Head->Show(rifle->hunterWeaponData->weaponClass);
}

void PackageView::ShowBullet(int bulletID, const std::string& background) {
    auto kind = Row<HunterBullet>(bulletID);
    if (!kind) return;
    ShowPicture(bulletbgImage, background);
    ShowPicture(bulletImage, kBulletPictures.Of(kind->icon));
    bulletName->text = Words(kind->BulletName);
    bulletCountText->text = std::to_string(kind->bulletNum);
    bulletDamageText->text = Percent(kind->DamageBonus);
    bulletScoreText->text = Percent(kind->killBonus);
    bulletLengthText->text = ToText(kind->Penetration) + "m";
    if (Head) Head->Show(kind->bulletClass);
}

void PackageView::Show(const PurchaseItem& package) {
    const PurchaseItemData& row = *package.m_data;
    const PurchaseItem::Rewards contents = package.Contents();
    auto first = [&](ChestAwardType what) {
        return std::ranges::find_if(contents, [=](const auto& each) { return each.AwardType == what; });
    };
    if (gun && bullet) {
        const auto rifle = first(ChestAwardType::WeaponDebris), bullets = first(ChestAwardType::Bullet);
        const std::string background =
            "NewHuntUI/HunterShop/" + (row.pic.empty() ? "shop_qiangdi1" : row.pic);
        const bool isRifle = rifle != contents.end();
        gun->SetActive(isRifle);
        bullet->SetActive(!isRifle && bullets != contents.end());
        if (isRifle)
            ShowRifle(rifle->WeaponDebrisID, background);
        else if (bullets != contents.end())
            ShowBullet(bullets->BulletID, background);
    }
    if (giftTitleName) giftTitleName->text = Words(row.nameIndex);
    const float saved = row.OnSale.empty() ? 0 : Util::ToFloat(row.OnSale);
    if (onSaleDiscount) onSaleDiscount->SetActive(saved != 0);
    if (onSaleDiscountText) onSaleDiscountText->text = Percent(saved);
    if (countTime) countTime->SetActive(package.UnShelfTime != 0);
    if (countTimeText) Countdown::Show(countTimeText, package.UnShelfTime, Deadline::By::Server, TimeLeft);

    // Rifles and bullets first, then chests, then gold, then diamonds.
    size_t slot = 0;
    auto next = [&](auto&& fill) {
        if (slot < hunterShopExtraGift.size()) fill(*hunterShopExtraGift[slot]);
        ++slot;
    };
    auto show = [&](auto&& belongs) {
        for (const HunterChestInfo& each : contents)
            if (belongs(each)) next([&](HunterShopExtraGiftCell& cell) { cell.Show(each); });
    };
    show([](const HunterChestInfo& each) { return each.AwardType != ChestAwardType::Currency; });
    for (auto [chest, count] : HuntingChestSystem::SplitPurchaseItemDataChest(row.chest))
        next([&, chest = chest, count = count](HunterShopExtraGiftCell& cell) {
            cell.ShowChest(chest, count);
        });
    show([](const HunterChestInfo& each) { return each.CurrencyID == "gold"; });
    show([](const HunterChestInfo& each) { return each.CurrencyID == "diamond"; });
    for (size_t i = slot; i < hunterShopExtraGift.size(); ++i)
        hunterShopExtraGift[i]->object->SetActive(false);
    if (slot > hunterShopExtraGift.size())
        Log::Error("package " + std::to_string(row.ID) + " holds " + std::to_string(slot) +
                   " things, and not all are shown");
}

} // namespace game
