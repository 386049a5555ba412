// A named countdown that goes on while the game is closed. Its start and length are stored in the player's
// file.
//
//     Clock& refill = Clock::AddOrUpdate("AdsRefill", TimerMgr::Instance().GetNow(), 3600);
//     refill.OnClockRunning.Add(this, &AdsButton::ShowSeconds);
//
// If it has run out, it raises `OnClockEnd` again in the first frame of each later run, before most listeners
// are registered. Check `IsTimeOut` instead.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "game/core/Common.h"
#include "game/core/DateTime.h"

namespace game {

struct PlayerTimeData;
enum class SkillName : int32_t;

class Clock {
  public:
    static void Init();                     // creates the clocks that are in the file
    static Clock* Get(std::string_view id); // null if there is none
    static Clock* Get(SkillName skill);     // if there is none, logs an error and returns null
    // Starts or restarts the clock with this name.
    static Clock& AddOrUpdate(const std::string& id, DateTime recordTime, int64_t totalSeconds);
    static Clock& AddOrUpdate(const PlayerTimeData& row);
    static bool CotentClock(std::string_view id) { return Get(id); }
    // Creates the clock for a row that is already in the file. `dontResetTime`: the row keeps its start time
    // when the clock runs out.
    static Clock& Add(const PlayerTimeData& row, bool dontResetTime);

    const std::string ID;
    Event<> OnClockStart, OnClockEnd, OnUpdateClock;
    Event<double> OnClockRunning; // raised in each frame, with the seconds left

    double GetCDTime() const; // seconds left
    bool IsTimeOut() const;
    float totalSeconds() const { return totalSeconds_; }
    DateTime recordTime() const { return startTime_; }

    void Start();
    void WriteTime(DateTime startTime);
    void WriteToNow();
    void Reset(); // sets the start to year 1, so that the clock counts as run out
    void Add();   // inserts a row, unless there is a clock with this name
    // Removes the clock, so that `Get` no longer finds it. Code that still holds the clock can use it until
    // the game closes. The clock's row stays in the file, as run out.
    void Clear();
    double GetDuation() const; // seconds since it started
    // Changes the length without saving it.
    void RefreshTotalSeconds(float seconds) { totalSeconds_ = seconds; }
    void OnUpdateClockData() { OnUpdateClock.RaiseOrThrow(); }

    explicit Clock(const PlayerTimeData& row);

  private:
    std::shared_ptr<PlayerTimeData> StoredRow() const; // null if the file has none
    void Write();  // saves start and length in the clock's row, if there is one
    void Update(); // called in each frame while the clock runs

    DateTime startTime_;
    float totalSeconds_;
    bool keepsStartTimeAtEnd_ = false;
};

} // namespace game
