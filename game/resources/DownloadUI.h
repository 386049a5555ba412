// How far a download is, in megabytes and with a bar. When nothing arrives for a while, an error text takes
// their place until it goes on.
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

class DownloadUI : public engine::Component {
  public:
    Ref<Text> now, total, errorText;
    Ref<Image> progress;
    Ref<SceneObject> progressTextGO; // what the error text takes the place of

    // Shows this download instead of the last one. One that has all files already hides the view.
    void SetDownloader(std::shared_ptr<AssetDownload> downloader);

    // The same for a download of the manager, or a file of an update. None hides the view, or leaves it
    // empty. The callbacks are called when all is there: the first form forgets those of before, the second
    // adds to them.
    void SetDownloader(std::shared_ptr<DownloadBase> downloader, std::function<void()> callback);
    void SetDownloadItem(std::shared_ptr<HttpDownloadItem> download, std::function<void()> callback);

    // The error text comes two seconds after the first `true`, unless a `false` comes before.
    void ShowDownloadError(bool show);

    void OnDestroyed() override;

    REFLECT(DownloadUI, Component, now, total, errorText, progress, progressTextGO)

  private:
    void Forget();
    void ForgetDownloader();
    void ForgetItem();
    void ShowBytes(int64_t bytes, int64_t of);
    void OnDownloadProgress(AssetDownload& download);
    void OnStartDownloadFile(const std::string& file);
    void OnDownloadOver(AssetDownload& download);
    void OnDownloadError(const std::string& file, const std::string& what);
    static Routine GetDownloadSpeed(Ref<DownloadUI> view);

    void OnDownloading(int64_t bytes, float);
    void OnComplete(DownloadBase&);
    void OnItemStart(DownloadItem& download);
    void OnItemDownloading(DownloadItem& download);
    void SetError(const std::string& what);
    void OnItemComplete(DownloadItem&);
    void End(); // all is there

    std::shared_ptr<AssetDownload> download_;
    std::shared_ptr<DownloadBase> downloader_;
    std::shared_ptr<HttpDownloadItem> item_;
    std::vector<std::function<void()>> callbacks_;
    int64_t lastLength_ = 0;
    RoutineHandle speedWatch_;
    Cancellable errorTimer_;
    bool willShowError_ = false;
};

} // namespace game
