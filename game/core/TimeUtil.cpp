#include "game/core/TimeUtil.h"

#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"

namespace game {

namespace {
int serverOffset = 0; // whole seconds that the device's clock is ahead
bool synchronised = false;
} // namespace

DateTime TimeUtil::GetServerTimeNow(bool realtime, bool isUseUtc) {
    return (isUseUtc ? DateTime::UtcNow() : DateTime::Now()).AddSeconds(realtime ? -serverOffset : 0);
}

DateTime TimeUtil::GetTodayNoon(int hour) {
    DateTime now = GetServerTimeNow(true, false), today = now.Date().AddSeconds(hour * 3600);
    return today > now ? today : today.AddDays(1);
}

std::string TimeUtil::ToTimeFormat(double seconds, std::string_view key) {
    auto s = static_cast<int64_t>(seconds);
    int64_t days = s / 86400;
    return FormatText(LanguageController::Instance().GetContent(key), days, s / 3600 - days * 24,
                      s % 3600 / 60, s % 60);
}

bool TimeUtil::SetServerTs(std::string_view time) {
    DateTime server;
    if (!DateTime::Parse(time, server)) return false;
    serverOffset = static_cast<int>(DateTime::UtcNow() - server);
    synchronised = true;
    return true;
}

bool TimeUtil::IsSync() {
    return synchronised;
}

} // namespace game
