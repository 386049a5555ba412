#include "game/world/levels/PlayMode.h"

#include <algorithm>

#include "game/core/Util.h"
#include "game/data/DataMgr.h"
#include "game/data/player/OlderTables.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/player/weapons/WeaponPartInfo.h"
#include "game/world/ChapterController.h"
#include "game/world/levels/Chapter.h"

namespace game {

namespace {

SqlService<ModePassData>& Rows() { return DataMgr::Instance().GetSqlService<ModePassData>(); }

// What a mission may ask for. The time to a full draw is shown, but keeps nobody out.
constexpr WeaponPropertyType kDemands[] = {WeaponPropertyType::Damage,   WeaponPropertyType::Range,
                                           WeaponPropertyType::Zoom,     WeaponPropertyType::MaxArrow,
                                           WeaponPropertyType::ReloadTime, WeaponPropertyType::Stability,
                                           WeaponPropertyType::ShotInterval};

} // namespace

PlayMode::PlayMode(Chapter& theChapter, ModeType theType, const std::vector<std::shared_ptr<MissionData>>& rows)
    : chapter(theChapter), type(theType) {
    for (const auto& row : rows) missionList.push_back(std::make_unique<Mission>(*this, row, static_cast<int>(missionList.size()) + 1));
    if (auto passed = Rows().Where([this](const ModePassData& row) {
            return row.chapterID == chapter.chapterID && row.modeType == static_cast<int>(type);
        }))
        levelPassTimes = passed->passTimes;
}

void PlayMode::InitPlayerMode(const std::vector<std::shared_ptr<PlayerProgressData>>& progress) {
    for (const auto& mission : missionList) mission->InitMission(progress);
}

Mission* PlayMode::GetLastMission() const {
    for (const auto& mission : missionList)
        if (mission->station != MissionStation::Complete) return mission.get();
    return missionList.empty() ? nullptr : missionList.back().get();
}

int PlayMode::GetCompleteMissionCount() const {
    return static_cast<int>(std::count_if(missionList.begin(), missionList.end(), [](const auto& mission) {
        return mission->station == MissionStation::Complete;
    }));
}

void PlayMode::SaveModeMissionPassedTime() {
    ++levelPassTimes;
    auto ofMode = [this](const ModePassData& row) {
        return row.chapterID == chapter.chapterID && row.modeType == static_cast<int>(type);
    };
    if (Rows().Where(ofMode)) return Rows().Update(ofMode, "passTimes", levelPassTimes);
    ModePassData row;
    row.chapterID = chapter.chapterID;
    row.modeType = static_cast<int>(type);
    row.passTimes = levelPassTimes;
    Rows().Insert(row);
}

// ---- The weapon gate ----

float PlayMode::GetLimitProperty(WeaponPropertyType property) const {
    return currentMission ? WeaponPropertyExtension::GetWeaponPropertyBaseValue(*currentMission, property) : 0;
}

bool PlayMode::CaculteMax(float limit, float value, bool revert) {
    if (limit == 0) return false;
    return revert ? Util::Less(limit, value) : Util::Greater(limit, value);
}

void PlayMode::Caculte(std::vector<ModeResult>& results, int property, float limit, float value, bool revert) const {
    if (limit == 0) return;
    ModeEnterType unmet = ConstraintProperty() ? ModeEnterType::Red : ModeEnterType::Yellow;
    results.push_back({static_cast<ModeResultType>(property), CaculteMax(limit, value, revert) ? unmet : ModeEnterType::Green});
}

template <class F>
bool PlayMode::MeetsAll(F&& value) const {
    return std::none_of(std::begin(kDemands), std::end(kDemands), [&](WeaponPropertyType property) {
        return CaculteMax(GetLimitProperty(property), value(property), WeaponPropertyExtension::IsRevertPropertyType(property));
    });
}

static bool IsOfKind(const std::vector<WeaponType>& allowed, WeaponType type) {
    return allowed.empty() || allowed.front() == WeaponType::None || std::find(allowed.begin(), allowed.end(), type) != allowed.end();
}

bool PlayMode::CanEnterGame(const WeaponInfo& weapon) const {
    if (!currentMission || !IsOfKind(currentMission->needWeapon, weapon.type)) return false;
    if (weapon.weaponData->unlock_chapter > ChapterController::Instance().GetNearestChapter()->index) return false;
    return MeetsAll([&](WeaponPropertyType property) { return weapon.GetWeaponProperty(property); });
}

bool PlayMode::MaxCanEnterGame(const WeaponInfo& weapon) const {
    if (!currentMission || !IsOfKind(currentMission->needWeapon, weapon.type)) return false;
    Chapter* chosen = ChapterController::Instance().currentChapter;
    ModeType mode = chosen && chosen->currentMode ? chosen->currentMode->type : ModeType::Main;
    bool byChapter = mode == ModeType::Main || mode == ModeType::BlackList || mode == ModeType::BossGovern;
    if (byChapter && weapon.weaponData->unlock_chapter > ChapterController::Instance().GetNearestChapter()->index) return false;
    const WeaponData& row = *weapon.weaponData;
    WeaponProperties best{row.max_damage, row.max_range, row.max_stability, row.max_reloadTime, row.max_fullBowTime,
                          row.max_zoom, row.max_maxArrow, row.max_shotInterval};
    return MeetsAll([&](WeaponPropertyType property) { return WeaponPropertyExtension::Value(best, property); });
}

bool PlayMode::JudgeUpdateWeaponPartCanEnterGame(const WeaponInfo& weapon, const WeaponPartInfo& now,
                                                 const WeaponPartInfo& next) const {
    return MeetsAll([&](WeaponPropertyType property) {
        return weapon.GetWeaponProperty(property) + WeaponPropertyExtension::GetWeaponPropertyBaseValue(next, property) -
               WeaponPropertyExtension::GetWeaponPropertyBaseValue(now, property);
    });
}

} // namespace game
