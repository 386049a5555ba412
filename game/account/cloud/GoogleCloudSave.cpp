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
    std::string result;        // the server's archive, as last seen in this run
    std::string checkedPlayer; // the player whose archive was last checked
    double checkedAt = 0;      // time of the last check (`Time::WithMissed`)
    std::string arrivedFor;    // the player whose archive has arrived, even if it can't be read
    bool isOffered = false;    // for `checkedPlayer` only; read it with `IsOffered`
    std::string postponed;     // the archive for which the player has postponed the choice
    bool isRestored = false;   // `result` has replaced the player's file, and the game must be closed
    bool fromGoogle = false;
    // The player was told that the server's archive is damaged. As long as it is, automatic uploads wait.
    bool isToldUnreadable = false;
    // Earliest time of the next sign-in. Limits the requests to a server that is down.
    double nextSignIn = 0;
    std::function<void()> onUploaded;
};

CloudSave& State() {
    return Runtime::Current().Part<CloudSave>();
}

// For how many seconds a check is valid. Another device may upload newer progress at any time, but several
// uploads in a row need only one check.
constexpr double kCheckSeconds = 10;
constexpr double kSignInSeconds = 30;

bool IsChecked() {
    const CloudSave& state = State();
    return state.checkedPlayer == ServerCall::PlayerId() &&
           Time::WithMissed() - state.checkedAt < kCheckSeconds;
}
void NoteChecked() {
    State().checkedPlayer = ServerCall::PlayerId();
    State().checkedAt = Time::WithMissed();
}

// Returns whether the player who is signed in now can choose the server's progress.
bool IsOffered() {
    return State().isOffered && State().checkedPlayer == ServerCall::PlayerId();
}

void ShowText(const char* key, const std::string& behind = {}) {
    BlackFlyTipSpawner::Show(Words(key) + behind);
}

void SetUserOld() {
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
    const std::string account = ServerCall::PlayerId();
    if (State().result.empty() || State().checkedPlayer != account) return;
    if (!GamePlay::Instance()->IsBind() || !orders.Where()) return;
    Guarded("reading the cloud's purchases", nullptr, [&] {
        const std::set<std::string> kept = OrdersIn(State().result);
        for (const auto& row : orders.tableList()) {
            const bool isKept = kept.contains(row->OrderID);
            if (isKept == (row->Account == account)) continue;
            row->Account = isKept ? account : "";
            orders.Update(row);
        }
    });
}

void OnSent(const SentArchive& sent) {
    if (sent.ok()) {
        State().result = sent.text;
        NoteChecked();
        MarkSavedOrders();
        if (State().onUploaded) State().onUploaded();
        SetUserOld();
        EventCenter::Dispatch(ConstKey::Event_RefreshSettingCloudUI);
    } else if (!sent.code.empty()) {
        ShowText("Save13", sent.code);
    } else {
        Log::Info("the progress isn't saved to the cloud: " + sent.message);
    }
}

void Upload() {
    ArchiveSender::Instance().Send(OnSent);
}

// Asks the player which progress to keep: at once if the main screen is open, or else when it opens.
void AskOnMainScreen() {
    if (IsMainScreenFree()) GoogleCloudSave::CheckNeedPop();
}

// Returns whether the server's progress looks the same as this device's, so that there is nothing to choose.
bool LooksLikeLocal() {
    if (!GamePlay::Instance()->AllInitComplete) return false; // the tables aren't open yet
    const auto here = Table<HunterPlayerData>().Where();
    return here &&
           GoogleCloudSave::GetHunterPlayerSomeDataFromJson() ==
               GoogleCloudSave::Figures{
                   std::to_string(here->HunterCurrency), std::to_string(here->HunterDiamond),
                   std::to_string(here->HunterScore), std::to_string(here->CurLockChapter)} &&
           !GoogleCloudSave::HasOtherPurchases();
}

// Shows the notice that closes the game, or an error if the upload failed. Waits for the main screen or the
// player's profile window, because closing the game during a hunt would lose the hunt.
Routine ShowUploadResult(bool isKept) {
    co_await Until(
        [] { return IsMainScreenFree() || UIController::Instance().IsInFront(WinName::HunterPlayerInfoUI); });
    if (isKept)
        UICommpont::Instance()->CloseGamePopup->Show();
    else
        ShowNetworkError();
}

// Uploads this device's progress. Signs in first if the session has ended since the other progress was found.
Routine UploadLocal() {
    if (!GamePlay::Instance()->ServerLoginSuccess) co_await Signin::Instance().Renew();
    ArchiveSender::Instance().Send([](const SentArchive& sent) {
        OnSent(sent);
        if (sent.ok())
            State().isOffered = false;
        else
            State().postponed.clear(); // the main screen then asks again
        StartOnRoot(ShowUploadResult(sent.ok()));
    });
}

