// Checks the rifles and their levels, and the bow that every profile owns besides.
#include <fmt/format.h>

#include "game/player/weapons/WeaponProperty.h"
#include "tools/src/authoring/rules/TableReview.h"

namespace game {

namespace {

void ReviewStep(TableReview& review, const HunterWeaponUpgrade& level, const HunterWeaponUpgrade* next) {
    if (level.nextDebris != (next ? next->debris : 0))
        review.Fault(level, "nextDebris must be the debris of the next level, or 0 in the last one");
    if (next && level.level > 0 && (next->power <= level.power || next->damage < level.damage))
        review.Fault(*next, "weaker than the level before");
    if (level.weaponFOV <= 0 || level.speed <= 0) review.Fault(level, "weaponFOV and speed must be above 0");
}

void ReviewBars(TableReview& review, const HunterWeaponUpgrade& level, const HunterWeaponData& rifle,
                const WeaponData& weapon) {
    auto real = [](int value) { return static_cast<float>(value); };
    if (real(level.openTime) != rifle.openTime || real(level.bulletTime) != rifle.bulletTime)
        review.Fault(level, "openTime and bulletTime must be those in HunterWeaponData");
    if (real(level.damage) > weapon.max_damage || real(level.zoom) > weapon.max_zoom ||
        real(level.speed) > rifle.max_speed || level.scoreAdd > rifle.max_scoreAdd ||
        real(level.bulletTime) > rifle.max_bulletTime || real(level.openTime) > rifle.max_openTime)
        review.Fault(level, "a value is above its maximum (max_…) in WeaponData or HunterWeaponData");
}

void ReviewLevels(TableReview& review, const HunterWeaponData& rifle, const WeaponData& weapon) {
    const HunterWeaponUpgrade *unowned = review.Level(rifle.ID, 0), *first = review.Level(rifle.ID, 1);
    int top = -1;
    while (review.Level(rifle.ID, top + 1)) ++top;
    if (top != rifle.maxLevel || top < 1)
        return review.Fault(rifle, fmt::format("needs the levels 0 to {}, at least to 1", rifle.maxLevel));
    if (unowned->debris != first->debris || first->debris < 1)
        review.Fault(*unowned, "debris must be above 0, and the same in the levels 0 and 1");
    for (int n = 0; n <= top; ++n) {
        const HunterWeaponUpgrade& level = *review.Level(rifle.ID, n);
        ReviewStep(review, level, review.Level(rifle.ID, n + 1));
        ReviewBars(review, level, rifle, weapon);
    }
}

void ReviewRifle(TableReview& review, const HunterWeaponData& rifle) {
    const WeaponData* weapon = review.Find<WeaponData>(rifle.ID);
    if (!weapon || weapon->type != static_cast<int>(WeaponType::SniperHunt))
        return review.Fault(rifle, fmt::format("no WeaponData row {} of type 6", rifle.ID));
    if (weapon->icon != weapon->name)
        review.Fault(*weapon, "icon and name differ: the chest summary looks for the picture under the name");
    review.Made(*weapon, "Gun/" + weapon->name + "/" + weapon->name + ".json",
                "name its model in content/models/make_templates.py, and run that");
    if (weapon->unlock_chapter != rifle.unlock_chapter)
        review.Fault(rifle, "unlock_chapter differs from WeaponData");
    ReviewLevels(review, rifle, *weapon);
}

void ReviewFirstBow(TableReview& review) {
    const WeaponData* bow = review.Find<WeaponData>(kFirstBow);
    if (!bow) return review.Missing<WeaponData>(fmt::format("no weapon {}", kFirstBow));
    std::set<std::pair<int, int>> types, rows;
    for (const auto& type : review.All<WeaponPartTypeData>()) types.emplace(type.weaponType, type.partID);
    for (const auto& part : review.All<WeaponPartData>())
        if (part.level == 1) rows.emplace(part.weaponID, part.partID);
    for (int part = 1; part < static_cast<int>(WeaponPartName::None); ++part) {
        if (!rows.contains({kFirstBow, part}))
            review.Missing<WeaponPartData>(fmt::format("weapon {} has no part {}", kFirstBow, part));
        if (!types.contains({bow->type, part}))
            review.Missing<WeaponPartTypeData>(fmt::format("weapon type {} has no part {}", bow->type, part));
    }
}

} // namespace

void ReviewRifles(TableReview& review) {
    const Ids rifles = review.Keys<HunterWeaponData>();
    for (int id : {kFirstRifle, kSecondRifle})
        if (!rifles.contains(id)) review.Missing<HunterWeaponData>(fmt::format("no starting rifle {}", id));
    for (const auto& level : review.All<HunterWeaponUpgrade>())
        review.Refer(level, "weaponId", level.weaponId, rifles, "rifle");
    for (const auto& rifle : review.All<HunterWeaponData>()) ReviewRifle(review, rifle);
    for (const auto& weapon : review.All<WeaponData>())
        if (weapon.type == static_cast<int>(WeaponType::SniperHunt) && !rifles.contains(weapon.ID))
            review.Fault(weapon, fmt::format("no HunterWeaponData row {}", weapon.ID));
    ReviewFirstBow(review);
}

} // namespace game
