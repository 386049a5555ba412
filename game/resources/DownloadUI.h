// How far a download is, in megabytes and with a bar. When nothing arrives for a while, an error text takes
// their place until it goes on.
#pragma once

#include "engine/assets/Assets.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Timers.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

class DownloadUI : public engine::Component {
  public:
    Ref<Text> now, total, errorText;
    Ref<Image> progress;
    Ref<SceneObject> progressTextGO; // what the error text takes the place of

    // Shows this download instead of the last one. One that has all files already hides the view.
    void SetDownloader(std::shared_ptr<AssetDownload> downloader);

    // The error text comes two seconds after the first `true`, unless a `false` comes before.
    void ShowDownloadError(bool show);

    void OnDestroyed() override { Forget(); }

    REFLECT(DownloadUI, Component, now, total, errorText, progress, progressTextGO)

  private:
    void Forget();
    void ShowBytes();
    void OnDownloadProgress(AssetDownload& download);
    void OnStartDownloadFile(const std::string& file);
    void OnDownloadOver(AssetDownload& download);
    void OnDownloadError(const std::string& file, const std::string& what);
    static Routine GetDownloadSpeed(Ref<DownloadUI> view);

    std::shared_ptr<AssetDownload> download_;
    RoutineHandle speedWatch_;
    Cancellable errorTimer_;
    bool willShowError_ = false;
};

} // namespace game
