#include "game/world/levels/PlayMode.h"

#include <algorithm>

#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/player/OlderTables.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/world/ChapterController.h"
#include "game/world/levels/Chapter.h"

namespace game {

namespace {

SqlService<ModePassData>& PassCountRows() {
    return Table<ModePassData>();
}

auto RowFilterFor(const PlayMode& mode) {
    return [&mode](const ModePassData& row) {
        return row.chapterID == mode.chapter.chapterID && row.modeType == static_cast<int>(mode.type);
    };
}

// The properties that a mission can require. `FullBowTime` is shown, but never keeps the player out.
constexpr WeaponPropertyType kRequirableProperties[] = {
    WeaponPropertyType::Damage,      WeaponPropertyType::Range,      WeaponPropertyType::Zoom,
    WeaponPropertyType::MaxArrow,    WeaponPropertyType::ReloadTime, WeaponPropertyType::Stability,
    WeaponPropertyType::ShotInterval};

} // namespace

PlayMode::PlayMode(Chapter& owningChapter, ModeType modeType,
                   const std::vector<std::shared_ptr<MissionData>>& missionRows)
    : chapter(owningChapter), type(modeType) {
    for (const auto& missionRow : missionRows)
        missionList.push_back(
            std::make_unique<Mission>(*this, missionRow, static_cast<int>(missionList.size()) + 1));
    if (auto passCountRow = PassCountRows().Where(RowFilterFor(*this)))
        levelPassTimes = passCountRow->passTimes;
}

void PlayMode::InitPlayerMode(const std::vector<std::shared_ptr<PlayerProgressData>>& progressRows) {
    for (const auto& mission : missionList) mission->InitMission(progressRows);
}

Mission* PlayMode::GetLastMission() const {
    for (const auto& mission : missionList)
        if (mission->station != MissionStation::Complete) return mission.get();
    return missionList.empty() ? nullptr : missionList.back().get();
}

int PlayMode::GetCompleteMissionCount() const {
    return static_cast<int>(std::ranges::count_if(
        missionList, [](const auto& mission) { return mission->station == MissionStation::Complete; }));
}

void PlayMode::SaveModeMissionPassedTime() {
    ++levelPassTimes;
    if (PassCountRows().Where(RowFilterFor(*this)))
        return PassCountRows().Update(RowFilterFor(*this), "passTimes", levelPassTimes);
    ModePassData passCountRow;
    passCountRow.chapterID = chapter.chapterID;
    passCountRow.modeType = static_cast<int>(type);
    passCountRow.passTimes = levelPassTimes;
    PassCountRows().Insert(passCountRow);
}

// ---- Weapon requirements ----

float PlayMode::GetLimitProperty(WeaponPropertyType property) const {
    return currentMission ? WeaponPropertyExtension::GetWeaponPropertyBaseValue(*currentMission, property)
                          : 0;
}

// Returns whether `value` fails the requirement `limit`. `revert`: lower is better.
bool PlayMode::CaculteMax(float limit, float value, bool revert) {
    if (limit == 0) return false;
    return revert ? Util::Less(limit, value) : Util::Greater(limit, value);
}

void PlayMode::Caculte(std::vector<ModeResult>& results, int propertyType, float limit, float value,
                       bool revert) const {
    if (limit == 0) return;
    ModeEnterType unmetResult = ConstraintProperty() ? ModeEnterType::Red : ModeEnterType::Yellow;
    results.push_back({static_cast<ModeResultType>(propertyType),
                       CaculteMax(limit, value, revert) ? unmetResult : ModeEnterType::Green});
}

template <class F>
bool PlayMode::MeetsRequirements(F&& getPropertyValue) const {
    return std::ranges::none_of(kRequirableProperties, [&](WeaponPropertyType property) {
        return CaculteMax(GetLimitProperty(property), getPropertyValue(property),
                          WeaponPropertyExtension::IsRevertPropertyType(property));
    });
}

static bool AllowsWeaponType(const Mission* mission, WeaponType type) {
    if (!mission) return false;
    const auto& allowedTypes = mission->needWeapon;
    return allowedTypes.front() == WeaponType::None ||
           std::ranges::find(allowedTypes, type) != allowedTypes.end();
}

bool PlayMode::IsOfLaterChapter(const WeaponInfo& weapon) {
    return weapon.weaponData->unlock_chapter > ChapterController::Instance().GetNearestChapter()->index;
}

bool PlayMode::CanEnterGame(const WeaponInfo& weapon) const {
    return AllowsWeaponType(currentMission, weapon.type) && !IsOfLaterChapter(weapon) &&
           MeetsRequirements([&](WeaponPropertyType property) { return weapon.GetWeaponProperty(property); });
}

// Refuses weapons of later chapters only in the three modes below, but `CanEnterGame` does so in all modes.
bool PlayMode::MaxCanEnterGame(const WeaponInfo& weapon) const {
    if (!AllowsWeaponType(currentMission, weapon.type)) return false;
    const Chapter* selectedChapter = ChapterController::Instance().currentChapter;
    if (const PlayMode* selectedMode = selectedChapter ? selectedChapter->currentMode : nullptr)
        for (ModeType restrictedType : {ModeType::Main, ModeType::BlackList, ModeType::BossGovern})
            if (selectedMode->type == restrictedType && IsOfLaterChapter(weapon)) return false;
    return MeetsRequirements([&](WeaponPropertyType property) {
        return WeaponPropertyExtension::GetWeaponPropertyMaxValue(weapon, property);
    });
}

bool PlayMode::JudgeUpdateWeaponPartCanEnterGame(const WeaponInfo& weapon, const WeaponPartInfo& currentPart,
                                                 const WeaponPartInfo& nextPart) const {
    return MeetsRequirements([&](WeaponPropertyType property) {
        return weapon.GetWeaponProperty(property) +
               WeaponPropertyExtension::GetWeaponPropertyBaseValue(nextPart, property) -
               WeaponPropertyExtension::GetWeaponPropertyBaseValue(currentPart, property);
    });
}

} // namespace game
