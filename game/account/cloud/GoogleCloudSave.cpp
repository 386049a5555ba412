#include "game/account/cloud/GoogleCloudSave.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/frame/Timers.h"
#include "game/account/AccountEvents.h"
#include "game/account/cloud/ArchiveSender.h"
#include "game/account/cloud/Archives.h"
#include "game/account/signin/Signin.h"
#include "game/core/ConstKey.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/core/Kept.h"
#include "game/core/LanguageController.h"
#include "game/core/ProgressTipTools.h"
#include "game/core/WinName.h"
#include "game/data/CloudArchive.h"
#include "game/data/CompressTools.h"
#include "game/data/Rows.h"
#include "game/data/player/PlayerTables.h"
#include "game/http/ServerCall.h"
#include "game/resources/HUtils.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/notices/TellOnMainScreen.h"
#include "game/ui/windows/PopWinCtrl.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"

namespace game {

namespace {

struct CloudSave {
    std::string result;                 // the server's archive, as last seen in this run
    std::string checkedArchiveOwner;    // the player whose archive was last checked
    double lastCheckTime = 0;           // time of the last check (`Time::WithMissed`)
    std::string downloadedArchiveOwner; // the player whose archive has arrived, even if it can't be read
    bool isProgressOffered = false;     // for `checkedArchiveOwner` only; read it with `IsProgressOffered`
    std::string postponedArchive;       // the archive for which the player has postponed the choice
    bool isRestored = false;       // `result` has replaced the player's file, and the game must be closed
    bool isFromPhoneCloud = false; // the progress is being restored from the phone's own cloud
    // The player was told that the server's archive is damaged. As long as it is, automatic uploads wait.
    bool isDamageReported = false;
    // Earliest time of the next sign-in. Limits the requests to a server that is down.
    double nextSignInTime = 0;
    std::function<void()> onUploaded;
};

CloudSave& CloudState() {
    return Runtime::Current().Part<CloudSave>();
}

// For how many seconds a check is valid. Another device may upload newer progress at any time, but several
// uploads in a row need only one check.
constexpr double kCheckValidSeconds = 10;
constexpr double kSignInIntervalSeconds = 30;

bool IsArchiveChecked() {
    const CloudSave& state = CloudState();
    return state.checkedArchiveOwner == ServerCall::PlayerId() &&
           Time::WithMissed() - state.lastCheckTime < kCheckValidSeconds;
}
void MarkArchiveChecked() {
    CloudState().checkedArchiveOwner = ServerCall::PlayerId();
    CloudState().lastCheckTime = Time::WithMissed();
}

// Returns whether the player who is signed in now can choose the server's progress.
bool IsProgressOffered() {
    return CloudState().isProgressOffered && CloudState().checkedArchiveOwner == ServerCall::PlayerId();
}

void ShowNotice(const char* textKey, const std::string& suffix = {}) {
    BlackFlyTipSpawner::Show(Words(textKey) + suffix);
}

void SetUserOld() { // the player isn't new any more
    kHasPlayed = true;
}

void ShowNetworkError() {
    const CloudPage page{"C3"};
    UIController& windows = UIController::Instance();
    UIModel* dialog = windows.Get(WinName::GoogleCloudPopUI);
    const bool isOpen = dialog && dialog == windows.currentUI();
    if (Ref<UIViewBase> view = isOpen ? dialog->viewBase() : nullptr)
        view->Refresh(page);
    else
        windows.PopupWin(WinName::GoogleCloudPopUI, OpenFlag::Popup, page);
}

// Records for each purchase whether this account's cloud save contains it (`DeliveredOrder::Account`). If
// another account's profile replaces this one, the new profile receives only the purchases that no cloud save
// contains. The others aren't lost.
void MarkSavedOrders() {
    auto& orders = Table<DeliveredOrder>();
    const std::string accountId = ServerCall::PlayerId();
    if (CloudState().result.empty() || CloudState().checkedArchiveOwner != accountId) return;
    if (!GamePlay::Instance()->IsBind() || !orders.Where()) return;
    Guarded("reading the cloud's purchases", nullptr, [&] {
        const std::set<std::string> savedOrders = OrdersIn(CloudState().result);
        for (const auto& row : orders.tableList()) {
            const bool isSaved = savedOrders.contains(row->OrderID);
            if (isSaved == (row->Account == accountId)) continue;
            row->Account = isSaved ? accountId : "";
            orders.Update(row);
        }
    });
}

void OnUploadEnded(const SentArchive& upload) {
    if (upload.ok()) {
        CloudState().result = upload.archive;
        MarkArchiveChecked();
        MarkSavedOrders();
        if (CloudState().onUploaded) CloudState().onUploaded();
        SetUserOld();
        EventCenter::Dispatch(ConstKey::Event_RefreshSettingCloudUI);
    } else if (!upload.code.empty()) {
        ShowNotice("Save13", upload.code);
    } else {
        Log::Info("the progress isn't saved to the cloud: " + upload.message);
    }
}

void UploadPlayerFile() {
    ArchiveSender::Instance().Send(OnUploadEnded);
}

// Asks the player which progress to keep: at once if the main screen is open, or else when it opens.
void OfferProgressOnMainScreen() {
    if (IsMainScreenFree()) GoogleCloudSave::CheckNeedPop();
}

// Returns whether the server's progress looks the same as this device's, so that there is nothing to choose.
bool ServerProgressMatchesDevice() {
    if (!GamePlay::Instance()->AllInitComplete) return false; // the tables aren't open yet
    const auto localRow = Table<HunterPlayerData>().Where();
    return localRow &&
           GoogleCloudSave::GetHunterPlayerSomeDataFromJson() ==
               GoogleCloudSave::Figures{
                   std::to_string(localRow->HunterCurrency), std::to_string(localRow->HunterDiamond),
                   std::to_string(localRow->HunterScore), std::to_string(localRow->CurLockChapter)} &&
           !GoogleCloudSave::HasOtherPurchases();
}

// Shows the notice that closes the game, or an error if the upload failed. Waits for the main screen or the
// player's profile window, because closing the game during a hunt would lose the hunt.
Routine ShowUploadResult(bool isUploaded) {
    co_await Until(
        [] { return IsMainScreenFree() || UIController::Instance().IsInFront(WinName::HunterPlayerInfoUI); });
    if (isUploaded)
        UICommpont::Instance()->CloseGamePopup->Show();
    else
        ShowNetworkError();
}

// Uploads this device's progress. Signs in first if the session has ended since the other progress was found.
Routine UploadLocalProgress() {
    if (!GamePlay::Instance()->ServerLoginSuccess) co_await Signin::Instance().Renew();
    ArchiveSender::Instance().Send([](const SentArchive& upload) {
        OnUploadEnded(upload);
        if (upload.ok())
            CloudState().isProgressOffered = false;
        else
            CloudState().postponedArchive.clear(); // the main screen then asks again
        StartOnRoot(ShowUploadResult(upload.ok()));
    });
}

void CallIfUploadIsSafe(std::function<void()> onSafe);

// Signs in, then continues with `CallIfUploadIsSafe`. Needed if there was no network or no server at the
// start, or if the session has ended since.
Routine SignInBeforeUpload(std::function<void()> onSafe) {
    co_await Signin::Instance().Renew();
    if (IsProgressOffered())
        OfferProgressOnMainScreen();
    else if (GamePlay::Instance()->ServerLoginSuccess)
        CallIfUploadIsSafe(std::move(onSafe));
}

// Checks the server's archive, and calls `onSafe` if an upload wouldn't overwrite another device's progress.
void CallIfUploadIsSafe(std::function<void()> onSafe) {
    CloudSave& state = CloudState();
    // The account was deleted, and the game is about to close.
    const bool isAccountDeleted = !Table<HunterPlayerData>().Where();
    if (IsProgressOffered() || state.isRestored || isAccountDeleted) return;
    if (!GamePlay::Instance()->ServerLoginSuccess) {
        const double now = Time::WithMissed();
        if (!HUtils::isNetworking() || now < state.nextSignInTime) return;
        state.nextSignInTime = now + kSignInIntervalSeconds;
        StartOnRoot(SignInBeforeUpload(std::move(onSafe)));
        return;
    }
    if (IsArchiveChecked()) return onSafe();
    auto download = std::make_shared<FSMTree>(std::make_shared<DownLoadCloudNode>());
    download->onRunComplete = [onSafe = std::move(onSafe)] {
        if (IsProgressOffered())
            OfferProgressOnMainScreen();
        else if (IsArchiveChecked())
            onSafe();
        else if (!GamePlay::Instance()->ServerLoginSuccess)
            CallIfUploadIsSafe(onSafe); // the session has ended: signs in and tries again
    };
    download->Run();
}

} // namespace

// ---- Uploading ----

void GoogleCloudSave::UploadData2Cloud(bool automatic) {
    if (automatic) return CallIfUploadIsSafe(UploadPlayerFile);
    constexpr float kTimeout = 10; // seconds
    auto timeout = std::make_shared<Cancellable>(After(kTimeout, engine::Clock::Real, ShowNetworkError));
    ArchiveSender::Instance().Send([timeout](const SentArchive& upload) {
        OnUploadEnded(upload);
        const bool isBeforeTimeout = timeout->Pending();
        timeout->Cancel();
        if (upload.ok()) return;
        if (!upload.message.empty()) BlackFlyTipSpawner::Show(upload.message);
        if (isBeforeTimeout) ShowNetworkError();
    });
}

std::function<void()>& GoogleCloudSave::UploadData2CloudCallBack() {
    return CloudState().onUploaded;
}

bool GoogleCloudSave::IsNewUser() {
    return !kHasPlayed;
}

// ---- Progress from another device ----

bool GoogleCloudSave::IsTipCloudSave() {
    return IsProgressOffered();
}

bool GoogleCloudSave::IsChoiceDue() {
    const CloudSave& state = CloudState();
    return state.isRestored || (IsProgressOffered() && state.postponedArchive != state.result);
}

bool GoogleCloudSave::MayHaveUnseenProgress() {
    if (!GamePlay::Instance()->IsBind()) return false; // a guest plays on one device only
    return CloudState().downloadedArchiveOwner != ServerCall::PlayerId() ||
           (IsProgressOffered() && IsChoiceDue());
}

void GoogleCloudSave::CheckServerAgain() {
    CallIfUploadIsSafe([] {});
}

bool GoogleCloudSave::RestoreLostProgress() {
    OwnStamps::Forget();
    const std::string& archive = CloudState().result;
    const bool isRestored = !archive.empty() && DataMgr::Json2PlayerSql(archive, true);
    CloudState().isProgressOffered = !archive.empty() && !isRestored;
    return isRestored;
}

void GoogleCloudSave::CheckNeedPop() {
    MarkSavedOrders();
    CloudSave& state = CloudState();
    if (!IsProgressOffered() || state.postponedArchive == state.result) return;
    state.isProgressOffered = !ServerProgressMatchesDevice();
    if (state.isProgressOffered)
        PopWinCtrl::Instance().PopWinImmediately(WinName::GoogleCloudPopUI, CloudPage{"C1"});
}

void GoogleCloudSave::AskLater() {
    CloudState().postponedArchive = CloudState().result;
}

GoogleCloudSave::Figures GoogleCloudSave::GetHunterPlayerSomeDataFromJson() {
    if (CloudState().result.empty()) return {};
    Json hunterRow;
    Guarded("reading the cloud's figures", nullptr,
            [&] { hunterRow = FirstRow(CloudState().result, "HunterPlayerData"); });
    auto fieldText = [&](const char* fieldName) {
        return hunterRow.is_object() && hunterRow.contains(fieldName) ? hunterRow[fieldName].dump()
                                                                      : std::string();
    };
    return {fieldText("HunterCurrency"), fieldText("HunterDiamond"), fieldText("HunterScore"),
            fieldText("CurLockChapter")};
}

bool GoogleCloudSave::HasOtherPurchases() {
    if (CloudState().result.empty()) return false;
    auto isLocalOrder = [](const std::string& orderId) {
        return Table<DeliveredOrder>().Where([&](const auto& row) { return row.OrderID == orderId; }) !=
               nullptr;
    };
    bool hasOtherPurchases = false;
    Guarded("reading the cloud's purchases", nullptr,
            [&] { hasOtherPurchases = !std::ranges::all_of(OrdersIn(CloudState().result), isLocalOrder); });
    return hasOtherPurchases;
}

bool GoogleCloudSave::CloudData2Local() {
    CloudSave& state = CloudState();
    if (state.result.empty() || !DataMgr::Json2PlayerSql(state.result, false)) {
        ShowNotice("Save14");
        return false;
    }
    state.isProgressOffered = false;
    state.isRestored = true;
    SetUserOld();
    return true;
}

bool GoogleCloudSave::AddPurchaseToRestored(DeliveredOrder order) {
    if (!CloudState().isRestored) return false;
    auto& orders = Table<DeliveredOrder>();
    orders.Insert(order); // so that the running game ignores it if the store reports it again
    order.isDue = true;
    const Database::KeptRow dueRows[] = {std::make_shared<DeliveredOrder>(order)};
    if (Database* database = DataMgr::Instance().GetSqlConnection(orders.DbName()))
        database->Keep(TypeOf<DeliveredOrder>(), Database::Change::Insert, dueRows);
    return true;
}

void GoogleCloudSave::KeepLocal() {
    // The upload reads the file, so all changes must be in it.
    if (!Guarded("saving this device's progress", nullptr, [] { DataMgr::Instance().FlushToDisk(); }))
        return ShowNotice("Save13");
    AskLater(); // so that the main screen doesn't ask again during the upload
    CloudState().isFromPhoneCloud = false;
    SetUserOld();
    StartOnRoot(UploadLocalProgress());
}

// ---- From the phone's own cloud ----

void GoogleCloudSave::SetResultFromGoogle(bool isFromPhoneCloud) {
    CloudState().isFromPhoneCloud = isFromPhoneCloud;
    DataMgr::Instance().onRestored = [](const std::string& archive) {
        if (!CloudState().isFromPhoneCloud) return false;
        auto uploadArchive = [archive] {
            CloudState().isFromPhoneCloud = false;
            ArchiveSender::Instance().Send(archive, OnUploadEnded);
        };
        GamePlay& gamePlay = *GamePlay::Instance();
        if (gamePlay.AllInitComplete)
            uploadArchive();
        else
            gamePlay.OnGameInit.Add(uploadArchive);
        return true;
    };
}

// ---- Downloading ----

void DownLoadCloudNode::Run() {
    auto reportStage = [](const char* stage) {
        ProgressTipTools::Instance().AddProgress(std::string("Signin.DownLoadCloudNode.") + stage);
    };
    reportStage("Run");
    if (!GamePlay::Instance()->ServerLoginSuccess) return OnNodeFail();
    reportStage("GetCloud1");
    constexpr size_t kMaxBytes = 16 << 20;
    ServerCall::Get(
        ConstKey::url_Server_CloudSql, {{"id", ServerCall::PlayerId()}},
        [this, reportStage, self = shared_from_this(),
         playerAtCall = ServerCall::PlayerId()](const ServerAnswer& answer) {
            reportStage(answer.ok ? "GetCloud2" : "GetCloud3");
            // Another player has signed in meanwhile, and this isn't their progress.
            if (playerAtCall != ServerCall::PlayerId()) return OnNodeFail();
            const Json content = answer.data.is_object() ? answer.data.value("content", Json()) : Json();
            const bool isAnswerValid = answer.ok && content.is_string();
            if (!isAnswerValid)
                Log::Info("the cloud save can't be downloaded: " + answer.message + " " + answer.code);
            if (answer.code == "-1") GamePlay::Instance()->ResetLoginAllInfo();
            if (isAnswerValid) CloudState().downloadedArchiveOwner = playerAtCall;
            const std::string packedArchive = isAnswerValid ? content.get<std::string>() : "";
            const bool isArchiveLoaded = !packedArchive.empty() && LoadArchive(packedArchive);
            const bool isArchiveMissing = isAnswerValid && packedArchive.empty();
            // This player has no archive. The one in `result` may be another player's.
            if (isArchiveMissing) CloudState().result.clear(), CloudState().isProgressOffered = false;
            // An archive that can't be read doesn't count as checked, so that no automatic upload overwrites
            // it. Another version of the game may be able to read it.
            if (isArchiveLoaded || isArchiveMissing) MarkArchiveChecked();
            if (isArchiveLoaded)
                OnNodeSuccess();
            else
                OnNodeFail();
        },
        {.seconds = 10, .bytes = kMaxBytes});
}

bool DownLoadCloudNode::LoadArchive(const std::string& packedArchive) {
    std::string archive, timeStamp;
    bool isVersionReadable = true;
    const bool isArchiveValid = Guarded("reading the cloud's progress", nullptr, [&] {
        archive = CompressTools::DecompressString(packedArchive);
        isVersionReadable = CheckCloudPlayerVersion(archive);
        timeStamp = StampOf(archive);
    });
    if (!isArchiveValid || archive.empty()) {
        if (!std::exchange(CloudState().isDamageReported, true)) ShowNotice("Save14");
        return false;
    }
    if (!isVersionReadable) {
        if (Ref<UICommpont> dialogs = UICommpont::Instance()) dialogs->OpenCantDown();
        return false;
    }
    CloudSave& state = CloudState();
    state.result = archive;
    if (!DataMgr::HasPlayerFile()) return DataMgr::Json2PlayerSql(archive, true);
    state.isProgressOffered =
        !timeStamp.empty() && !OwnStamps::Has(timeStamp) && !ServerProgressMatchesDevice();
    return true;
}

} // namespace game
