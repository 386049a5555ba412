#include "game/account/DeleteAccount.h"

#include "game/account/cloud/GoogleCloudSave.h"
#include "game/account/signin/Signin.h"
#include "game/core/ConstKey.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/data/DataFiles.h"
#include "game/data/DataMgr.h"
#include "game/data/LocalFileMgr.h"
#include "game/http/ServerCall.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/notices/WaitLoadingTools.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"

namespace game {

static Routine DeleteLocalData() {
    GamePlay::Instance()->ResetLoginAllInfo(); // stops all uploads
    // Blocks all input, because windows could change rows that no longer exist.
    const std::string freezeKey = "DeleteAccount";
    UIController::Instance().FreezeUI(freezeKey);
    DataMgr::Instance().DeleteAllData();
    co_await RealSeconds(0.3f); // lets other systems write their last preferences, which are deleted next
    LocalFileMgr::RemoveAllKey();
    DataFiles::RemoveDamagedFiles();
    co_await RealSeconds(0.1f);
    UIController::Instance().UnFreezeUI(freezeKey);
    UICommpont::Instance()->CloseGamePopup->Show([] { GamePlay::Instance()->ExitGame(); });
}

static void HideSpinner() {
    if (auto spinner = WaitLoadingTools::Instance()) spinner->SetActiveHunt(false);
}

static void FinishDeletion(const char* errorTextKey) { // null = the account is deleted
    HideSpinner();
    if (errorTextKey)
        BlackFlyTipSpawner::Show(Words(errorTextKey));
    else
        StartOnRoot(DeleteLocalData());
}

static void RequestDeletion(bool maySignInAgain);

static Routine RequestDeletionInNewSession() {
    bool isOtherPlayer = false;
    co_await Signin::Instance().Renew(&isOtherPlayer);
    isOtherPlayer ? FinishDeletion("download15") : RequestDeletion(false);
}

// Shows the progress that would be deleted, or downloads it, so that the next attempt can show it.
static void ShowUnseenProgress() {
    if (GoogleCloudSave::IsTipCloudSave()) {
        HideSpinner();
        GoogleCloudSave::CheckNeedPop();
    } else {
        FinishDeletion("download01");
        GoogleCloudSave::CheckServerAgain();
    }
}

static void RequestDeletion(bool maySignInAgain) {
    if (GoogleCloudSave::MayHaveUnseenProgress()) return ShowUnseenProgress();
    ServerCall::Get(ConstKey::UnBindServer, {}, [=](const ServerAnswer& answer) {
        if (answer.code == "-1" && maySignInAgain)
            StartOnRoot(RequestDeletionInNewSession());
        else
            FinishDeletion(answer.ok ? nullptr : "download01");
    });
}

void DeleteAccount() {
    // This device has never signed in, so nothing on the server belongs to its profile. Signing in now would
    // delete the cloud save of the phone's account, which the player hasn't seen yet.
    if (ServerCall::PlayerId().empty()) return FinishDeletion(nullptr);
    constexpr float kSpinnerSeconds = 75; // enough for two calls and a sign-in between them
    if (auto spinner = WaitLoadingTools::Instance()) spinner->ActiveWithTimeHunt(kSpinnerSeconds);
    RequestDeletion(true);
}

} // namespace game
