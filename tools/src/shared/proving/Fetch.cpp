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
Routine Wait(const Script::Step& step, std::function<bool()> isBusy) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (isBusy()) {
        if (std::chrono::steady_clock::now() > end)
            throw ScriptError(step.where + ": the download doesn't end");
        if (Time::simulated) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        co_await NextFrame();
    }
}

Routine Fetch(Program&, const Script::Step& step) {
    co_await Arrive(step);
    const RoutineHandle update = StartOnRoot(ResHotUpdate::UpdatePackageManifest());
    co_await Wait(step, [update] { return update.Running(); });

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
    co_await Wait(step, [download] { return download->State() != AssetDownload::Status::Succeeded; });
    windows.CloseWin(WinName::DownloadPopUI);
}

Routine Update(Program&, const Script::Step& step) {
    co_await Arrive(step);
    // Without a stored version, the launcher would only store one, and not look for updates.
    if (HUtils::IsFirstRunGame()) HUtils::SetLocalGameVersion(HConstant::Game_Default_Version);
    GameLauncher launcher;
    std::string fault = "the server has nothing newer for version " + HUtils::GetLocalGameVersion();
    launcher.OnUpdateStart.Add([&fault] { fault.clear(); });
    launcher.OnUpdateFaild.Add([&fault](const std::string& what) { fault = what; });
    const AsyncLoadProcess launch = launcher.Init();
    co_await Wait(step, [launch] { return launch.IsBusy(); });
    if (!fault.empty()) throw ScriptError(step.where + ": " + fault);
}

[[maybe_unused]] const bool knowsFetch =
    Script::Register("fetch", 0, Fetch) && Script::Register("update", Script::kNoArguments, Update);

} // namespace

} // namespace proving
