#include "game/account/signin/Signin.h"

#include "engine/services/Settings.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/account/signin/SignInNodes.h"
#include "game/core/GamePlay.h"
#include "game/core/Kept.h"

namespace game {

namespace {

using Node = FSMTreeNode::Node;

Node SessionNode(LoginType type) {
    return std::make_shared<ServerSignInNode>(type);
}
Node ProgressDownloadNode() {
    return std::make_shared<DownLoadCloudNode>();
}

// Resumes the stored session and downloads the progress. If either fails, signs in with the phone's Google
// account, then downloads the progress. Without such an account, opens a session as a guest ("tourist").
Node GoogleSteps() {
    Node sessionNode = SessionNode(LoginType::Default), googleNode = std::make_shared<GoogleSignInNode>();
    sessionNode->AddNoNode(googleNode);
    sessionNode->AddYesNode(ProgressDownloadNode())->AddNoNode(googleNode);
    googleNode->AddYesNode(SessionNode(LoginType::googlepc))->AddYesNode(ProgressDownloadNode());
    googleNode->AddNoNode(SessionNode(LoginType::tourist));
    return sessionNode;
}

// Doesn't ask the phone for an Apple account. Resumes the stored session and downloads the progress. If the
// session can't be resumed, opens one as a guest.
Node AppleSteps() {
    Node sessionNode = SessionNode(LoginType::Default);
    sessionNode->AddYesNode(ProgressDownloadNode());
    sessionNode->AddNoNode(SessionNode(LoginType::tourist));
    return sessionNode;
}

Node FacebookSteps() {
    Node facebookNode = std::make_shared<FaceBookSignInNode>();
    facebookNode->AddYesNode(SessionNode(LoginType::facebook))->AddYesNode(ProgressDownloadNode());
    return facebookNode;
}

Node StoredSessionSteps() {
    Node sessionNode = SessionNode(LoginType::Default);
    sessionNode->AddYesNode(ProgressDownloadNode());
    return sessionNode;
}

} // namespace

AsyncLoadProcess Signin::Init(AsyncLoadProcess process) {
    process.Reset();
    const std::string provider = Settings::Has("signin") ? Settings::Text("signin") : "google";
    auto tree = std::make_shared<FSMTree>(provider == "apple"      ? AppleSteps()
                                          : provider == "facebook" ? FacebookSteps()
                                          : provider == "stored"   ? StoredSessionSteps()
                                                                   : GoogleSteps());
    tree->onRunComplete = [process, provider]() mutable {
        if (provider == "apple") // reads in the background which accounts are bound
            std::make_shared<FSMTree>(std::make_shared<ServerBindNode>(LoginType::apple, true))->Run();
        process.SetComplete();
    };
    tree->Run();
    return process;
}

Routine Signin::Renew(bool* isOtherPlayer) {
    GamePlay& gamePlay = *GamePlay::Instance();
    const std::string previousPlayerId = kServerUser, previousGoogleId = gamePlay.BindGoogleID;
    gamePlay.ResetLoginAllInfo();
    co_await Init({});
    // If the server has lost the player's data, the same account comes back with a new player ID.
    const bool isSamePlayer = previousPlayerId.empty() || previousPlayerId == kServerUser.Get() ||
                              gamePlay.BindGoogleID.empty() || gamePlay.BindGoogleID == previousGoogleId;
    if (isOtherPlayer) *isOtherPlayer = !isSamePlayer;
    if (isSamePlayer) co_return;
    gamePlay.ResetLoginAllInfo();
    gamePlay.BindGoogleID = previousGoogleId;
    kServerUser = previousPlayerId;
}

} // namespace game
