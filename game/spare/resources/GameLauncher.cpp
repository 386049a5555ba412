#include "game/spare/resources/GameLauncher.h"

#include "game/core/Singleton.h"
#include "game/resources/HConstant.h"
#include "game/resources/HUtils.h"
#include "game/spare/resources/HFunctions.h"

namespace game {

GameLauncher::~GameLauncher() {
    if (!updateRoutine_.Running()) return;
    updateRoutine_.Stop();
    StopForwardingEvents();
}

AsyncLoadProcess GameLauncher::Init() {
    AsyncLoadProcess process;
    updateRoutine_ = StartOnRoot(UpdateContent(process));
    return process;
}

float GameLauncher::GetUpdateProgress() {
    return HFunctions::Instance().TotalProgress;
}

Routine GameLauncher::UpdateContent(AsyncLoadProcess process) {
    if (HUtils::IsFirstRunGame()) {
        HUtils::SetLocalGameVersion(HConstant::Game_Default_Version);
    } else if (HUtils::isNetworking()) {
        co_await HUtils::GetServiceGameVersion();
        if (!HUtils::IsVersionChangeBig(HConstant::SERVIER_GAME_VERSION, HUtils::GetLocalGameVersion())) {
            HFunctions& contentUpdater = HFunctions::Instance();
            contentUpdater.OnUpdateStart.Add(this, &GameLauncher::ForwardStart);
            contentUpdater.OnUpdating.Add(this, &GameLauncher::ForwardProgress);
            contentUpdater.OnUpdateComplete.Add(this, &GameLauncher::ForwardComplete);
            contentUpdater.OnUpdateFaild.Add(this, &GameLauncher::ForwardFailure);
            co_await contentUpdater.UpdateResource();
            StopForwardingEvents();
        }
    }
    process.SetComplete();
}

void GameLauncher::StopForwardingEvents() {
    HFunctions& contentUpdater = HFunctions::Instance();
    contentUpdater.OnUpdateStart.Remove(this, &GameLauncher::ForwardStart);
    contentUpdater.OnUpdating.Remove(this, &GameLauncher::ForwardProgress);
    contentUpdater.OnUpdateComplete.Remove(this, &GameLauncher::ForwardComplete);
    contentUpdater.OnUpdateFaild.Remove(this, &GameLauncher::ForwardFailure);
}

} // namespace game
