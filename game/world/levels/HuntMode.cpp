#include "game/world/levels/HuntMode.h"

#include <algorithm>

#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/player/weapons/WeaponSystem.h"

namespace game {

int HuntMode::GetCurrentMissionIndex() const {
    const auto running = std::ranges::find(missionList, MissionStation::Running,
                                           [](const auto& mission) { return mission->station; });
    return static_cast<int>(running - missionList.begin());
}

void HuntMode::OnMissionComplete(Mission& mission) {
    const auto running = static_cast<size_t>(GetCurrentMissionIndex());
    currentMission = running == missionList.size() ? &mission : missionList[running].get();
}

// ---- Choosing ----

Mission* HuntMode::SelectAMission(Mission* mission) {
    return currentMission = mission || missionList.empty() ? mission : missionList.front().get();
}

Mission* HuntMode::Step(int by) {
    int count = static_cast<int>(missionList.size());
    int next = currentMission ? currentMission->index - 1 + by : by > 0 ? 0 : count - 1;
    if (next < 0 || next >= count) return nullptr;
    return currentMission = missionList[static_cast<size_t>(next)].get();
}

bool HuntMode::CanSelectNextMission() const {
    return !IsLatestMission() && currentMission && currentMission->station == MissionStation::Complete;
}
bool HuntMode::IsLatestMission() const {
    return currentMission && currentMission->index == static_cast<int>(missionList.size());
}
bool HuntMode::IsComplete() const {
    return !missionList.empty() && missionList.back()->station == MissionStation::Complete;
}

// ---- Weapon requirements ----

// Returns the weapon of the campaign, or the hunter's rifle if the player has none.
static const WeaponInfo* WeaponInHand() {
    if (const WeaponInfo* weapon = CultivateSystem::Instance().weaponSystem->currentWeapon) return weapon;
    const HunterWeaponInfo* rifle = Rifles().currentWeapon;
    return rifle ? &rifle->weaponInfo : nullptr;
}

bool HuntMode::JudgeWeaponTypeHaveLimit(const Mission& mission) {
    return !mission.needWeapon.empty() && mission.needWeapon != std::vector{WeaponType::None};
}

EnterModeResult HuntMode::CanEnterGame() const {
    EnterModeResult entry;
    const WeaponInfo* carried = WeaponInHand();
    if (!currentMission || !carried) return entry;
    const WeaponInfo& weapon = *carried;
    auto judge = [&](ModeResultType what, bool met) {
        entry.result.push_back({what, met ? ModeEnterType::Green : ModeEnterType::Red});
    };
    const auto& allowed = entry.needWeapons = currentMission->needWeapon;
    if (JudgeWeaponTypeHaveLimit(*currentMission))
        judge(ModeResultType::Weapon, std::ranges::find(allowed, weapon.type) != allowed.end());
    judge(ModeResultType::Level, !IsOfLaterChapter(weapon));

    for (const auto& [name, number] : DescribeEnum(WeaponPropertyType{}).Members()) {
        auto property = static_cast<WeaponPropertyType>(number);
        bool revert = WeaponPropertyExtension::IsRevertPropertyType(property);
        float limit = GetLimitProperty(property);
        Caculte(entry.result, static_cast<int>(number), limit, weapon.GetWeaponProperty(property), revert);
        if (CaculteMax(limit, WeaponPropertyExtension::GetWeaponPropertyMaxValue(weapon, property), revert))
            entry.MaxWeaponNotSatisfy = true;
    }
    // The worst result decides: green lets the player in, yellow lets them in with a tip, red keeps them out.
    for (const ModeResult& result : entry.result)
        entry.tip = std::max(entry.tip, static_cast<ModeEnterTip>(result.type));
    return entry;
}

} // namespace game
