#include "game/spare/online/PlantformSystem.h"

#include <algorithm>

#include "game/core/GameDebug.h"
#include "game/time/TimerMgr.h"

namespace game::SDK {

REGISTER_COMPONENT(PlantFormEvent)

bool AdvertisementCtrl::PlayVideo(const std::string& id) const {
    return std::ranges::find(recordList, id) != recordList.end();
}

AsyncLoadProcess PlantformSystem::Init(AsyncLoadProcess process) {
    process.Reset();
    currentChannel = std::make_unique<GoogleChannel>();
    process.SetComplete();
    return process;
}

void PlantformSystem::PlayVideo(const std::string& id) {
    if (currentChannel) currentChannel->advertiseCtrl().PlayVideo(id);
}

AsyncLoadProcess PushSystem::Init(AsyncLoadProcess process) {
    process.SetComplete();
    return process;
}

std::array<DateTime, 2> PushSystem::RegistPush() const {
    const DateTime tomorrow = TimerMgr::Instance().GetNow().Date().AddDays(1);
    const std::array pushTimes{tomorrow.AddSeconds(12 * 3600), tomorrow.AddSeconds(20 * 3600)};
    GameDebug::Log(pushTimes[0], pushTimes[1]);
    return pushTimes;
}

} // namespace game::SDK
