// Script steps that download content from a server.
#include <chrono>
#include <thread>

#include "engine/assets/Assets.h"
#include "engine/frame/Time.h"
#include "game/core/WinName.h"
#include "game/resources/HConstant.h"
#include "game/resources/HUtils.h"
#include "game/resources/ResMgr.h"
#include "game/resources/updates/ResHotUpdate.h"
#include "game/spare/resources/GameLauncher.h"
#include "game/ui/notices/DownloadPopUI.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;
using namespace game;

namespace proving {

namespace {

// Waits while `isBusy` returns true, at most 60 seconds. In real time, because downloads don't speed up with
// the game.
Routine WaitWhile(const Script::Step& step, std::function<bool()> isBusy) {
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (isBusy()) {
        if (std::chrono::steady_clock::now() > deadline)
            throw ScriptError(step.where + ": the download doesn't end");
        if (Time::simulated) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        co_await NextFrame();
    }
}

Routine DownloadTaggedFiles(Program&, const Script::Step& step) {
    co_await EndBattleAndTutorial(step);
    const RoutineHandle manifestUpdate = StartOnRoot(ResHotUpdate::UpdatePackageManifest());
    co_await WaitWhile(step, [manifestUpdate] { return manifestUpdate.Running(); });

    const auto download = AssetKit::ResMgr::Instance().DownloaderByTags({step.name});
    if (download->FileCount() == 0)
        throw ScriptError(step.where + ": the server has nothing with this tag that isn't here");
    UIController& windows = UIController::Instance();
    windows.PopupWin(WinName::DownloadPopUI);
    co_await Script::KeepTrying(step, [&windows] {
        return windows.GetView<DownloadPopUI>(WinName::DownloadPopUI) ? "" : "its window doesn't open";
    });
    windows.GetView<DownloadPopUI>(WinName::DownloadPopUI)->downloadUI->SetDownloader(download);
    download->Begin();
    co_await WaitWhile(step, [download] { return download->State() != AssetDownload::Status::Succeeded; });
    windows.CloseWin(WinName::DownloadPopUI);
}

Routine UpdateContent(Program&, const Script::Step& step) {
    co_await EndBattleAndTutorial(step);
    // Without a stored version, the launcher would only store one, and not look for updates.
    if (HUtils::IsFirstRunGame()) HUtils::SetLocalGameVersion(HConstant::Game_Default_Version);
    GameLauncher launcher;
    std::string error = "the server has nothing newer for version " + HUtils::GetLocalGameVersion();
    launcher.OnUpdateStart.Add([&error] { error.clear(); });
    launcher.OnUpdateFaild.Add([&error](const std::string& message) { error = message; });
    const AsyncLoadProcess contentUpdate = launcher.Init();
    co_await WaitWhile(step, [contentUpdate] { return contentUpdate.IsBusy(); });
    if (!error.empty()) throw ScriptError(step.where + ": " + error);
}

[[maybe_unused]] const bool areDownloadStepsRegistered =
    Script::Register("fetch", 0, DownloadTaggedFiles) &&
    Script::Register("update", Script::kNoArguments, UpdateContent);

} // namespace

} // namespace proving
