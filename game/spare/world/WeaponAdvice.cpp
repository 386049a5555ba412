#include "game/spare/world/WeaponAdvice.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "game/spare/player/PartQueries.h"
#include "game/world/ChapterController.h"

namespace game::WeaponAdvice {

namespace {

const PlayMode* SelectedMode() {
    const Chapter* chapter = ChapterController::Instance().currentChapter;
    return chapter ? chapter->currentMode : nullptr;
}

// Returns the strongest weapon that fits, or null. If several are equally strong, returns the first of them,
// or with `preferLastBow` the last bow among them.
template <class F>
WeaponInfo* StrongestWeapon(const WeaponSystem& system, bool preferLastBow, F&& isSuitable) {
    WeaponInfo* strongestWeapon = nullptr;
    for (const auto& weapon : system.weaponList) {
        if (!isSuitable(*weapon)) continue;
        const float damageLead = strongestWeapon ? weapon->GetDamage() - strongestWeapon->GetDamage() : 1;
        if (damageLead > 0 || (damageLead == 0 && preferLastBow && weapon->type == WeaponType::CompositeArch))
            strongestWeapon = weapon.get();
    }
    return strongestWeapon;
}

} // namespace

// ---- Weapons ----

bool WeaponMeetMissionRequirements(const WeaponInfo& weapon, bool needOwned) {
    if (needOwned && weapon.owenState != OwnState::Owend) return false;
    return SelectedMode() && SelectedMode()->CanEnterGame(weapon);
}

bool WeaponMeetMissionRequirementsMax(const WeaponInfo& weapon, bool needOwned) {
    if (needOwned && weapon.owenState != OwnState::Owend) return false;
    return SelectedMode() && SelectedMode()->MaxCanEnterGame(weapon);
}

WeaponInfo* GetCurrentMissionRecommondWeapon(const WeaponSystem& system) {
    return StrongestWeapon(
        system, false, [](const WeaponInfo& weapon) { return WeaponMeetMissionRequirements(weapon, true); });
}

WeaponInfo* GetCurrentMissionRecommondWeaponMax(const WeaponSystem& system) {
    return StrongestWeapon(system, true, [](const WeaponInfo& weapon) {
        return WeaponMeetMissionRequirementsMax(weapon, true);
    });
}

WeaponInfo* GetRecommondWeaponContentNotOwn(const WeaponSystem& system) {
    const PlayMode* mode = SelectedMode();
    if (!mode || !mode->currentMission) return nullptr;
    const std::vector<WeaponType>& requiredTypes = mode->currentMission->needWeapon;
    const bool isAnyTypeAllowed = requiredTypes.empty() || requiredTypes.front() == WeaponType::None;
    const WeaponType type = isAnyTypeAllowed ? WeaponType::CompositeArch : requiredTypes.front();
    std::vector<WeaponInfo*> candidates;
    for (const auto& weapon : system.weaponList)
        if (weapon->type == type && weapon->weaponData->unlock_chapter == mode->chapter.index)
            candidates.push_back(weapon.get());
    auto firstCandidate = [&candidates](auto&& isWanted) {
        auto candidate = std::ranges::find_if(candidates, isWanted);
        return candidate == candidates.end() ? nullptr : *candidate;
    };
    if (auto* ownedWeapon =
            firstCandidate([](const WeaponInfo* weapon) { return weapon->owenState == OwnState::Owend; }))
        return ownedWeapon;
    if (auto* weaponForSale =
            firstCandidate([](const WeaponInfo* weapon) { return weapon->purchases.size() > 1; }))
        return weaponForSale;
    return candidates.empty() ? nullptr : candidates.front();
}

// ---- Parts ----

namespace {

using Names = std::vector<WeaponPartName>;

// Returns the requirements that the current weapon doesn't meet.
std::set<ModeResultType> UnmetRequirements(const PlayMode* mode) {
    std::set<ModeResultType> unmetRequirements;
    if (!mode || !mode->currentMission) return unmetRequirements;
    const EnterModeResult entryResult = mode->CanEnterGame();
    if (entryResult.tip == ModeEnterTip::Yes) return unmetRequirements;
    for (const ModeResult& requirement : entryResult.result)
        if (requirement.type != ModeEnterType::Green) unmetRequirements.insert(requirement.modeResultType);
    return unmetRequirements;
}

// Keeps only the parts with the greatest value.
template <class F>
void KeepBestParts(Names& partNames, F&& ratePart) {
    if (partNames.empty()) return;
    const auto bestPart = std::ranges::max(partNames, {}, ratePart);
    const int bestRating = ratePart(bestPart);
    std::erase_if(partNames, [&](WeaponPartName name) { return ratePart(name) != bestRating; });
}

// Finds the first unmet requirement whose property would change with the next level of any part. Returns the
// part that changes this property least, or None.
WeaponPartName PartWithLeastEffect(const WeaponInfo& weapon, const Names& partNames,
                                   const std::set<ModeResultType>& unmetRequirements) {
    for (ModeResultType requirement : unmetRequirements) {
        WeaponPartName leastChangedPart = WeaponPartName::None;
        float smallestChange = 0;
        for (WeaponPartName name : partNames) {
            auto changes = PartQueries::GetNextLevelPartChangedValue(weapon, name);
            auto change = changes.find(static_cast<WeaponPropertyType>(requirement));
            const float changeSize = change == changes.end() ? 0 : std::abs(change->second);
            if (changeSize == 0 || (leastChangedPart != WeaponPartName::None && changeSize >= smallestChange))
                continue;
            leastChangedPart = name;
            smallestChange = changeSize;
        }
        if (leastChangedPart != WeaponPartName::None) return leastChangedPart;
    }
    return WeaponPartName::None;
}

WeaponPartName RecommendedPart(const WeaponSystem& system, const WeaponInfo& weapon) {
    Names partNames;
    for (const auto& [name, part] : weapon.partInfo)
        if (name != WeaponPartName::Muffler && name != WeaponPartName::None && !part->IsMaxLevel)
            partNames.push_back(name);
    const PlayMode* mode = SelectedMode();
    const std::set<ModeResultType> unmetRequirements = UnmetRequirements(mode);
    if (unmetRequirements.empty() || unmetRequirements == std::set{ModeResultType::Level})
        return PartQueries::GetRecommondWeaponPartName(system, partNames);

    Names sufficientParts;
    for (WeaponPartName name : partNames) {
        const auto& part = weapon.partInfo.at(name);
        if (auto nextLevel = part->nextLevel();
            nextLevel && mode->JudgeUpdateWeaponPartCanEnterGame(weapon, *part, *nextLevel))
            sufficientParts.push_back(name);
    }
    if (!sufficientParts.empty()) partNames = sufficientParts;
    KeepBestParts(partNames, [&](WeaponPartName name) {
        int changeCount = 0;
        for (const auto& [type, change] : PartQueries::GetNextLevelPartChangedValue(weapon, name))
            changeCount += change != 0 && unmetRequirements.contains(static_cast<ModeResultType>(type));
        return changeCount;
    });
    KeepBestParts(partNames, [&](WeaponPartName name) { return -weapon.partInfo.at(name)->level; });
    if (partNames.size() <= 1) return partNames.empty() ? WeaponPartName::None : partNames.front();
    const WeaponPartName recommendedPart = PartWithLeastEffect(weapon, partNames, unmetRequirements);
    return recommendedPart != WeaponPartName::None
               ? recommendedPart
               : PartQueries::GetRecommondWeaponPartName(system, partNames);
}

} // namespace

void RefreshRecommondWeaponPartName(WeaponSystem& system, const WeaponInfo& weaponLevelup) {
    system.recommondWeaponPartName = RecommendedPart(system, weaponLevelup);
}

} // namespace game::WeaponAdvice
