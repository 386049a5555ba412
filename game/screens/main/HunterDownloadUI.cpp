// Shows the progress of a download that a hunt needs, and calls the caller back when it is complete. If the
// player leaves with the back key, the download continues, but there is no callback.
#include "engine/assets/Assets.h"
#include "game/core/GameDebug.h"
#include "game/resources/DownloadUI.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"
#include "game/world/HunterServer.h"

namespace game {
namespace {

class HunterDownloadUI : public UIViewBase {
  public:
    Ref<DownloadUI> downloadUI;

    void Refresh(const WinArgs& args) override; // `args[0]`: an optional callback
    void OnCloseStart() override;
    void OnPhysicalBack() override;

    REFLECT(HunterDownloadUI, UIViewBase, downloadUI)

  private:
    void OnDownloadComplete(AssetDownload&);
    void StopListening();

    Action callBack; // called when the download is complete
};

REGISTER_COMPONENT(HunterDownloadUI)

void HunterDownloadUI::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    GameDebug::Log("HunterDownloadUI Refresh");
    callBack = args.Callback(0);
    HunterServer& server = HunterServer::Instance();
    const bool isDownloadNeeded = server.CheckNeedDownload();
    downloadUI->SetDownloader(server.resourceDownloaderOperation);
    server.resourceDownloaderOperation->onDone.Add(this, &HunterDownloadUI::OnDownloadComplete);
    // The download may have ended while the window was opening.
    if (!isDownloadNeeded) OnDownloadComplete(*server.resourceDownloaderOperation);
}

void HunterDownloadUI::OnDownloadComplete(AssetDownload&) {
    if (HunterServer::Instance().CheckNeedDownload()) return; // it failed and is retried
    StopListening();
    UIController::Instance().Back();
    if (const Action onDownloaded = std::exchange(callBack, nullptr)) onDownloaded();
}

void HunterDownloadUI::StopListening() {
    if (const auto& download = HunterServer::Instance().resourceDownloaderOperation)
        download->onDone.Remove(this, &HunterDownloadUI::OnDownloadComplete);
}

void HunterDownloadUI::OnCloseStart() {
    UIViewBase::OnCloseStart();
    GameDebug::Log("HunterDownloadUI OnCloseStart");
    StopListening();
}

void HunterDownloadUI::OnPhysicalBack() {
    StopListening();
    UIController::Instance().Back();
}

} // namespace
} // namespace game
