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
    const HunterWeaponUpgrade* unlocked = review.Level(kSecondRifle, 1);
    if (!chest || !unlocked || chest->openTime > 333 || chest->cardProp1 < 1 ||
        chest->pondCards1 + 1 < unlocked->debris)
        review.Missing<HuntingChest>(fmt::format("the first chest {} must open at once and unlock rifle {}",
                                                 kFirstChest, kSecondRifle));
}

void ReviewKinds(TableReview& review) {
    std::set<std::tuple<int, int, int>> kinds;
    for (const auto& chest : review.All<HuntingChest>()) kinds.emplace(chest.type, chest.grade, chest.tour);
    for (const auto& ground : review.All<HuntingGround>())
        for (int type : {1, 2})
            for (int grade = 1; grade <= 5; ++grade)
                if (!kinds.contains({type, grade, ground.ID}))
                    review.Fault(ground,
                                 fmt::format("no chest of type {}, grade {} for this ground", type, grade));
}

void ReviewCards(TableReview& review, const HuntingChest& chest) {
    Ids classes;
    for (const auto& rifle : review.All<HunterWeaponData>())
        if (rifle.chestWeight > 0 && chest.tourMin <= rifle.unlock_chapter &&
            rifle.unlock_chapter <= chest.tourMax)
            classes.insert(rifle.weaponClass);
    if (!classes.contains(2) || !classes.contains(3) || classes.size() < 3)
        review.Fault(chest, "needs rifles of class 2, of class 3 and of another class to draw from");
    if (Percent(chest.cardProp1) + Percent(chest.cardProp2) + Percent(chest.cardProp3) != 100)
        review.Fault(chest, "cardProp1 to cardProp3 must be whole percents that add up to 1");
}

void ReviewBullets(TableReview& review, const HuntingChest& chest) {
    const float chances[] = {chest.bulletProp1, chest.bulletProp2, chest.bulletProp3};
    if (std::abs(chances[0] + chances[1] + chances[2] - 1) > 1e-6f)
        review.Fault(chest, "bulletProp1 to bulletProp3 must add up to 1");
    Ids classes;
    for (const auto& bullet : review.All<HunterBullet>()) classes.insert(bullet.bulletClass);
    for (int n = 0; n < 3; ++n)
        if (chest.pondBullets > 0 && chances[n] > 0)
            review.Refer(chest, "bulletProp", n + 2, classes, "bullet of class");
}

} // namespace

void ReviewChests(TableReview& review) {
    ReviewFirstChest(review);
    ReviewKinds(review);
    for (const auto& chest : review.All<HuntingChest>()) {
        ReviewCards(review, chest);
        ReviewBullets(review, chest);
    }
}

// ---- Items ----

