// Checks the chests, everything that is sold or given away, and the shelves of the shop.
#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "tools/src/authoring/rules/TableReview.h"

namespace game {

// ---- Chests ----

namespace {

// The chest of the first hunt has to open for free at once, and to unlock the second rifle. Opening a chest
// at once is free if at most 333 seconds are left (`HuntingChestSystem::DiamondsToOpen`).
void ReviewFirstChest(TableReview& review) {
    const HuntingChest* chest = review.Find<HuntingChest>(kFirstChest);
    const HunterWeaponUpgrade* secondRifleLevel = review.UpgradeLevel(kSecondRifle, 1);
    if (!chest || !secondRifleLevel || chest->openTime > 333 || chest->cardProp1 < 1 ||
        chest->pondCards1 + 1 < secondRifleLevel->debris)
        review.AddTableFault<HuntingChest>(fmt::format(
            "the first chest {} must open at once and unlock rifle {}", kFirstChest, kSecondRifle));
}

void ReviewChestKinds(TableReview& review) {
    std::set<std::tuple<int, int, int>> chestKinds;
    for (const auto& chest : review.Rows<HuntingChest>())
        chestKinds.emplace(chest.type, chest.grade, chest.tour);
    for (const auto& ground : review.Rows<HuntingGround>())
        for (int type : {1, 2})
            for (int grade = 1; grade <= 5; ++grade)
                if (!chestKinds.contains({type, grade, ground.ID}))
                    review.AddFault(
                        ground, fmt::format("no chest of type {}, grade {} for this ground", type, grade));
}

void ReviewChestPieces(TableReview& review, const HuntingChest& chest) {
    Ids rifleClasses;
    for (const auto& rifle : review.Rows<HunterWeaponData>())
        if (rifle.chestWeight > 0 && chest.tourMin <= rifle.unlock_chapter &&
            rifle.unlock_chapter <= chest.tourMax)
            rifleClasses.insert(rifle.weaponClass);
    if (!rifleClasses.contains(2) || !rifleClasses.contains(3) || rifleClasses.size() < 3)
        review.AddFault(chest, "needs rifles of class 2, of class 3 and of another class to draw from");
    if (Percent(chest.cardProp1) + Percent(chest.cardProp2) + Percent(chest.cardProp3) != 100)
        review.AddFault(chest, "cardProp1 to cardProp3 must be whole percents that add up to 1");
}

void ReviewChestBullets(TableReview& review, const HuntingChest& chest) {
    const float classChances[] = {chest.bulletProp1, chest.bulletProp2, chest.bulletProp3};
    if (std::abs(classChances[0] + classChances[1] + classChances[2] - 1) > 1e-6f)
        review.AddFault(chest, "bulletProp1 to bulletProp3 must add up to 1");
    Ids bulletClasses;
    for (const auto& bullet : review.Rows<HunterBullet>()) bulletClasses.insert(bullet.bulletClass);
    for (int i = 0; i < 3; ++i)
        if (chest.pondBullets > 0 && classChances[i] > 0)
            review.CheckReference(chest, "bulletProp", i + 2, bulletClasses, "bullet of class");
}

} // namespace

void ReviewChests(TableReview& review) {
    ReviewFirstChest(review);
    ReviewChestKinds(review);
    for (const auto& chest : review.Rows<HuntingChest>()) {
        ReviewChestPieces(review, chest);
        ReviewChestBullets(review, chest);
    }
}

// ---- Items ----

namespace {

std::set<std::string> ProductIDs(const TableReview& review) {
    std::set<std::string> productIDs;
    for (const auto& product : review.Rows<IapData>()) productIDs.insert(product.iapID);
    return productIDs;
}

struct Contents {
    Ids rifles;
    std::vector<TableReview::Entry> bullets, chests;
};

Contents ReviewContents(TableReview& review, const PurchaseItemData& item) {
    Contents contents;
    if (item.weapon != "0") contents.rifles = review.ParseIDs(item, "weapon", item.weapon);
    contents.bullets = review.ParseEntries(item, "bullet", item.bullet, 2);
    contents.chests = review.ParseEntries(item, "chest", item.chest, 3);

    for (int rifle : contents.rifles)
        review.CheckReference(item, "weapon", rifle, review.IDs<HunterWeaponData>(), "rifle");
    for (const auto& bullet : contents.bullets)
        review.CheckReference(item, "bullet", static_cast<int>(bullet[0]), review.IDs<HunterBullet>(),
                              "bullet");
    for (const auto& chestEntry : contents.chests)
        if (std::ranges::none_of(review.Rows<HuntingChest>(), [&](const HuntingChest& chest) {
                return chest.type == chestEntry[0] && chest.grade == chestEntry[1];
            }))
            review.AddFault(item,
                            fmt::format("chest: none of type {} and grade {}", chestEntry[0], chestEntry[1]));
    if (item.portrait != 0)
        review.CheckReference(item, "portrait", item.portrait, review.IDs<PortraitData>(), "portrait");

    size_t contentCount = contents.rifles.size() + contents.bullets.size() + contents.chests.size() +
                          (item.gold > 0) + (item.diamond > 0);
    if (contentCount < 1 || contentCount > 4)
        review.AddFault(
            item, fmt::format("has {} items, but must have 1 to 4, as its card shows no more", contentCount));
    return contents;
}

void ReviewPrice(TableReview& review, const PurchaseItemData& item) {
    auto payment = static_cast<HunterShopGetWayType>(item.Stype);
    const std::set<std::string> productIDs = ProductIDs(review);
    if ((payment == HunterShopGetWayType::cash) != productIDs.contains(item.iapID))
        review.AddFault(item, "iapID must name a product in IapData if the item costs money, and only then");
    if (item.VIPIpa != 0 && !productIDs.contains(std::to_string(item.VIPIpa)))
        review.AddFault(item, fmt::format("VIPIpa: no product {} in IapData", item.VIPIpa));
    if (payment == HunterShopGetWayType::free || payment == HunterShopGetWayType::video) {
        if (review.ParseEntries(item, "RefreshType", item.RefreshType, 2).empty())
            review.AddFault(item, "RefreshType is missing");
        if (item.isDouble)
            review.AddFault(item, "isDouble must be 0, because a free offer would show twice what it gives");
    }
    if (payment == HunterShopGetWayType::diamond && item.type != static_cast<int>(PurchaseItemType::Chest) &&
        item.diamond_price < 1)
        review.AddFault(item, "diamond_price is missing");
}

// Cards of gold and diamonds say how much more they give for their price than the first card: "+24%
// included". Checks the column `OnSale`, which has this number.
void ReviewExtraAmounts(TableReview& review) {
    std::map<int, double> firstAmountPerPrice;
    for (const auto& item : review.Rows<PurchaseItemData>()) {
        const auto type = static_cast<PurchaseItemType>(item.type);
        if (type != PurchaseItemType::Gold && type != PurchaseItemType::Diamond) continue;
        double price = item.diamond_price;
        for (const auto& product : review.Rows<IapData>())
            if (product.iapID == item.iapID) price = product.usd_price;
        if (price <= 0) continue;
        const double amountPerPrice = (item.gold + item.diamond) / price;
        const long extraPercent =
            std::lround(100 * amountPerPrice /
                        firstAmountPerPrice.try_emplace(item.type, amountPerPrice).first->second) -
            100;
        if (extraPercent != std::lround(100 * ToNumber(item.OnSale).value_or(0)))
            review.AddFault(item, fmt::format("OnSale must be {:.2f}, which follows from the price",
                                              extraPercent / 100.0));
    }
}

void ReviewPackage(TableReview& review, const PurchaseItemData& item, const Contents& contents) {
    if (item.ShelfTime < 1 || (item.GoodsTour != 0) == contents.rifles.empty() ||
        (contents.rifles.empty() && contents.bullets.empty()))
        review.AddFault(
            item, "a pack needs ShelfTime, and either a rifle and GoodsTour, or bullets and no GoodsTour");
    auto eventWeights = review.ParseEntries(item, "PushWeight", item.PushWeight, 2);
    bool hasAllEvents = eventWeights.size() == 4;
    for (size_t i = 0; i < eventWeights.size(); ++i)
        hasAllEvents = hasAllEvents && eventWeights[i][0] == static_cast<double>(i + 1);
    if (!hasAllEvents) review.AddFault(item, "PushWeight needs the events 1 to 4");
}

void ReviewProducts(TableReview& review) {
    std::set<std::string> productIDs, storeNames;
    for (const auto& product : review.Rows<IapData>())
        if (!productIDs.insert(product.iapID).second || !storeNames.insert(product.googlePlay).second)
            review.AddFault(product, "another product has the same iapID or googlePlay");
    for (const auto& weapon : review.Rows<WeaponData>())
        if (weapon.iapID != 0 && !productIDs.contains(std::to_string(weapon.iapID)))
            review.AddFault(weapon, fmt::format("iapID: no product {} in IapData", weapon.iapID));
}

} // namespace

void ReviewItems(TableReview& review) {
    ReviewProducts(review);
    ReviewExtraAmounts(review);
    std::map<int, int> itemCountsByType;
    for (const auto& item : review.Rows<PurchaseItemData>()) {
        const Contents contents = ReviewContents(review, item);
        ReviewPrice(review, item);
        auto type = static_cast<PurchaseItemType>(item.type);
        if (item.isFree || item.holidayName != "0" ||
            (type == PurchaseItemType::Chest && (contents.chests.size() != 1 || contents.chests[0][0] != 2)))
            review.AddFault(
                item,
                "isFree and holidayName must be 0, and an item of type Chest needs one chest of type 2");
        if (type == PurchaseItemType::GiftPackage) ReviewPackage(review, item, contents);
        if (type <= PurchaseItemType::Diamond && ++itemCountsByType[item.type] == 7)
            review.AddFault(
                item,
                fmt::format("the seventh of type {}: the shop has six places with a countdown", item.type));
    }
}

// ---- Shelves ----

namespace {

void ReviewQuickBuy(TableReview& review, const HunterBullet& bullet) {
    for (int id : review.ParseIDs(bullet, "QuickBuy", bullet.QuickBuy)) {
        const PurchaseItemData* item = review.Find<PurchaseItemData>(id);
        if (!item || item->type != static_cast<int>(PurchaseItemType::Bullet) ||
            !item->bullet.starts_with(std::to_string(bullet.ID) + "_"))
            review.AddFault(bullet, fmt::format("QuickBuy: item {} does not sell this bullet", id));
    }
    if ((bullet.GainType == 2) == bullet.QuickBuy.empty())
        review.AddFault(bullet, "QuickBuy must be set if GainType is 2, and only then");
}

} // namespace

void ReviewShelves(TableReview& review) {
    for (const auto& bullet : review.Rows<HunterBullet>()) ReviewQuickBuy(review, bullet);
    const HunterBullet* firstBullet = review.Find<HunterBullet>(kFirstBullet);
    if (!firstBullet || firstBullet->GainType != 1 || firstBullet->NumType != 1)
        review.AddTableFault<HunterBullet>(fmt::format("no unlimited bullet {}", kFirstBullet));

    Ids packIDs;
    for (const auto& item : review.Rows<PurchaseItemData>())
        if (item.type == static_cast<int>(PurchaseItemType::GiftPackage)) packIDs.insert(item.ID);
    for (const auto& group : review.Rows<HuntGiftGroup>())
        for (int id : review.ParseIDs(group, "InPack", group.InPack))
            review.CheckReference(group, "InPack", id, packIDs, "pack");
}

} // namespace game
