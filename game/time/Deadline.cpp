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
    int64_t at = 0; // Unix seconds; 0 = not set
    std::function<void()> reached;

    void Look() {
        if (at == 0 || Now(clock) < at) return;
        at = 0;
        auto call = std::exchange(reached, nullptr); // the callback may set a new one
        Guarded("a deadline", nullptr, [&] {
            if (call) call();
        });
    }
};

// Checks all deadlines once a frame. The pointers are weak, so that a deadline ends with its owner.
class Deadlines : public Singleton<Deadlines> {
  public:
    std::vector<std::weak_ptr<Deadline::Wait>> all;

    Deadlines() {
        Runtime::Current().Each(Phase::Input, [this] {
            std::erase_if(all, [](const auto& wait) { return wait.expired(); });
            const auto now = all; // a callback may add or remove deadlines
            for (const auto& each : now)
                if (auto wait = each.lock()) wait->Look();
        });
    }
};

Deadline::Deadline(By clock) : wait_(std::make_shared<Wait>(clock)) {
    Deadlines::Instance().all.push_back(wait_);
}
Deadline::~Deadline() {
    Clear();
}

int64_t Deadline::Now(By clock) {
    DateTime now = clock == By::Server ? TimeUtil::GetUtcTimeNow() : DateTime::UtcNow();
    return static_cast<int64_t>(std::floor(now.ToUnix()));
}

void Deadline::Set(int64_t unixSeconds, std::function<void()> reached) {
    wait_->at = unixSeconds;
    wait_->reached = std::move(reached);
}

void Deadline::Clear() {
    wait_->at = 0;
    wait_->reached = nullptr;
}

int64_t Deadline::Left() const {
    return wait_->at == 0 ? 0 : std::max<int64_t>(0, wait_->at - Now(wait_->clock));
}

} // namespace game
