#include "game/spare/time/SecondClock.h"

#include <map>
#include <memory>

#include "engine/frame/Time.h"
#include "game/core/GamePlay.h"
#include "game/core/Singleton.h"

namespace game {

namespace {

struct RepeatedClock {
    float intervalSeconds;
    bool isRealTime;
    SecondClock::Call onTick;
    float secondsLeft = 0;
};

struct RepeatedClocks : Singleton<RepeatedClocks> {
    std::map<std::string, std::shared_ptr<RepeatedClock>> clocks; // by name

    void Update() {
        for (const auto& [name, clock] : std::map(clocks)) { // a copy, because a call may add or stop clocks
            auto storedClock = clocks.find(name);
            if (storedClock == clocks.end() || storedClock->second != clock) continue;
            clock->secondsLeft -= clock->isRealTime ? Time::realDt : Time::dt;
            if (clock->secondsLeft > 0) continue;
            const bool isContinuing = !clock->onTick || clock->onTick();
            clock->secondsLeft = clock->intervalSeconds;
            storedClock = clocks.find(name);
            if (!isContinuing && storedClock != clocks.end() && storedClock->second == clock)
                clocks.erase(storedClock);
        }
    }
};

} // namespace

void SecondClock::AddClock(const std::string& index, float updateTimer, bool ignoreTimerScale,
                           Call onUpdateCallBack) {
    RepeatedClocks::Instance().clocks[index] = std::make_shared<RepeatedClock>(
        RepeatedClock{updateTimer, ignoreTimerScale, std::move(onUpdateCallBack)});
    GamePlay::Instance()->OnGameUpdate.Add(&RepeatedClocks::Instance(), &RepeatedClocks::Update);
}

void SecondClock::StopTimer(const std::string& index) {
    RepeatedClocks::Instance().clocks.erase(index);
}

} // namespace game