void IfSafeToUpload(std::function<void()> then);

// Signs in, then continues with `IfSafeToUpload`. Needed if there was no network or no server at the start,
// or if the session has ended since.
Routine SignInFirst(std::function<void()> then) {
    co_await Signin::Instance().Renew();
    if (IsOffered())
        AskOnMainScreen();
    else if (GamePlay::Instance()->ServerLoginSuccess)
        IfSafeToUpload(std::move(then));
}

// Checks the server's archive, and calls `then` if an upload wouldn't overwrite another device's progress.
void IfSafeToUpload(std::function<void()> then) {
    CloudSave& state = State();
    // The account was deleted, and the game is about to close.
    const bool isDeleted = !Table<HunterPlayerData>().Where();
    if (IsOffered() || state.isRestored || isDeleted) return;
    if (!GamePlay::Instance()->ServerLoginSuccess) {
        const double now = Time::WithMissed();
        if (!HUtils::isNetworking() || now < state.nextSignIn) return;
        state.nextSignIn = now + kSignInSeconds;
        StartOnRoot(SignInFirst(std::move(then)));
        return;
    }
    if (IsChecked()) return then();
    auto download = std::make_shared<FSMTree>(std::make_shared<DownLoadCloudNode>());
    download->onRunComplete = [then = std::move(then)] {
        if (IsOffered())
            AskOnMainScreen();
        else if (IsChecked())
            then();
        else if (!GamePlay::Instance()->ServerLoginSuccess)
            IfSafeToUpload(then); // the session has ended: signs in and tries again
    };
    download->Run();
}

} // namespace

// ---- Uploading ----

void GoogleCloudSave::UploadData2Cloud(bool automatic) {
    if (automatic) return IfSafeToUpload(Upload);
    constexpr float kTimeout = 10; // seconds
    auto timeout = std::make_shared<Cancellable>(After(kTimeout, engine::Clock::Real, ShowNetworkError));
    ArchiveSender::Instance().Send([timeout](const SentArchive& sent) {
        OnSent(sent);
        const bool isWaiting = timeout->Pending();
        timeout->Cancel();
        if (sent.ok()) return;
        if (!sent.message.empty()) BlackFlyTipSpawner::Show(sent.message);
        if (isWaiting) ShowNetworkError();
    });
}

std::function<void()>& GoogleCloudSave::UploadData2CloudCallBack() {
    return State().onUploaded;
}

bool GoogleCloudSave::IsNewUser() {
    return !kHasPlayed;
}

// ---- Progress from another device ----

bool GoogleCloudSave::IsTipCloudSave() {
    return IsOffered();
}

bool GoogleCloudSave::IsChoiceDue() {
    const CloudSave& state = State();
    return state.isRestored || (IsOffered() && state.postponed != state.result);
}

bool GoogleCloudSave::MayHaveUnseenProgress() {
    if (!GamePlay::Instance()->IsBind()) return false; // a guest plays on one device only
    return State().arrivedFor != ServerCall::PlayerId() || (IsOffered() && IsChoiceDue());
}

void GoogleCloudSave::CheckServerAgain() {
    IfSafeToUpload([] {});
}

bool GoogleCloudSave::RestoreLostProgress() {
    OwnStamps::Forget();
    const std::string& archive = State().result;
    const bool isBack = !archive.empty() && DataMgr::Json2PlayerSql(archive, true);
    State().isOffered = !archive.empty() && !isBack;
    return isBack;
}

void GoogleCloudSave::CheckNeedPop() {
    MarkSavedOrders();
    CloudSave& state = State();
    if (!IsOffered() || state.postponed == state.result) return;
    state.isOffered = !LooksLikeLocal();
    if (state.isOffered) PopWinCtrl::Instance().PopWinImmediately(WinName::GoogleCloudPopUI, CloudPage{"C1"});
}

void GoogleCloudSave::AskLater() {
    State().postponed = State().result;
}

GoogleCloudSave::Figures GoogleCloudSave::GetHunterPlayerSomeDataFromJson() {
    if (State().result.empty()) return {};
    Json hunter;
    Guarded("reading the cloud's figures", nullptr,
            [&] { hunter = FirstRow(State().result, "HunterPlayerData"); });
    auto figure = [&](const char* name) {
        return hunter.is_object() && hunter.contains(name) ? hunter[name].dump() : std::string();
    };
    return {figure("HunterCurrency"), figure("HunterDiamond"), figure("HunterScore"),
            figure("CurLockChapter")};
}

bool GoogleCloudSave::HasOtherPurchases() {
    if (State().result.empty()) return false;
    auto isHere = [](const std::string& order) {
        return Table<DeliveredOrder>().Where([&](const auto& row) { return row.OrderID == order; }) !=
               nullptr;
    };
    bool hasOthers = false;
    Guarded("reading the cloud's purchases", nullptr,
            [&] { hasOthers = !std::ranges::all_of(OrdersIn(State().result), isHere); });
    return hasOthers;
}

