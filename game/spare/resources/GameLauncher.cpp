#include "game/spare/resources/GameLauncher.h"

#include "game/core/Singleton.h"
#include "game/resources/HConstant.h"
#include "game/resources/HUtils.h"
#include "game/spare/resources/HFunctions.h"

namespace game {

GameLauncher::~GameLauncher() {
    if (!launchRoutine_.Running()) return;
    launchRoutine_.Stop();
    StopListening();
}

AsyncLoadProcess GameLauncher::Init() {
    AsyncLoadProcess process;
    launchRoutine_ = StartOnRoot(Launch(process));
    return process;
}

float GameLauncher::GetUpdateProgress() {
    return HFunctions::Instance().TotalProgress;
}

Routine GameLauncher::Launch(AsyncLoadProcess process) {
    if (HUtils::IsFirstRunGame()) {
        HUtils::SetLocalGameVersion(HConstant::Game_Default_Version);
    } else if (HUtils::isNetworking()) {
        co_await HUtils::GetServiceGameVersion();
        if (!HUtils::IsVersionChangeBig(HConstant::SERVIER_GAME_VERSION, HUtils::GetLocalGameVersion())) {
            HFunctions& functions = HFunctions::Instance();
            functions.OnUpdateStart.Add(this, &GameLauncher::ForwardStart);
            functions.OnUpdating.Add(this, &GameLauncher::ForwardProgress);
            functions.OnUpdateComplete.Add(this, &GameLauncher::ForwardComplete);
            functions.OnUpdateFaild.Add(this, &GameLauncher::ForwardFailure);
            co_await functions.UpdateResource();
            StopListening();
        }
    }
    process.SetComplete();
}

void GameLauncher::StopListening() {
    HFunctions& functions = HFunctions::Instance();
    functions.OnUpdateStart.Remove(this, &GameLauncher::ForwardStart);
    functions.OnUpdating.Remove(this, &GameLauncher::ForwardProgress);
    functions.OnUpdateComplete.Remove(this, &GameLauncher::ForwardComplete);
    functions.OnUpdateFaild.Remove(this, &GameLauncher::ForwardFailure);
}

} // namespace game
