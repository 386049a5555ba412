// Steps for sign-in trees that nobody plants, and where an older one ended.
// Spare: nothing in the game calls it.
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

// The end of an older start: a frame later, unless the player is new.
inline AsyncLoadProcess InitCloudSave(AsyncLoadProcess process) {
    process.Reset();
    if (GoogleCloudSave::IsNewUser())
        process.SetComplete();
    else
        engine::AfterFrames(1, [process]() mutable { process.SetComplete(); });
    return process;
}

} // namespace game