bool GoogleCloudSave::CloudData2Local() {
    CloudSave& state = State();
    if (state.result.empty() || !DataMgr::Json2PlayerSql(state.result, false)) {
        ShowText("Save14");
        return false;
    }
    state.isOffered = false;
    state.isRestored = true;
    SetUserOld();
    return true;
}

bool GoogleCloudSave::AddPurchaseToRestored(DeliveredOrder order) {
    if (!State().isRestored) return false;
    auto& orders = Table<DeliveredOrder>();
    orders.Insert(order); // so that the running game ignores it if the store reports it again
    order.isDue = true;
    const Database::KeptRow due[] = {std::make_shared<DeliveredOrder>(order)};
    if (Database* next = DataMgr::Instance().GetSqlConnection(orders.DbName()))
        next->Keep(TypeOf<DeliveredOrder>(), Database::Change::Insert, due);
    return true;
}

void GoogleCloudSave::KeepLocal() {
    // The upload reads the file, so all changes must be in it.
    if (!Guarded("saving this device's progress", nullptr, [] { DataMgr::Instance().FlushToDisk(); }))
        return ShowText("Save13");
    AskLater(); // so that the main screen doesn't ask again during the upload
    State().fromGoogle = false;
    SetUserOld();
    StartOnRoot(UploadLocal());
}

// ---- From the phone's own cloud ----

void GoogleCloudSave::SetResultFromGoogle(bool value) {
    State().fromGoogle = value;
    DataMgr::Instance().onRestored = [](const std::string& archive) {
        if (!State().fromGoogle) return false;
        auto upload = [archive] {
            State().fromGoogle = false;
            ArchiveSender::Instance().Send(archive, OnSent);
        };
        GamePlay& root = *GamePlay::Instance();
        if (root.AllInitComplete)
            upload();
        else
            root.OnGameInit.Add(upload);
        return true;
    };
}

// ---- Downloading ----

void DownLoadCloudNode::Run() {
    auto mark = [](const char* stage) {
        ProgressTipTools::Instance().AddProgress(std::string("Signin.DownLoadCloudNode.") + stage);
    };
    mark("Run");
    if (!GamePlay::Instance()->ServerLoginSuccess) return OnNodeFail();
    mark("GetCloud1");
    constexpr size_t kLongest = 16 << 20;
    ServerCall::Get(
        ConstKey::url_Server_CloudSql, {{"id", ServerCall::PlayerId()}},
        [this, mark, kept = shared_from_this(), asked = ServerCall::PlayerId()](const ServerAnswer& answer) {
            mark(answer.ok ? "GetCloud2" : "GetCloud3");
            // Another player has signed in meanwhile, and this isn't their progress.
            if (asked != ServerCall::PlayerId()) return OnNodeFail();
            const Json content = answer.data.is_object() ? answer.data.value("content", Json()) : Json();
            const bool isSound = answer.ok && content.is_string();
            if (!isSound)
                Log::Info("the cloud save can't be downloaded: " + answer.message + " " + answer.code);
            if (answer.code == "-1") GamePlay::Instance()->ResetLoginAllInfo();
            if (isSound) State().arrivedFor = asked;
            const std::string archive = isSound ? content.get<std::string>() : "";
            const bool isRead = !archive.empty() && Take(archive);
            const bool isNone = isSound && archive.empty();
            // This player has no archive. The one in `result` may be another player's.
            if (isNone) State().result.clear(), State().isOffered = false;
            // An archive that can't be read doesn't count as checked, so that no automatic upload overwrites
            // it. Another version of the game may be able to read it.
            if (isRead || isNone) NoteChecked();
            if (isRead)
                OnNodeSuccess();
            else
                OnNodeFail();
        },
        {.seconds = 10, .bytes = kLongest});
}

bool DownLoadCloudNode::Take(const std::string& content) {
    std::string archive, stamp;
    bool isReadable = true;
    const bool isSound = Guarded("reading the cloud's progress", nullptr, [&] {
        archive = CompressTools::DecompressString(content);
        isReadable = CheckCloudPlayerVersion(archive);
        stamp = StampOf(archive);
    });
    if (!isSound || archive.empty()) {
        if (!std::exchange(State().isToldUnreadable, true)) ShowText("Save14");
        return false;
    }
    if (!isReadable) {
        if (Ref<UICommpont> ui = UICommpont::Instance()) ui->OpenCantDown();
        return false;
    }
    CloudSave& state = State();
    state.result = archive;
    if (!DataMgr::HasPlayerFile()) return DataMgr::Json2PlayerSql(archive, true);
    state.isOffered = !stamp.empty() && !OwnStamps::Has(stamp) && !LooksLikeLocal();
    return true;
}

} // namespace game
