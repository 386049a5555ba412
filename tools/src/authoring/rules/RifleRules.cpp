// Checks the rifles and their levels, and the bow that every profile owns besides.
#include <fmt/format.h>

#include "game/player/weapons/WeaponProperty.h"
#include "tools/src/authoring/rules/TableReview.h"

namespace game {

namespace {

void ReviewLevelStep(TableReview& review, const HunterWeaponUpgrade& level,
                     const HunterWeaponUpgrade* nextLevel) {
    if (level.nextDebris != (nextLevel ? nextLevel->debris : 0))
        review.AddFault(level, "nextDebris must be the debris of the next level, or 0 in the last one");
    if (nextLevel && level.level > 0 && (nextLevel->power <= level.power || nextLevel->damage < level.damage))
        review.AddFault(*nextLevel, "weaker than the level before");
    if (level.weaponFOV <= 0 || level.speed <= 0)
        review.AddFault(level, "weaponFOV and speed must be above 0");
}

void ReviewLevelLimits(TableReview& review, const HunterWeaponUpgrade& level, const HunterWeaponData& rifle,
                       const WeaponData& weapon) {
    auto toFloat = [](int value) { return static_cast<float>(value); };
    if (toFloat(level.openTime) != rifle.openTime || toFloat(level.bulletTime) != rifle.bulletTime)
        review.AddFault(level, "openTime and bulletTime must be those in HunterWeaponData");
    if (toFloat(level.damage) > weapon.max_damage || toFloat(level.zoom) > weapon.max_zoom ||
        toFloat(level.speed) > rifle.max_speed || level.scoreAdd > rifle.max_scoreAdd ||
        toFloat(level.bulletTime) > rifle.max_bulletTime || toFloat(level.openTime) > rifle.max_openTime)
        review.AddFault(level, "a value is above its maximum (max_…) in WeaponData or HunterWeaponData");
}

void ReviewRifleLevels(TableReview& review, const HunterWeaponData& rifle, const WeaponData& weapon) {
    const HunterWeaponUpgrade *levelZero = review.UpgradeLevel(rifle.ID, 0),
                              *levelOne = review.UpgradeLevel(rifle.ID, 1);
    int highestLevel = -1;
    while (review.UpgradeLevel(rifle.ID, highestLevel + 1)) ++highestLevel;
    if (highestLevel != rifle.maxLevel || highestLevel < 1)
        return review.AddFault(rifle, fmt::format("needs the levels 0 to {}, at least to 1", rifle.maxLevel));
    if (levelZero->debris != levelOne->debris || levelOne->debris < 1)
        review.AddFault(*levelZero, "debris must be above 0, and the same in the levels 0 and 1");
    for (int levelNumber = 0; levelNumber <= highestLevel; ++levelNumber) {
        const HunterWeaponUpgrade& level = *review.UpgradeLevel(rifle.ID, levelNumber);
        ReviewLevelStep(review, level, review.UpgradeLevel(rifle.ID, levelNumber + 1));
        ReviewLevelLimits(review, level, rifle, weapon);
    }
}

void ReviewRifle(TableReview& review, const HunterWeaponData& rifle) {
    const WeaponData* weapon = review.Find<WeaponData>(rifle.ID);
    if (!weapon || weapon->type != static_cast<int>(WeaponType::SniperHunt))
        return review.AddFault(rifle, fmt::format("no WeaponData row {} of type 6", rifle.ID));
    if (weapon->icon != weapon->name)
        review.AddFault(*weapon,
                        "icon and name differ: the chest summary looks for the picture under the name");
    review.CheckFile(*weapon, "Gun/" + weapon->name + "/" + weapon->name + ".json",
                     "name its model in content/models/make_templates.py, and run that");
    if (weapon->unlock_chapter != rifle.unlock_chapter)
        review.AddFault(rifle, "unlock_chapter differs from WeaponData");
    ReviewRifleLevels(review, rifle, *weapon);
}

void ReviewFirstBow(TableReview& review) {
    const WeaponData* bow = review.Find<WeaponData>(kFirstBow);
    if (!bow) return review.AddTableFault<WeaponData>(fmt::format("no weapon {}", kFirstBow));
    std::set<std::pair<int, int>> partsOfWeaponTypes, partsOfWeapons;
    for (const auto& type : review.Rows<WeaponPartTypeData>())
        partsOfWeaponTypes.emplace(type.weaponType, type.partID);
    for (const auto& part : review.Rows<WeaponPartData>())
        if (part.level == 1) partsOfWeapons.emplace(part.weaponID, part.partID);
    for (int partID = 1; partID < static_cast<int>(WeaponPartName::None); ++partID) {
        if (!partsOfWeapons.contains({kFirstBow, partID}))
            review.AddTableFault<WeaponPartData>(fmt::format("weapon {} has no part {}", kFirstBow, partID));
        if (!partsOfWeaponTypes.contains({bow->type, partID}))
            review.AddTableFault<WeaponPartTypeData>(
                fmt::format("weapon type {} has no part {}", bow->type, partID));
    }
}

} // namespace

void ReviewRifles(TableReview& review) {
    const Ids rifleIDs = review.IDs<HunterWeaponData>();
    for (int id : {kFirstRifle, kSecondRifle})
        if (!rifleIDs.contains(id))
            review.AddTableFault<HunterWeaponData>(fmt::format("no starting rifle {}", id));
    for (const auto& level : review.Rows<HunterWeaponUpgrade>())
        review.CheckReference(level, "weaponId", level.weaponId, rifleIDs, "rifle");
    for (const auto& rifle : review.Rows<HunterWeaponData>()) ReviewRifle(review, rifle);
    for (const auto& weapon : review.Rows<WeaponData>())
        if (weapon.type == static_cast<int>(WeaponType::SniperHunt) && !rifleIDs.contains(weapon.ID))
            review.AddFault(weapon, fmt::format("no HunterWeaponData row {}", weapon.ID));
    ReviewFirstBow(review);
}

} // namespace game