namespace {

std::set<std::string> Products(const TableReview& review) {
    std::set<std::string> products;
    for (const auto& product : review.All<IapData>()) products.insert(product.iapID);
    return products;
}

struct Contents {
    Ids rifles;
    std::vector<TableReview::Entry> bullets, chests;
};

Contents ReviewContents(TableReview& review, const PurchaseItemData& item) {
    Contents inside;
    if (item.weapon != "0") inside.rifles = review.List(item, "weapon", item.weapon);
    inside.bullets = review.Entries(item, "bullet", item.bullet, 2);
    inside.chests = review.Entries(item, "chest", item.chest, 3);

    for (int rifle : inside.rifles)
        review.Refer(item, "weapon", rifle, review.Keys<HunterWeaponData>(), "rifle");
    for (const auto& bullet : inside.bullets)
        review.Refer(item, "bullet", static_cast<int>(bullet[0]), review.Keys<HunterBullet>(), "bullet");
    for (const auto& box : inside.chests)
        if (std::ranges::none_of(review.All<HuntingChest>(), [&](const HuntingChest& chest) {
                return chest.type == box[0] && chest.grade == box[1];
            }))
            review.Fault(item, fmt::format("chest: none of type {} and grade {}", box[0], box[1]));
    if (item.portrait != 0)
        review.Refer(item, "portrait", item.portrait, review.Keys<PortraitData>(), "portrait");

    size_t things = inside.rifles.size() + inside.bullets.size() + inside.chests.size() + (item.gold > 0) +
                    (item.diamond > 0);
    if (things < 1 || things > 4)
        review.Fault(item,
                     fmt::format("has {} items, but must have 1 to 4, as its card shows no more", things));
    return inside;
}

void ReviewPrice(TableReview& review, const PurchaseItemData& item) {
    auto way = static_cast<HunterShopGetWayType>(item.Stype);
    const std::set<std::string> products = Products(review);
    if ((way == HunterShopGetWayType::cash) != products.contains(item.iapID))
        review.Fault(item, "iapID must name a product in IapData if the item costs money, and only then");
    if (item.VIPIpa != 0 && !products.contains(std::to_string(item.VIPIpa)))
        review.Fault(item, fmt::format("VIPIpa: no product {} in IapData", item.VIPIpa));
    if (way == HunterShopGetWayType::free || way == HunterShopGetWayType::video) {
        if (review.Entries(item, "RefreshType", item.RefreshType, 2).empty())
            review.Fault(item, "RefreshType is missing");
        if (item.isDouble)
            review.Fault(item, "isDouble must be 0, because a free offer would show twice what it gives");
    }
    if (way == HunterShopGetWayType::diamond && item.type != static_cast<int>(PurchaseItemType::Chest) &&
        item.diamond_price < 1)
        review.Fault(item, "diamond_price is missing");
}

// Cards of gold and diamonds say how much more they give for their price than the first card: "+24%
// included". Checks the column `OnSale`, which has this number.
void ReviewExtras(TableReview& review) {
    std::map<int, double> usual;
    for (const auto& item : review.All<PurchaseItemData>()) {
        const auto type = static_cast<PurchaseItemType>(item.type);
        if (type != PurchaseItemType::Gold && type != PurchaseItemType::Diamond) continue;
        double price = item.diamond_price;
        for (const auto& product : review.All<IapData>())
            if (product.iapID == item.iapID) price = product.usd_price;
        if (price <= 0) continue;
        const double each = (item.gold + item.diamond) / price;
        const long extra = std::lround(100 * each / usual.try_emplace(item.type, each).first->second) - 100;
        if (extra != std::lround(100 * ToNumber(item.OnSale).value_or(0)))
            review.Fault(item,
                         fmt::format("OnSale must be {:.2f}, which follows from the price", extra / 100.0));
    }
}

void ReviewPackage(TableReview& review, const PurchaseItemData& item, const Contents& inside) {
    if (item.ShelfTime < 1 || (item.GoodsTour != 0) == inside.rifles.empty() ||
        (inside.rifles.empty() && inside.bullets.empty()))
        review.Fault(item,
                     "a pack needs ShelfTime, and either a rifle and GoodsTour, or bullets and no GoodsTour");
    auto weights = review.Entries(item, "PushWeight", item.PushWeight, 2);
    bool rising = weights.size() == 4;
    for (size_t i = 0; i < weights.size(); ++i)
        rising = rising && weights[i][0] == static_cast<double>(i + 1);
    if (!rising) review.Fault(item, "PushWeight needs the events 1 to 4");
}

void ReviewProducts(TableReview& review) {
    std::set<std::string> names, storeNames;
    for (const auto& product : review.All<IapData>())
        if (!names.insert(product.iapID).second || !storeNames.insert(product.googlePlay).second)
            review.Fault(product, "another product has the same iapID or googlePlay");
    for (const auto& weapon : review.All<WeaponData>())
        if (weapon.iapID != 0 && !names.contains(std::to_string(weapon.iapID)))
            review.Fault(weapon, fmt::format("iapID: no product {} in IapData", weapon.iapID));
}

} // namespace

void ReviewItems(TableReview& review) {
    ReviewProducts(review);
    ReviewExtras(review);
    std::map<int, int> places;
    for (const auto& item : review.All<PurchaseItemData>()) {
        const Contents inside = ReviewContents(review, item);
        ReviewPrice(review, item);
        auto type = static_cast<PurchaseItemType>(item.type);
        if (item.isFree || item.holidayName != "0" ||
            (type == PurchaseItemType::Chest && (inside.chests.size() != 1 || inside.chests[0][0] != 2)))
            review.Fault(
                item,
                "isFree and holidayName must be 0, and an item of type Chest needs one chest of type 2");
        if (type == PurchaseItemType::GiftPackage) ReviewPackage(review, item, inside);
        if (type <= PurchaseItemType::Diamond && ++places[item.type] == 7)
            review.Fault(item, fmt::format("the seventh of type {}: the shop has six places with a countdown",
                                           item.type));
    }
}

// ---- Shelves ----

namespace {

void ReviewQuickBuy(TableReview& review, const HunterBullet& bullet) {
    for (int id : review.List(bullet, "QuickBuy", bullet.QuickBuy)) {
        const PurchaseItemData* item = review.Find<PurchaseItemData>(id);
        if (!item || item->type != static_cast<int>(PurchaseItemType::Bullet) ||
            !item->bullet.starts_with(std::to_string(bullet.ID) + "_"))
            review.Fault(bullet, fmt::format("QuickBuy: item {} does not sell this bullet", id));
    }
    if ((bullet.GainType == 2) == bullet.QuickBuy.empty())
        review.Fault(bullet, "QuickBuy must be set if GainType is 2, and only then");
}

} // namespace

void ReviewShelves(TableReview& review) {
    for (const auto& bullet : review.All<HunterBullet>()) ReviewQuickBuy(review, bullet);
    const HunterBullet* first = review.Find<HunterBullet>(kFirstBullet);
    if (!first || first->GainType != 1 || first->NumType != 1)
        review.Missing<HunterBullet>(fmt::format("no unlimited bullet {}", kFirstBullet));

    Ids packs;
    for (const auto& item : review.All<PurchaseItemData>())
        if (item.type == static_cast<int>(PurchaseItemType::GiftPackage)) packs.insert(item.ID);
    for (const auto& group : review.All<HuntGiftGroup>())
        for (int id : review.List(group, "InPack", group.InPack))
            review.Refer(group, "InPack", id, packs, "pack");
}

} // namespace game
