#include "game/account/signin/Signin.h"

#include "game/account/cloud/GoogleCloudSave.h"
#include "game/account/signin/SignInNodes.h"

namespace game {

// Stored session → progress; if either fails, the phone's Google account → new session → progress; without
// such an account a session as tourist.
AsyncLoadProcess Signin::Init(AsyncLoadProcess process) {
    process.Reset();
    auto session = std::make_shared<ServerSignInNode>(LoginType::Default);
    auto google = std::make_shared<GoogleSignInNode>();
    session->AddNoNode(google);
    session->AddYesNode(std::make_shared<DownLoadCloudNode>())->AddNoNode(google);
    google->AddYesNode(std::make_shared<ServerSignInNode>(LoginType::googlepc))
        ->AddYesNode(std::make_shared<DownLoadCloudNode>());
    google->AddNoNode(std::make_shared<ServerSignInNode>(LoginType::tourist));

    auto tree = std::make_shared<FSMTree>(session);
    tree->onRunComplete = [process]() mutable { process.SetComplete(); };
    tree->Run();
    return process;
}

} // namespace game
