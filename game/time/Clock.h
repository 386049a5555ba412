// A named countdown that goes on while the game is closed: its start and length lie in the player's file.
//
//     Clock& refill = Clock::AddOrUpdate("AdsRefill", TimerMgr::Instance().GetNow(), 3600);
//     refill.OnClockRunning.Add(this, &AdsButton::ShowSeconds);
//
// One that ran out while the game was closed ends in the first frame, before most listeners are there: ask
// `IsTimeOut`.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "game/core/DateTime.h"

namespace game {

struct PlayerTimeData;
enum class SkillName : int32_t;

class Clock {
  public:
    static void Init();                     // takes up what the file holds
    static Clock* Get(std::string_view id); // null when there is none
    static Clock* Get(SkillName skill);     // logged when there is none
    // Starts a clock of this name, or starts it again.
    static Clock& AddOrUpdate(const std::string& id, DateTime recordTime, int64_t totalSeconds);
    static Clock& AddOrUpdate(const PlayerTimeData& row);
    static bool CotentClock(std::string_view id) { return Get(id); }
    // A clock for a row that is in the file already. `dontResetTime`: its start stays when it has run out.
    static Clock& Add(const PlayerTimeData& row, bool dontResetTime);

    const std::string ID;
    engine::Event<> OnClockStart, OnClockEnd, OnUpdateClock;
    engine::Event<double> OnClockRunning; // each frame, with the seconds left

    double GetCDTime() const; // seconds left
    bool IsTimeOut() const;
    float totalSeconds() const { return totalSeconds_; }
    DateTime recordTime() const { return recordTime_; }

    void Start();
    void WriteTime(DateTime start);
    void WriteToNow();
    void Reset(); // it then counts as run out
    void Add();   // a row for a clock that none of this name has yet
    void Clear(); // `Get` no longer finds it, and the next start has it run out; until then it goes on
    double GetDuation() const;                                     // seconds since it began
    void RefreshTotalSeconds(float time) { totalSeconds_ = time; } // until the run ends
    void OnUpdateClockData() { OnUpdateClock.RaiseOrThrow(); }

    explicit Clock(const PlayerTimeData& row);

  private:
    std::shared_ptr<PlayerTimeData> Row() const; // none when the file has none
    void Write();
    void Update();

    DateTime recordTime_;
    float totalSeconds_;
    bool dontResetTime_ = false;
};

} // namespace game
