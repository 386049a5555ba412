// Steps for sign-in trees that nobody plants, and the older way to end a sign-in.
#pragma once

#include "engine/frame/Timers.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/core/AsyncLoadProcess.h"

namespace game {

class NodeIsNewUser : public FSMTreeNode {
    void Run() override { GoogleCloudSave::IsNewUser() ? OnNodeSuccess() : OnNodeFail(); }
};

// Progress in the cloud of the game's first versions: there is none any more.
class GoogleCloudDownLoadNode : public FSMTreeNode {
    void Run() override { OnNodeFail(); }
};

// Completes the step a frame later, or at once for a new player.
inline AsyncLoadProcess InitCloudSave(AsyncLoadProcess process) {
    process.Reset();
    if (GoogleCloudSave::IsNewUser())
        process.SetComplete();
    else
        engine::AfterFrames(1, [process]() mutable { process.SetComplete(); });
    return process;
}

struct OlderSignIn {
    AsyncLoadProcess process; // the start's step
    std::function<void()> SuccessCB, FailedCB;

    void SignInSilently() {}
    void Success() {
        if (SuccessCB) SuccessCB();
        InitCloudSave(process);
    }
    void Failed() {
        if (FailedCB) FailedCB();
        process.SetComplete();
    }
};

} // namespace game
