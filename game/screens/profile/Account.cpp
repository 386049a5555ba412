#include "game/screens/profile/Account.h"

#include "game/account/AccountEvents.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/account/signin/SignInNodes.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/resources/HUtils.h"
#include "game/ui/notices/WaitLoadingTools.h"
#include "game/ui/windows/UIController.h"

namespace game {

namespace {

FSMTreeNode::Node SignInNodeFor(LoginType type) {
    if (type == LoginType::apple) return std::make_shared<AppleSignInNode>();
    if (type == LoginType::facebook) return std::make_shared<FaceBookSignInNode>();
    return std::make_shared<GoogleSignInNode>(true);
}

// Hides the spinner after 30 seconds at the latest, in case the platform never answers.
void ShowSpinner(bool isShown) {
    auto spinner = WaitLoadingTools::Instance();
    if (!spinner) return;
    if (isShown)
        spinner->ActiveWithTimeHunt(30);
    else
        spinner->SetActiveHunt(false);
}

void ShowCloudDialog(const CloudPage& page) {
    UIController::Instance().PopupWin(WinName::GoogleCloudPopUI, OpenFlag::Popup, page);
}

} // namespace

void SignIn(LoginType type, std::function<void()> onSignedIn, std::function<void()> onEnded) {
    if (!HUtils::isNetworking()) return ShowCloudDialog({"C3"});
    ShowSpinner(true);
    auto signInTree = std::make_shared<FSMTree>(SignInNodeFor(type));
    signInTree->showTip = true;
    const bool isBinding = GamePlay::Instance()->IsBind();
    // Whether the player has signed in with this account. The session from the game's start doesn't count.
    auto isSignedIn = std::make_shared<bool>(false);
    if (isBinding) {
        signInTree->head->AddYesNode(std::make_shared<ServerBindNode>(type, false));
    } else {
        auto serverNode = signInTree->head->AddYesNode(std::make_shared<ServerSignInNode>(type));
        serverNode->AddYesAction([isSignedIn] { *isSignedIn = true; });
        serverNode->AddYesNode(std::make_shared<DownLoadCloudNode>());
    }
    signInTree->onRunComplete = [=] {
        ShowSpinner(false);
        if (onEnded) onEnded();
        if (isBinding) return;
        if (!*isSignedIn) return ShowCloudDialog({"C6", FormatText(Words("hunt_230"), "")});
        EventCenter::Dispatch(ConstKey::Event_RefLoginAccount);
        onSignedIn();
        GoogleCloudSave::CheckNeedPop();
    };
    signInTree->Run();
}

} // namespace game
