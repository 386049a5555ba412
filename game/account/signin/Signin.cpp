#include "game/account/signin/Signin.h"

#include "engine/services/Settings.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/account/signin/SignInNodes.h"
#include "game/core/GamePlay.h"
#include "game/core/Kept.h"

namespace game {

namespace {

using Node = FSMTreeNode::Node;

Node Session(LoginType type) {
    return std::make_shared<ServerSignInNode>(type);
}
Node Progress() {
    return std::make_shared<DownLoadCloudNode>();
}

// Resumes the stored session and downloads the progress. If either fails, signs in with the phone's Google
// account, then downloads the progress. Without such an account, opens a session as a guest ("tourist").
Node ByGoogle() {
    Node session = Session(LoginType::Default), google = std::make_shared<GoogleSignInNode>();
    session->AddNoNode(google);
    session->AddYesNode(Progress())->AddNoNode(google);
    google->AddYesNode(Session(LoginType::googlepc))->AddYesNode(Progress());
    google->AddNoNode(Session(LoginType::tourist));
    return session;
}

// Doesn't ask the phone for an Apple account. Resumes the stored session and downloads the progress. If the
// session can't be resumed, opens one as a guest.
Node ByApple() {
    Node session = Session(LoginType::Default);
    session->AddYesNode(Progress());
    session->AddNoNode(Session(LoginType::tourist));
    return session;
}

Node ByFacebook() {
    Node facebook = std::make_shared<FaceBookSignInNode>();
    facebook->AddYesNode(Session(LoginType::facebook))->AddYesNode(Progress());
    return facebook;
}

Node ByStoredSession() {
    Node session = Session(LoginType::Default);
    session->AddYesNode(Progress());
    return session;
}

} // namespace

AsyncLoadProcess Signin::Init(AsyncLoadProcess process) {
    process.Reset();
    const std::string provider = Settings::Has("signin") ? Settings::Text("signin") : "google";
    auto tree = std::make_shared<FSMTree>(provider == "apple"      ? ByApple()
                                          : provider == "facebook" ? ByFacebook()
                                          : provider == "stored"   ? ByStoredSession()
                                                                   : ByGoogle());
    tree->onRunComplete = [process, provider]() mutable {
        if (provider == "apple") // reads in the background which accounts are bound
            std::make_shared<FSMTree>(std::make_shared<ServerBindNode>(LoginType::apple, true))->Run();
        process.SetComplete();
    };
    tree->Run();
    return process;
}

Routine Signin::Renew(bool* isAnother) {
    GamePlay& root = *GamePlay::Instance();
    const std::string player = kServerUser, account = root.BindGoogleID;
    root.ResetLoginAllInfo();
    co_await Init({});
    // If the server has lost the player's data, the same account comes back with a new player ID.
    const bool isSamePlayer = player.empty() || player == kServerUser.Get() || root.BindGoogleID.empty() ||
                              root.BindGoogleID == account;
    if (isAnother) *isAnother = !isSamePlayer;
    if (isSamePlayer) co_return;
    root.ResetLoginAllInfo();
    root.BindGoogleID = account;
    kServerUser = player;
}

} // namespace game
