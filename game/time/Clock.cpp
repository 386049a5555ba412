#include "game/time/Clock.h"

#include <map>

#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/core/SkillName.h"
#include "game/data/Rows.h"
#include "game/data/player/ProfileTables.h"
#include "game/time/TimerMgr.h"

namespace game {

namespace {
struct Clocks {
    std::map<std::string, Clock, std::less<>> clocksByName;
    // Removed by `Clear`, but other code may still hold them.
    std::vector<decltype(clocksByName)::node_type> clearedClocks;
};
auto& RuntimeClocks() {
    return Runtime::Current().Part<Clocks>();
}
auto& ClocksByName() {
    return RuntimeClocks().clocksByName;
}
SqlService<PlayerTimeData>& ClockRows() {
    return Table<PlayerTimeData>();
}
} // namespace

Clock::Clock(const PlayerTimeData& row)
    : ID(row.timeID), startTime_(row.time), totalSeconds_(static_cast<float>(row.totalSeconds)) {}

void Clock::Init() {
    for (const auto& row : ClockRows().WhereList()) {
        Clock& clock = Add(*row, false);
        // If the device's clock has been set back, the start may be in the future. The countdown would take
        // longer than its length, so it starts again now.
        if (clock.startTime_ > TimerMgr::Instance().GetNow()) clock.WriteToNow();
    }
}

Clock& Clock::Add(const PlayerTimeData& row, bool dontResetTime) {
    auto [clockEntry, isNew] = ClocksByName().try_emplace(row.timeID, row);
    Clock& clock = clockEntry->second;
    if (isNew) GamePlay::Instance()->OnGameUpdate.Add(&clock, &Clock::Update);
    clock.keepsStartTimeAtEnd_ = dontResetTime;
    return clock;
}

Clock* Clock::Get(std::string_view id) {
    auto found = ClocksByName().find(id);
    return found == ClocksByName().end() ? nullptr : &found->second;
}

Clock* Clock::Get(SkillName skill) {
    Clock* clock = Get(ToText(skill));
    if (!clock) GameDebug::LogError("获取clock失败：" + ToText(skill));
    return clock;
}

Clock& Clock::AddOrUpdate(const std::string& id, DateTime recordTime, int64_t totalSeconds) {
    PlayerTimeData row;
    row.timeID = id;
    row.time = recordTime;
    row.totalSeconds = static_cast<double>(totalSeconds);
    return AddOrUpdate(row);
}

Clock& Clock::AddOrUpdate(const PlayerTimeData& row) {
    Clock* clock = Get(row.timeID);
    if (!clock) clock = &Add(row, false);
    clock->startTime_ = row.time;
    clock->totalSeconds_ = static_cast<float>(row.totalSeconds);
    if (clock->StoredRow())
        clock->Write();
    else
        ClockRows().Insert(row);
    clock->OnUpdateClock.RaiseOrThrow();
    clock->Start();
    return *clock;
}

void Clock::Add() {
    if (CotentClock(ID)) return;
    PlayerTimeData row;
    row.timeID = ID;
    row.time = TimerMgr::Instance().GetNow();
    ClockRows().Insert(row);
}

void Clock::Clear() {
    const DateTime startTime = startTime_;
    Reset();
    startTime_ = startTime;
    // Don't reset the row when this clock runs out: a new clock with the same name may use the row by then.
    keepsStartTimeAtEnd_ = true;
    if (Get(ID) == this)
        RuntimeClocks().clearedClocks.push_back(ClocksByName().extract(ClocksByName().find(ID)));
}

double Clock::GetDuation() const {
    return TimerMgr::Instance().GetNow() - startTime_;
}

bool Clock::IsTimeOut() const {
    GameDebug::Log("现在的时间：", TimerMgr::Instance().GetNow());
    GameDebug::Log("记录的时间：", startTime_);
    return GetCDTime() <= 0;
}

double Clock::GetCDTime() const {
    return totalSeconds_ - (TimerMgr::Instance().GetNow() - startTime_);
}

void Clock::Start() {
    GameDebug::Log("技能CD时长:", totalSeconds_);
    OnClockStart.RaiseOrThrow();
    GamePlay::Instance()->OnGameUpdate.Add(this, &Clock::Update); // a running clock isn't added twice
}

void Clock::WriteTime(DateTime startTime) {
    startTime_ = startTime;
    GameDebug::Log("写入的时间：", startTime);
    Write();
}

void Clock::WriteToNow() {
    startTime_ = TimerMgr::Instance().GetNow();
    GameDebug::Log("使用技能的时间：", startTime_);
    Write();
}

void Clock::Reset() {
    startTime_ = DateTime();
    Write();
}

std::shared_ptr<PlayerTimeData> Clock::StoredRow() const {
    return ClockRows().Where([this](const PlayerTimeData& each) { return each.timeID == ID; });
}

void Clock::Write() {
    auto row = StoredRow();
    if (!row) return;
    row->time = startTime_;
    row->totalSeconds = totalSeconds_;
    ClockRows().Update(row);
}

void Clock::Update() {
    if (double secondsLeft = GetCDTime(); secondsLeft > 0) return OnClockRunning.RaiseEveryFrame(secondsLeft);
    // Comes first, because a handler of `OnClockEnd` may start the clock again.
    GamePlay::Instance()->OnGameUpdate.Remove(this, &Clock::Update);
    // If the reset can't be saved, the game goes on: the clock counts as run out anyway.
    if (!keepsStartTimeAtEnd_) Guarded("the end of a clock", nullptr, [this] { Reset(); });
    GameDebug::Log("技能冷却时间结束");
    OnClockEnd.Raise();
}

} // namespace game
