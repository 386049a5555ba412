// Shows the progress of a download in megabytes and as a bar. If nothing arrives for a while, shows an error
// text instead, until the download continues.
#pragma once

#include "engine/assets/Assets.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Timers.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"
#include "game/resources/updates/DownloadBase.h"
#include "game/resources/updates/DownloadItem.h"

namespace game {

class DownloadUI : public Component {
  public:
    Ref<Text> now, total, errorText; // `now`, `total`: received and total megabytes
    Ref<Image> progress;
    Ref<SceneObject> progressTextGO; // the progress texts, hidden while the error text is shown

    // Shows this download instead of the previous one. Hides the view if the download is already complete.
    void SetDownloader(std::shared_ptr<AssetDownload> downloader);

    // Shows a download of `DownloadMgr`, and calls `onComplete` when it is complete. Drops the callbacks of
    // earlier downloads. Null hides the view.
    void SetDownloader(std::shared_ptr<DownloadBase> downloader, std::function<void()> onComplete);
    // Shows the download of one file of an update. When it is complete, calls `onComplete` and all earlier
    // callbacks that weren't called yet. Null only shows the view.
    void SetDownloadItem(std::shared_ptr<HttpDownloadItem> download, std::function<void()> onComplete);

    // The error text appears two seconds after the first call with `true`, unless `false` is passed before.
    void ShowDownloadError(bool show);

    void OnDestroyed() override;

    REFLECT(DownloadUI, Component, now, total, errorText, progress, progressTextGO)

  private:
    void ForgetAssetDownload();
    void ForgetManagerDownload();
    void ForgetDownloadItem();
    void ShowBytes(int64_t receivedBytes, int64_t totalBytes);
    void OnDownloadProgress(AssetDownload& download);
    void OnStartDownloadFile(const std::string& file);
    void OnDownloadOver(AssetDownload& download);
    void OnDownloadError(const std::string& file, const std::string& error);
    static Routine GetDownloadSpeed(Ref<DownloadUI> view); // shows an error while the download is stalled

    void OnDownloading(int64_t receivedBytes, float);
    void OnComplete(DownloadBase&);
    void OnItemStart(DownloadItem& download);
    void OnItemDownloading(DownloadItem& download);
    void SetError(const std::string& error); // logs the error and shows the error text
    void OnItemComplete(DownloadItem&);
    void FinishDownload(); // hides the view, and calls the callbacks that wait for the download

    std::shared_ptr<AssetDownload> assetDownload_;
    std::shared_ptr<DownloadBase> managerDownload_;
    std::shared_ptr<HttpDownloadItem> downloadItem_;
    std::vector<std::function<void()>> completeCallbacks_;
    int64_t previousReceivedBytes_ = 0;
    RoutineHandle speedCheckRoutine_;
    Cancellable errorTimer_;
    bool isErrorPendingOrShown_ = false;
};

} // namespace game
