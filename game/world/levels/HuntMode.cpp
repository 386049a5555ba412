#include "game/world/levels/HuntMode.h"

#include "game/player/CultivateSystem.h"

namespace game {

void HuntMode::OnMissionComplete(Mission& mission) {
    currentMission = &mission;
    for (const auto& each : missionList)
        if (each->station == MissionStation::Running) {
            currentMission = each.get();
            return;
        }
}

Mission* HuntMode::SelectAMission(Mission* mission) {
    return currentMission = mission || missionList.empty() ? mission : missionList.front().get();
}

Mission* HuntMode::Step(int by) {
    int count = static_cast<int>(missionList.size());
    int next = currentMission ? currentMission->index - 1 + by : by > 0 ? 0 : count - 1;
    if (next < 0 || next >= count) return nullptr;
    return currentMission = missionList[static_cast<size_t>(next)].get();
}

bool HuntMode::IsLatestMission() const { return currentMission && currentMission->index == static_cast<int>(missionList.size()); }
bool HuntMode::IsComplete() const { return !missionList.empty() && missionList.back()->station == MissionStation::Complete; }

EnterModeResult HuntMode::CanEnterGame() const {
    EnterModeResult entry;
    HunterWeaponInfo* rifle = CultivateSystem::Instance().hunterWeaponSystem->currentWeapon;
    if (!currentMission || !rifle) return entry;
    entry.needWeapons = currentMission->needWeapon;
    for (const auto& [name, number] : DescribeEnum(WeaponPropertyType{}).Members()) {
        auto property = static_cast<WeaponPropertyType>(number);
        Caculte(entry.result, static_cast<int>(number), GetLimitProperty(property), rifle->weaponInfo.GetWeaponProperty(property),
                WeaponPropertyExtension::IsRevertPropertyType(property));
    }
    for (const ModeResult& result : entry.result)
        if (result.type != ModeEnterType::Green) entry.tip = ModeEnterTip::Tips;
    entry.MaxWeaponNotSatisfy = !MaxCanEnterGame(rifle->weaponInfo);
    return entry;
}

} // namespace game
