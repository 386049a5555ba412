#include "game/time/Deadline.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/base/Guard.h"
#include "game/core/Singleton.h"
#include "game/time/TimeUtil.h"

namespace game {

struct Deadline::Wait {
    By clock;
    int64_t dueTime = 0; // Unix seconds; 0 = not set
    std::function<void()> onReached;

    void CallIfDue() {
        if (dueTime == 0 || Now(clock) < dueTime) return;
        dueTime = 0;
        auto callback = std::exchange(onReached, nullptr); // the callback may set a new one
        Guarded("a deadline", nullptr, [&] {
            if (callback) callback();
        });
    }
};

// Checks all deadlines once a frame. The pointers are weak, so that a deadline ends with its owner.
class Deadlines : public Singleton<Deadlines> {
  public:
    std::vector<std::weak_ptr<Deadline::Wait>> waits;

    Deadlines() {
        Runtime::Current().Each(Phase::Input, [this] {
            std::erase_if(waits, [](const auto& wait) { return wait.expired(); });
            const auto snapshot = waits; // a callback may add or remove deadlines
            for (const auto& each : snapshot)
                if (auto wait = each.lock()) wait->CallIfDue();
        });
    }
};

Deadline::Deadline(By clock) : wait_(std::make_shared<Wait>(clock)) {
    Deadlines::Instance().waits.push_back(wait_);
}
Deadline::~Deadline() {
    Clear();
}

int64_t Deadline::Now(By clock) {
    DateTime now = clock == By::Server ? TimeUtil::GetUtcTimeNow() : DateTime::UtcNow();
    return static_cast<int64_t>(std::floor(now.ToUnix()));
}

void Deadline::Set(int64_t unixSeconds, std::function<void()> onReached) {
    wait_->dueTime = unixSeconds;
    wait_->onReached = std::move(onReached);
}

void Deadline::Clear() {
    wait_->dueTime = 0;
    wait_->onReached = nullptr;
}

int64_t Deadline::Left() const {
    return wait_->dueTime == 0 ? 0 : std::max<int64_t>(0, wait_->dueTime - Now(wait_->clock));
}

} // namespace game
