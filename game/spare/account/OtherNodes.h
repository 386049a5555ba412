// Nodes that no sign-in tree uses, and the older sign-in, which such trees (`FSMTree`) have replaced.
#pragma once

#include "engine/frame/Timers.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Common.h"

namespace game {

class NodeIsNewUser : public FSMTreeNode { // succeeds if the player is new
    void Run() override { GoogleCloudSave::IsNewUser() ? OnNodeSuccess() : OnNodeFail(); }
};

// Downloads progress from the cloud of the game's first versions. That cloud is gone, so it always fails.
class GoogleCloudDownLoadNode : public FSMTreeNode {
    void Run() override { OnNodeFail(); }
};

// Completes the step a frame later, or at once for a new player.
inline AsyncLoadProcess InitCloudSave(AsyncLoadProcess process) {
    process.Reset();
    if (GoogleCloudSave::IsNewUser())
        process.SetComplete();
    else
        AfterFrames(1, [process]() mutable { process.SetComplete(); });
    return process;
}

struct OlderSignIn {
    AsyncLoadProcess process; // the startup step that waits for the sign-in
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
