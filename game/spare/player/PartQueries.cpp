#include "game/spare/player/PartQueries.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"

namespace game::PartQueries {

namespace {

Part PartOf(const WeaponInfo* weapon, WeaponPartName name) {
    if (!weapon) return nullptr;
    auto part = weapon->partInfo.find(name);
    return part == weapon->partInfo.end() ? nullptr : part->second;
}

bool IsUpgradeFinished(const Part& part) {
    const Part nextPart = part->nextLevel();
    return nextPart && nextPart->CanCollectWeaponPart();
}

float PropertyIncrease(const Part& part, const Part& nextPart, WeaponPropertyType type) {
    return WeaponPropertyExtension::GetWeaponPropertyBaseValue(*nextPart, type) -
           WeaponPropertyExtension::GetWeaponPropertyBaseValue(*part, type);
}

} // namespace

// ---- What the next level changes ----

std::map<WeaponPropertyType, float> GetNextLevelPartChangedValue(const WeaponInfo& weapon,
                                                                 WeaponPartName name) {
    std::map<WeaponPropertyType, float> changes;
    const Part part = PartOf(&weapon, name), nextPart = part ? part->nextLevel() : nullptr;
    if (!nextPart) return changes;
    for (int i = 0; i <= static_cast<int>(WeaponPropertyType::ShotInterval); ++i) {
        const auto type = static_cast<WeaponPropertyType>(i);
        changes[type] = PropertyIncrease(part, nextPart, type);
    }
    return changes;
}

std::map<std::string, float> GetNextLevelPartChangedValue(const WeaponInfo& weapon) {
    return GetNextLevelPartChangedValue(weapon.currentShowWeaponPart);
}

std::map<std::string, float> GetNextLevelPartChangedValue(const Part& part) {
    const Part nextPart = part ? part->nextLevel() : nullptr;
    std::map<std::string, float> changes;
    for (auto [name, type] : {std::pair("damage", WeaponPropertyType::Damage),
                              {"range", WeaponPropertyType::Range},
                              {"stability", WeaponPropertyType::Stability},
                              {"arrowSpeed", WeaponPropertyType::Zoom},
                              {"maxArrow", WeaponPropertyType::MaxArrow},
                              {"reloadTime", WeaponPropertyType::ReloadTime}})
        changes[name] = nextPart ? PropertyIncrease(part, nextPart, type) : 0;
    return changes;
}

// ---- Finished upgrades ----

void CollectWeaponPart(const WeaponSystem& system, WeaponPartName weaponPart) {
    const Part part = PartOf(system.currentWeapon, weaponPart), nextPart = part ? part->nextLevel() : nullptr;
    if (nextPart) nextPart->CollectWeaponPart();
}

bool CanCollectWeaponPart(const WeaponSystem& system) {
    return system.currentWeapon && std::ranges::any_of(system.currentWeapon->partInfo, [](const auto& each) {
               return IsUpgradeFinished(each.second);
           });
}

Part GetWeaponPartInfoCanCollect(const WeaponInfo& weapon) {
    std::vector<Part> finishedParts;
    for (const auto& [name, part] : weapon.partInfo)
        if (IsUpgradeFinished(part)) finishedParts.push_back(part);
    return finishedParts.empty() ? nullptr : Random::Pick(finishedParts);
}

// ---- Advice ----

std::vector<WeaponPartName> getRecommondWeaponPartNameDefaultArray() {
    std::vector<WeaponPartName> partNames;
    if (auto row = Row<Constant>(2))
        for (std::string_view each : Util::Split(row->value1, '_'))
            partNames.push_back(static_cast<WeaponPartName>(Util::ToInt(each)));
    return partNames;
}

WeaponPartName GetRecommondWeaponPartName(const WeaponSystem& system,
                                          const std::vector<WeaponPartName>& partNames) {
    std::map<WeaponPartName, int> partLevels;
    int lowestLevel = 0;
    for (WeaponPartName name : partNames) {
        const Part part = PartOf(system.currShowWeapon, name);
        if (!part || name == WeaponPartName::Muffler || part->IsMaxLevel) continue;
        lowestLevel = partLevels.empty() ? part->level : std::min(lowestLevel, part->level);
        partLevels[name] = part->level;
    }
    for (WeaponPartName name : getRecommondWeaponPartNameDefaultArray())
        if (auto found = partLevels.find(name); found != partLevels.end() && found->second == lowestLevel)
            return name;
    return WeaponPartName::None;
}

} // namespace game::PartQueries
