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
// or with `later` the last bow among them.
template <class F>
WeaponInfo* Strongest(const WeaponSystem& system, bool later, F&& fits) {
    WeaponInfo* best = nullptr;
    for (const auto& weapon : system.weaponList) {
        if (!fits(*weapon)) continue;
        const float more = best ? weapon->GetDamage() - best->GetDamage() : 1;
        if (more > 0 || (more == 0 && later && weapon->type == WeaponType::CompositeArch))
            best = weapon.get();
    }
    return best;
}

} // namespace

// ---- Weapons ----

bool WeaponMeetMissionRequirements(const WeaponInfo& info, bool needOwned) {
    if (needOwned && info.owenState != OwnState::Owend) return false;
    return SelectedMode() && SelectedMode()->CanEnterGame(info);
}

bool WeaponMeetMissionRequirementsMax(const WeaponInfo& info, bool needOwned) {
    if (needOwned && info.owenState != OwnState::Owend) return false;
    return SelectedMode() && SelectedMode()->MaxCanEnterGame(info);
}

WeaponInfo* GetCurrentMissionRecommondWeapon(const WeaponSystem& system) {
    return Strongest(system, false,
                     [](const WeaponInfo& weapon) { return WeaponMeetMissionRequirements(weapon, true); });
}

WeaponInfo* GetCurrentMissionRecommondWeaponMax(const WeaponSystem& system) {
    return Strongest(system, true,
                     [](const WeaponInfo& weapon) { return WeaponMeetMissionRequirementsMax(weapon, true); });
}

WeaponInfo* GetRecommondWeaponContentNotOwn(const WeaponSystem& system) {
    const PlayMode* mode = SelectedMode();
    if (!mode || !mode->currentMission) return nullptr;
    const std::vector<WeaponType>& asked = mode->currentMission->needWeapon;
    const bool isAny = asked.empty() || asked.front() == WeaponType::None;
    const WeaponType type = isAny ? WeaponType::CompositeArch : asked.front();
    std::vector<WeaponInfo*> found;
    for (const auto& weapon : system.weaponList)
        if (weapon->type == type && weapon->weaponData->unlock_chapter == mode->chapter.index)
            found.push_back(weapon.get());
    auto first = [&found](auto&& fits) {
        auto weapon = std::ranges::find_if(found, fits);
        return weapon == found.end() ? nullptr : *weapon;
    };
    if (auto* owned = first([](const WeaponInfo* each) { return each->owenState == OwnState::Owend; }))
        return owned;
    if (auto* sold = first([](const WeaponInfo* each) { return each->purchases.size() > 1; })) return sold;
    return found.empty() ? nullptr : found.front();
}

// ---- Parts ----

namespace {

using Names = std::vector<WeaponPartName>;

// Returns the requirements that the current weapon doesn't meet.
std::set<ModeResultType> Unmet(const PlayMode* mode) {
    std::set<ModeResultType> unmet;
    if (!mode || !mode->currentMission) return unmet;
    const EnterModeResult entry = mode->CanEnterGame();
    if (entry.tip == ModeEnterTip::Yes) return unmet;
    for (const ModeResult& each : entry.result)
        if (each.type != ModeEnterType::Green) unmet.insert(each.modeResultType);
    return unmet;
}

// Keeps only the parts with the greatest value.
template <class F>
void KeepBest(Names& names, F&& value) {
    if (names.empty()) return;
    const auto best = std::ranges::max(names, {}, value);
    const int most = value(best);
    std::erase_if(names, [&](WeaponPartName name) { return value(name) != most; });
}

// Finds the first unmet requirement whose property would change with the next level of any part. Returns the
// part that changes this property least, or None.
WeaponPartName SmallestHelp(const WeaponInfo& weapon, const Names& names,
                            const std::set<ModeResultType>& unmet) {
    for (ModeResultType demand : unmet) {
        WeaponPartName pick = WeaponPartName::None;
        float least = 0;
        for (WeaponPartName name : names) {
            auto changes = PartQueries::GetNextLevelPartChangedValue(weapon, name);
            auto change = changes.find(static_cast<WeaponPropertyType>(demand));
            const float help = change == changes.end() ? 0 : std::abs(change->second);
            if (help == 0 || (pick != WeaponPartName::None && help >= least)) continue;
            pick = name;
            least = help;
        }
        if (pick != WeaponPartName::None) return pick;
    }
    return WeaponPartName::None;
}

WeaponPartName RecommendedPart(const WeaponSystem& system, const WeaponInfo& weapon) {
    Names names;
    for (const auto& [name, part] : weapon.partInfo)
        if (name != WeaponPartName::Muffler && name != WeaponPartName::None && !part->IsMaxLevel)
            names.push_back(name);
    const PlayMode* mode = SelectedMode();
    const std::set<ModeResultType> unmet = Unmet(mode);
    if (unmet.empty() || unmet == std::set{ModeResultType::Level})
        return PartQueries::GetRecommondWeaponPartName(system, names);

    Names enough;
    for (WeaponPartName name : names) {
        const auto& part = weapon.partInfo.at(name);
        if (auto next = part->nextLevel();
            next && mode->JudgeUpdateWeaponPartCanEnterGame(weapon, *part, *next))
            enough.push_back(name);
    }
    if (!enough.empty()) names = enough;
    KeepBest(names, [&](WeaponPartName name) {
        int helps = 0;
        for (const auto& [type, change] : PartQueries::GetNextLevelPartChangedValue(weapon, name))
            helps += change != 0 && unmet.contains(static_cast<ModeResultType>(type));
        return helps;
    });
    KeepBest(names, [&](WeaponPartName name) { return -weapon.partInfo.at(name)->level; });
    if (names.size() <= 1) return names.empty() ? WeaponPartName::None : names.front();
    const WeaponPartName pick = SmallestHelp(weapon, names, unmet);
    return pick != WeaponPartName::None ? pick : PartQueries::GetRecommondWeaponPartName(system, names);
}

} // namespace

void RefreshRecommondWeaponPartName(WeaponSystem& system, const WeaponInfo& weaponLevelup) {
    system.recommondWeaponPartName = RecommendedPart(system, weaponLevelup);
}

} // namespace game::WeaponAdvice
