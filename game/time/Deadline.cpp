#include "game/time/Deadline.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/base/Guard.h"
#include "game/core/Singleton.h"
#include "game/time/TimeUtil.h"

namespace game {

struct Deadline::Alarm {
    By clock;
    int64_t dueTime = 0; // Unix seconds; 0 = not set
    std::function<void()> onDue;

    void CallIfDue() {
        if (dueTime == 0 || Now(clock) < dueTime) return;
        dueTime = 0;
        auto callback = std::exchange(onDue, nullptr); // the callback may set a new one
        Guarded("a deadline", nullptr, [&] {
            if (callback) callback();
        });
    }
};

// Checks all deadlines once a frame. The pointers are weak, so that a deadline ends with its owner.
class Deadlines : public Singleton<Deadlines> {
  public:
    std::vector<std::weak_ptr<Deadline::Alarm>> alarms;

    Deadlines() {
        Runtime::Current().Each(Phase::Input, [this] {
            std::erase_if(alarms, [](const auto& alarm) { return alarm.expired(); });
            const auto snapshot = alarms; // a callback may add or remove deadlines
            for (const auto& each : snapshot)
                if (auto alarm = each.lock()) alarm->CallIfDue();
        });
    }
};

Deadline::Deadline(By clock) : alarm_(std::make_shared<Alarm>(clock)) {
    Deadlines::Instance().alarms.push_back(alarm_);
}
Deadline::~Deadline() {
    Clear();
}

int64_t Deadline::Now(By clock) {
    DateTime now = clock == By::Server ? TimeUtil::GetUtcTimeNow() : DateTime::UtcNow();
    return static_cast<int64_t>(std::floor(now.ToUnix()));
}

void Deadline::Set(int64_t unixSeconds, std::function<void()> onDue) {
    alarm_->dueTime = unixSeconds;
    alarm_->onDue = std::move(onDue);
}

void Deadline::Clear() {
    alarm_->dueTime = 0;
    alarm_->onDue = nullptr;
}

int64_t Deadline::Left() const {
    return alarm_->dueTime == 0 ? 0 : std::max<int64_t>(0, alarm_->dueTime - Now(alarm_->clock));
}

} // namespace game
