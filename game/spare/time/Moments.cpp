#include "game/spare/time/Moments.h"

#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"

namespace game {

int operator-(TimeOfDay later, TimeOfDay earlier) {
    const int days = static_cast<int>((Util::GetDateTime(later) - Util::GetDateTime(earlier)) / 86400);
    Log::Error(std::to_string(days));
    return days;
}

int Moments::CompareLocalTimeTs(int64_t unixSeconds) {
    const auto now = static_cast<int64_t>(TimeUtil::GetLocalTS());
    return (unixSeconds < now) - (unixSeconds > now);
}

int Moments::GetDayOfYear() {
    const DateTime now = TimeUtil::GetUtcTimeNow();
    return static_cast<int>((now.Date() - DateTime(now.Year(), 1, 1)) / 86400) + 1;
}

DateTime Moments::Format(std::string_view strTime, char splitChar) {
    if (strTime.empty()) throw std::invalid_argument("strTime is not time string is null");
    const std::vector<std::string_view> timeParts = Util::Split(strTime, splitChar);
    DateTime time;
    const bool isValid = timeParts.size() >= 6 &&
                         DateTime::Parse(FormatText("{0}-{1}-{2} {3}:{4}:{5}", timeParts[0], timeParts[1],
                                                    timeParts[2], timeParts[3], timeParts[4], timeParts[5]),
                                         time);
    if (!isValid) throw std::invalid_argument("\"" + ForLog(strTime) + "\" is no time");
    return time;
}

void Moments::AutoKill(Timer& timer) {
    timer.OnComplete.Add([weakTimer = timer.weak_from_this()] {
        const std::shared_ptr<Timer> endedTimer = weakTimer.lock();
        if (!endedTimer || endedTimer->remainTime > 0) return; // it was restarted
        endedTimer->Stop();
        endedTimer->Dispose();
    });
}

} // namespace game
