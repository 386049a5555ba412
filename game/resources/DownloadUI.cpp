#include "game/resources/DownloadUI.h"

#include <fmt/format.h>

#include "engine/scene/SceneObject.h"
#include "game/core/GameDebug.h"
#include "game/core/Singleton.h"

namespace game {

REGISTER_COMPONENT(DownloadUI)

namespace {

using Status = AssetDownload::Status;

constexpr float kErrorDelay = 2, kSpeedCheckInterval = 3; // seconds
// A download that receives at most this between two checks is stalled.
constexpr float kMaxStalledKilobytes = 5;

std::string MegabytesText(int64_t bytes) {
    return fmt::format("{:.2f}", static_cast<float>(bytes) / 1024 / 1024);
}

} // namespace

void DownloadUI::SetDownloader(std::shared_ptr<AssetDownload> downloader) {
    ForgetAssetDownload();
    assetDownload_ = std::move(downloader);
    GameDebug::Log("下载进度", assetDownload_->FileCount(), static_cast<int>(assetDownload_->State()));
    object->SetActive(assetDownload_->State() != Status::Succeeded);
    if (assetDownload_->State() == Status::Succeeded) return;

    assetDownload_->onProgress = [this](AssetDownload& download) { OnDownloadProgress(download); };
    assetDownload_->onFile = [this](const std::string& file) { OnStartDownloadFile(file); };
    assetDownload_->onError = [this](const std::string& file, const std::string& error) {
        OnDownloadError(file, error);
    };
    assetDownload_->onDone.Add(this, &DownloadUI::OnDownloadOver);
    ShowBytes(assetDownload_->CurrentBytes(), assetDownload_->TotalBytes());
    ShowDownloadError(false);
    speedCheckRoutine_ = StartOnRoot(GetDownloadSpeed(this));
}

void DownloadUI::ForgetAssetDownload() {
    speedCheckRoutine_.Stop();
    errorTimer_.Cancel();
    if (!assetDownload_) return;
    assetDownload_->onProgress = nullptr;
    assetDownload_->onFile = nullptr;
    assetDownload_->onError = nullptr;
    assetDownload_->onDone.Remove(this, &DownloadUI::OnDownloadOver);
    assetDownload_ = nullptr;
}

void DownloadUI::OnDestroyed() {
    ForgetAssetDownload();
    ForgetManagerDownload();
    ForgetDownloadItem();
}

void DownloadUI::ShowBytes(int64_t receivedBytes, int64_t totalBytes) {
    now->text = MegabytesText(receivedBytes);
    total->text = MegabytesText(totalBytes);
    progress->fill = DownloadBase::Fraction(receivedBytes, totalBytes);
}

// ---- Events of a package download ----

void DownloadUI::OnDownloadProgress(AssetDownload& download) {
    ShowBytes(download.CurrentBytes(), download.TotalBytes());
    GameDebug::Log("下载进度", progress->fill);
    ShowDownloadError(false);
}

void DownloadUI::OnStartDownloadFile(const std::string& file) {
    GameDebug::Log("下载进度", file);
    ShowDownloadError(true); // appears only if no data arrives for a while
}

void DownloadUI::OnDownloadError(const std::string& file, const std::string& error) {
    GameDebug::Log("下载进度", file, error);
    ShowDownloadError(true);
}

void DownloadUI::OnDownloadOver(AssetDownload& download) {
    GameDebug::Log("下载进度", static_cast<int>(download.State()));
    // After an error, the download is repeated.
    if (download.State() == Status::Succeeded) object->SetActive(false);
}

// ---- A download of `DownloadMgr` ----

void DownloadUI::SetDownloader(std::shared_ptr<DownloadBase> downloader, std::function<void()> onComplete) {
    ForgetManagerDownload();
    completeCallbacks_ = {std::move(onComplete)};
    speedCheckRoutine_.Stop();
    managerDownload_ = std::move(downloader);
    object->SetActive(bool(managerDownload_));
    if (!managerDownload_) return;
    ShowBytes(0, managerDownload_->TotalLength());
    now->text = "0";
    managerDownload_->AddDownloadCompleteCallBack(this, &DownloadUI::OnComplete);
    managerDownload_->AddDownloadingCallBack(this, &DownloadUI::OnDownloading);
}

void DownloadUI::ForgetManagerDownload() {
    if (!managerDownload_) return;
    managerDownload_->RemoveDownloadCompleteCallBack(this, &DownloadUI::OnComplete);
    managerDownload_->RemoveDownloadingCallBack(this, &DownloadUI::OnDownloading);
    managerDownload_ = nullptr;
}

void DownloadUI::OnDownloading(int64_t receivedBytes, float) {
    if (!managerDownload_) return;
    if (progressTextGO->ActiveSelf())
        ShowBytes(managerDownload_->NowLength(), managerDownload_->TotalLength());
    if (receivedBytes != std::exchange(previousReceivedBytes_, receivedBytes)) ShowDownloadError(false);
}

void DownloadUI::OnComplete(DownloadBase&) {
    ForgetManagerDownload();
    FinishDownload();
}

// ---- A file of an update ----

void DownloadUI::SetDownloadItem(std::shared_ptr<HttpDownloadItem> download,
                                 std::function<void()> onComplete) {
    ShowDownloadError(false);
    object->SetActive(true);
    if (!download) return;
    ForgetDownloadItem();
    completeCallbacks_.push_back(std::move(onComplete));
    downloadItem_ = std::move(download);
    downloadItem_->onDownloadStart.Add(this, &DownloadUI::OnItemStart);
    downloadItem_->onDownloading.Add(this, &DownloadUI::OnItemDownloading);
    downloadItem_->onDownloadFaild.Add(this, &DownloadUI::SetError);
    downloadItem_->onDownloadSuccess.Add(this, &DownloadUI::OnItemComplete);
}

void DownloadUI::ForgetDownloadItem() {
    if (!downloadItem_) return;
    downloadItem_->onDownloadStart.Remove(this, &DownloadUI::OnItemStart);
    downloadItem_->onDownloading.Remove(this, &DownloadUI::OnItemDownloading);
    downloadItem_->onDownloadFaild.Remove(this, &DownloadUI::SetError);
    downloadItem_->onDownloadSuccess.Remove(this, &DownloadUI::OnItemComplete);
    downloadItem_ = nullptr;
}

void DownloadUI::OnItemStart(DownloadItem& download) {
    total->text = MegabytesText(download.GetLength());
}

void DownloadUI::OnItemDownloading(DownloadItem& download) {
    if (progressTextGO->ActiveSelf()) ShowBytes(download.GetCurrentLength(), download.GetLength());
}

void DownloadUI::SetError(const std::string& error) {
    GameDebug::LogError("error:" + error);
    ShowDownloadError(true);
}

void DownloadUI::OnItemComplete(DownloadItem&) {
    ForgetDownloadItem();
    FinishDownload();
}

void DownloadUI::FinishDownload() {
    now->text = "0";
    progress->fill = 0;
    ShowDownloadError(false);
    object->SetActive(false);
    for (const auto& callback : std::exchange(completeCallbacks_, {}))
        if (callback) callback();
}

// ---- Stalled downloads ----

void DownloadUI::ShowDownloadError(bool show) {
    if (show && isErrorPendingOrShown_) return;
    isErrorPendingOrShown_ = show;
    auto setErrorVisible = [this](bool isVisible) {
        progressTextGO->SetActive(!isVisible);
        errorText->object->SetActive(isVisible);
    };
    if (show) {
        errorTimer_ = After(kErrorDelay, engine::Clock::Real, [setErrorVisible] { setErrorVisible(true); });
    } else {
        errorTimer_.Cancel();
        setErrorVisible(false);
    }
}

// Runs on the root object, because a hidden view would stop it.
Routine DownloadUI::GetDownloadSpeed(Ref<DownloadUI> view) {
    while (view && view->assetDownload_->State() != Status::Succeeded) {
        int64_t bytesBefore = view->assetDownload_->CurrentBytes();
        co_await RealSeconds(kSpeedCheckInterval);
        if (!view) co_return;
        float receivedKilobytes =
            static_cast<float>(view->assetDownload_->CurrentBytes() - bytesBefore) / 1024;
        view->ShowDownloadError(receivedKilobytes <= kMaxStalledKilobytes);
    }
}

} // namespace game
