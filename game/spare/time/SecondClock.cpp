#include "game/spare/time/SecondClock.h"

#include <map>
#include <memory>

#include "engine/frame/Time.h"
#include "game/core/GamePlay.h"
#include "game/core/Singleton.h"

namespace game {

namespace {

struct Repeated {
    float period;
    bool isRealTime;
    SecondClock::Call call;
    float left = 0;
};

struct RepeatedClocks : Singleton<RepeatedClocks> {
    std::map<std::string, std::shared_ptr<Repeated>> byName;

    void Update() {
        for (const auto& [name, clock] : std::map(byName)) { // a copy, because a call may add or stop clocks
            auto found = byName.find(name);
            if (found == byName.end() || found->second != clock) continue;
            clock->left -= clock->isRealTime ? Time::realDt : Time::dt;
            if (clock->left > 0) continue;
            const bool goesOn = !clock->call || clock->call();
            clock->left = clock->period;
            found = byName.find(name);
            if (!goesOn && found != byName.end() && found->second == clock) byName.erase(found);
        }
    }
};

} // namespace

void SecondClock::AddClock(const std::string& index, float updateTimer, bool ignoreTimerScale,
                           Call onUpdateCallBack) {
    RepeatedClocks::Instance().byName[index] =
        std::make_shared<Repeated>(Repeated{updateTimer, ignoreTimerScale, std::move(onUpdateCallBack)});
    GamePlay::Instance()->OnGameUpdate.Add(&RepeatedClocks::Instance(), &RepeatedClocks::Update);
}

void SecondClock::StopTimer(const std::string& index) {
    RepeatedClocks::Instance().byName.erase(index);
}

} // namespace game
