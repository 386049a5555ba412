#include "game/account/cloud/GoogleCloudSave.h"

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Timers.h"
#include "engine/services/Preferences.h"
#include "game/account/AccountEvents.h"
#include "game/account/cloud/ArchiveSender.h"
#include "game/account/cloud/Archives.h"
#include "game/core/ConstKey.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/ProgressTipTools.h"
#include "game/data/CompressTools.h"
#include "game/data/DataMgr.h"
#include "game/online/http/ServerCall.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/windows/PopWinCtrl.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"

namespace game {

namespace {

struct CloudSave {
    std::string result;      // the archive that the server has, as far as this run knows
    std::string comparedFor; // the player whose archive was looked at in this run
    bool isOffered = false;  // it is another device's
    bool isTaken = false;    // it lies in the place of the player's file, and the game must end
    bool fromGoogle = false;
};

CloudSave& State() {
    return Runtime::Current().Part<CloudSave>();
}

void ShowText(const char* key, const std::string& behind = {}) {
    BlackFlyTipSpawner::Show(Words(key) + behind);
}

void SetUserOld() {
    Preferences().SetInt(ConstKey::IsNewUser, 1);
}

void ShowNetworkError() {
    const WinArgs page{std::string("C3")};
    UIController& windows = UIController::Instance();
    UIModel* dialog = windows.Get(WinName::GoogleCloudPopUI);
    const bool isOpen = dialog && dialog == windows.currentUI();
    if (Ref<UIViewBase> view = isOpen ? dialog->viewBase() : nullptr)
        view->Refresh(page);
    else
        windows.PopupWin(WinName::GoogleCloudPopUI, OpenFlag::Popup, page);
}

void OnSent(const SentArchive& sent) {
    if (sent.ok()) {
        State().result = sent.text;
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

// A session can begin without a look at the server's archive, which may be another device's. Then it comes
// first: an upload would write over it.
void UploadIfOurs() {
    if (State().isOffered || State().isTaken || !GamePlay::Instance()->ServerLoginSuccess) return;
    if (State().comparedFor == ServerCall::PlayerId()) return Upload();
    auto look = std::make_shared<FSMTree>(std::make_shared<DownLoadCloudNode>());
    look->onRunComplete = [] {
        if (State().comparedFor == ServerCall::PlayerId() && !State().isOffered) Upload();
    };
    look->Run();
}

} // namespace

// ---- Up ----

void GoogleCloudSave::UploadData2Cloud(bool automatic) {
    if (automatic) return UploadIfOurs();
    constexpr float kPatience = 10; // seconds
    auto late = std::make_shared<Cancellable>(After(kPatience, engine::Clock::Real, ShowNetworkError));
    ArchiveSender::Instance().Send([late](const SentArchive& sent) {
        OnSent(sent);
        const bool isWaiting = late->Pending();
        late->Cancel();
        if (sent.ok()) return;
        if (!sent.message.empty()) BlackFlyTipSpawner::Show(sent.message);
        if (isWaiting) ShowNetworkError();
    });
}

bool GoogleCloudSave::IsNewUser() {
    return Preferences().Int(ConstKey::IsNewUser) == 0;
}

// ---- The offer ----

bool GoogleCloudSave::IsTipCloudSave() {
    return State().isOffered;
}

void GoogleCloudSave::BeginAnew() {
    OwnStamps::Forget();
    State().isOffered = !State().result.empty();
}

void GoogleCloudSave::CheckNeedPop() {
    if (State().isOffered)
        PopWinCtrl::Instance().PopWinImmediately(WinName::GoogleCloudPopUI, {std::string("C1")});
}

GoogleCloudSave::Figures GoogleCloudSave::GetHunterPlayerSomeDataFromJson() {
    Json hunter;
    Guarded("reading the cloud's figures", nullptr,
            [&] { hunter = FirstRow(State().result, "HunterPlayerData"); });
    auto figure = [&](const char* name) {
        return hunter.is_object() && hunter.contains(name) ? hunter[name].dump() : std::string();
    };
    return {figure("HunterCurrency"), figure("HunterDiamond"), figure("HunterScore"),
            figure("CurLockChapter")};
}

bool GoogleCloudSave::CloudData2Local() {
    CloudSave& state = State();
    if (state.result.empty() || !DataMgr::Json2PlayerSql(state.result, false)) {
        ShowText("Save14");
        return false;
    }
    state.isOffered = false;
    state.isTaken = true;
    SetUserOld();
    return true;
}

void GoogleCloudSave::KeepLocal() {
    State().isOffered = State().fromGoogle = false;
    SetUserOld();
    ArchiveSender::Instance().Send([](const SentArchive& sent) {
        OnSent(sent);
        if (Ref<UICommpont> root = UICommpont::Instance()) root->CloseGamePopup->Show();
    });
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

// ---- Down ----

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
        [this, mark, kept = shared_from_this()](const ServerAnswer& answer) {
            mark(answer.ok ? "GetCloud2" : "GetCloud3");
            const Json content = answer.data.is_object() ? answer.data.value("content", Json()) : Json();
            const bool isSound = answer.ok && content.is_string();
            if (!isSound)
                Log::Info("the cloud's progress didn't come: " + answer.message + " " + answer.code);
            if (answer.code == "-1") GamePlay::Instance()->ResetLoginAllInfo();
            if (isSound) State().comparedFor = ServerCall::PlayerId();
            if (isSound && Take(content.get<std::string>()))
                OnNodeSuccess();
            else
                OnNodeFail();
        },
        {.seconds = 10, .bytes = kLongest});
}

bool DownLoadCloudNode::Take(const std::string& content) {
    if (content.empty()) return false; // nothing was ever saved
    std::string archive, stamp;
    bool isReadable = true;
    const bool isSound = Guarded("reading the cloud's progress", nullptr, [&] {
        archive = CompressTools::DecompressString(content);
        stamp = StampOf(archive);
        isReadable = CheckCloudPlayerVersion(archive);
    });
    if (!isSound || archive.empty()) return false;
    if (!isReadable) {
        if (Ref<UICommpont> ui = UICommpont::Instance()) ui->OpenCantDown();
        return false;
    }
    CloudSave& state = State();
    state.result = archive;
    if (!DataMgr::HasPlayerFile()) return DataMgr::Json2PlayerSql(archive, true);
    if (stamp.empty() || OwnStamps::Has(stamp))
        state.isOffered = false;
    else
        state.isOffered = true;
    return true;
}

} // namespace game
