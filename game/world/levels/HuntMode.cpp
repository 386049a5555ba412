#include "game/world/levels/HuntMode.h"

#include <algorithm>

#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/player/weapons/WeaponSystem.h"

namespace game {

int HuntMode::GetCurrentMissionIndex() const {
    const auto runningMission = std::ranges::find(missionList, MissionStation::Running,
                                                  [](const auto& mission) { return mission->station; });
    return static_cast<int>(runningMission - missionList.begin());
}

void HuntMode::OnMissionComplete(Mission& mission) {
    const auto runningIndex = static_cast<size_t>(GetCurrentMissionIndex());
    currentMission = runningIndex == missionList.size() ? &mission : missionList[runningIndex].get();
}

// ---- Choosing ----

Mission* HuntMode::SelectAMission(Mission* mission) {
    return currentMission = mission || missionList.empty() ? mission : missionList.front().get();
}

Mission* HuntMode::StepMission(int step) {
    int missionCount = static_cast<int>(missionList.size());
    int nextIndex = currentMission ? currentMission->index - 1 + step : step > 0 ? 0 : missionCount - 1;
    if (nextIndex < 0 || nextIndex >= missionCount) return nullptr;
    return currentMission = missionList[static_cast<size_t>(nextIndex)].get();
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
    EnterModeResult enterResult;
    const WeaponInfo* currentWeapon = WeaponInHand();
    if (!currentMission || !currentWeapon) return enterResult;
    const WeaponInfo& weapon = *currentWeapon;
    auto addResult = [&](ModeResultType requirement, bool isMet) {
        enterResult.result.push_back({requirement, isMet ? ModeEnterType::Green : ModeEnterType::Red});
    };
    const auto& allowedTypes = enterResult.needWeapons = currentMission->needWeapon;
    if (JudgeWeaponTypeHaveLimit(*currentMission))
        addResult(ModeResultType::Weapon, std::ranges::find(allowedTypes, weapon.type) != allowedTypes.end());
    addResult(ModeResultType::Level, !IsOfLaterChapter(weapon));

    for (const auto& [name, number] : DescribeEnum(WeaponPropertyType{}).Members()) {
        auto property = static_cast<WeaponPropertyType>(number);
        bool isLowerBetter = WeaponPropertyExtension::IsRevertPropertyType(property);
        float limit = GetLimitProperty(property);
        Caculte(enterResult.result, static_cast<int>(number), limit, weapon.GetWeaponProperty(property),
                isLowerBetter);
        if (CaculteMax(limit, WeaponPropertyExtension::GetWeaponPropertyMaxValue(weapon, property),
                       isLowerBetter))
            enterResult.MaxWeaponNotSatisfy = true;
    }
    // The worst result decides: green lets the player in, yellow lets them in with a tip, red keeps them out.
    for (const ModeResult& result : enterResult.result)
        enterResult.tip = std::max(enterResult.tip, static_cast<ModeEnterTip>(result.type));
    return enterResult;
}

} // namespace game
