#include "game/resources/DownloadUI.h"

#include <fmt/format.h>

#include "engine/scene/SceneObject.h"
#include "game/core/GameDebug.h"
#include "game/core/Singleton.h"

namespace game {

REGISTER_COMPONENT(DownloadUI)

namespace {

using Status = AssetDownload::Status;

constexpr float kErrorAfter = 2, kWatchEvery = 3; // seconds
constexpr float kStalled = 5; // KB; a download that receives at most this between two checks is stalled

std::string Megabytes(int64_t bytes) {
    return fmt::format("{:.2f}", static_cast<float>(bytes) / 1024 / 1024);
}

} // namespace

void DownloadUI::SetDownloader(std::shared_ptr<AssetDownload> downloader) {
    Forget();
    download_ = std::move(downloader);
    GameDebug::Log("下载进度", download_->FileCount(), static_cast<int>(download_->State()));
    object->SetActive(download_->State() != Status::Succeeded);
    if (download_->State() == Status::Succeeded) return;

    download_->onProgress = [this](AssetDownload& download) { OnDownloadProgress(download); };
    download_->onFile = [this](const std::string& file) { OnStartDownloadFile(file); };
    download_->onError = [this](const std::string& file, const std::string& what) {
        OnDownloadError(file, what);
    };
    download_->onDone.Add(this, &DownloadUI::OnDownloadOver);
    ShowBytes(download_->CurrentBytes(), download_->TotalBytes());
    ShowDownloadError(false);
    speedWatch_ = StartOnRoot(GetDownloadSpeed(this));
}

void DownloadUI::Forget() {
    speedWatch_.Stop();
    errorTimer_.Cancel();
    if (!download_) return;
    download_->onProgress = nullptr;
    download_->onFile = nullptr;
    download_->onError = nullptr;
    download_->onDone.Remove(this, &DownloadUI::OnDownloadOver);
    download_ = nullptr;
}

void DownloadUI::OnDestroyed() {
    Forget();
    ForgetDownloader();
    ForgetItem();
}

void DownloadUI::ShowBytes(int64_t bytes, int64_t of) {
    now->text = Megabytes(bytes);
    total->text = Megabytes(of);
    progress->fill = DownloadBase::Fraction(bytes, of);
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

void DownloadUI::OnDownloadError(const std::string& file, const std::string& what) {
    GameDebug::Log("下载进度", file, what);
    ShowDownloadError(true);
}

void DownloadUI::OnDownloadOver(AssetDownload& download) {
    GameDebug::Log("下载进度", static_cast<int>(download.State()));
    // After an error, the download is repeated.
    if (download.State() == Status::Succeeded) object->SetActive(false);
}

// ---- A download of `DownloadMgr` ----

void DownloadUI::SetDownloader(std::shared_ptr<DownloadBase> downloader, std::function<void()> callback) {
    ForgetDownloader();
    callbacks_ = {std::move(callback)};
    speedWatch_.Stop();
    downloader_ = std::move(downloader);
    object->SetActive(bool(downloader_));
    if (!downloader_) return;
    ShowBytes(0, downloader_->TotalLength());
    now->text = "0";
    downloader_->AddDownloadCompleteCallBack(this, &DownloadUI::OnComplete);
    downloader_->AddDownloadingCallBack(this, &DownloadUI::OnDownloading);
}

void DownloadUI::ForgetDownloader() {
    if (!downloader_) return;
    downloader_->RemoveDownloadCompleteCallBack(this, &DownloadUI::OnComplete);
    downloader_->RemoveDownloadingCallBack(this, &DownloadUI::OnDownloading);
    downloader_ = nullptr;
}

void DownloadUI::OnDownloading(int64_t bytes, float) {
    if (!downloader_) return;
    if (progressTextGO->ActiveSelf()) ShowBytes(downloader_->NowLength(), downloader_->TotalLength());
    if (bytes != std::exchange(lastLength_, bytes)) ShowDownloadError(false);
}

void DownloadUI::OnComplete(DownloadBase&) {
    ForgetDownloader();
    End();
}

// ---- A file of an update ----

void DownloadUI::SetDownloadItem(std::shared_ptr<HttpDownloadItem> download, std::function<void()> callback) {
    ShowDownloadError(false);
    object->SetActive(true);
    if (!download) return;
    ForgetItem();
    callbacks_.push_back(std::move(callback));
    item_ = std::move(download);
    item_->onDownloadStart.Add(this, &DownloadUI::OnItemStart);
    item_->onDownloading.Add(this, &DownloadUI::OnItemDownloading);
    item_->onDownloadFaild.Add(this, &DownloadUI::SetError);
    item_->onDownloadSuccess.Add(this, &DownloadUI::OnItemComplete);
}

void DownloadUI::ForgetItem() {
    if (!item_) return;
    item_->onDownloadStart.Remove(this, &DownloadUI::OnItemStart);
    item_->onDownloading.Remove(this, &DownloadUI::OnItemDownloading);
    item_->onDownloadFaild.Remove(this, &DownloadUI::SetError);
    item_->onDownloadSuccess.Remove(this, &DownloadUI::OnItemComplete);
    item_ = nullptr;
}

void DownloadUI::OnItemStart(DownloadItem& download) {
    total->text = Megabytes(download.GetLength());
}

void DownloadUI::OnItemDownloading(DownloadItem& download) {
    if (progressTextGO->ActiveSelf()) ShowBytes(download.GetCurrentLength(), download.GetLength());
}

void DownloadUI::SetError(const std::string& what) {
    GameDebug::LogError("error:" + what);
    ShowDownloadError(true);
}

void DownloadUI::OnItemComplete(DownloadItem&) {
    ForgetItem();
    End();
}

void DownloadUI::End() {
    now->text = "0";
    progress->fill = 0;
    ShowDownloadError(false);
    object->SetActive(false);
    for (const auto& callback : std::exchange(callbacks_, {}))
        if (callback) callback();
}

// ---- Stalled downloads ----

void DownloadUI::ShowDownloadError(bool show) {
    if (show && willShowError_) return;
    willShowError_ = show;
    auto change = [this](bool error) {
        progressTextGO->SetActive(!error);
        errorText->object->SetActive(error);
    };
    if (show) {
        errorTimer_ = After(kErrorAfter, engine::Clock::Real, [change] { change(true); });
    } else {
        errorTimer_.Cancel();
        change(false);
    }
}

// Runs on the root object, because a hidden view would stop it.
Routine DownloadUI::GetDownloadSpeed(Ref<DownloadUI> view) {
    while (view && view->download_->State() != Status::Succeeded) {
        int64_t before = view->download_->CurrentBytes();
        co_await RealSeconds(kWatchEvery);
        if (!view) co_return;
        float gained = static_cast<float>(view->download_->CurrentBytes() - before) / 1024;
        view->ShowDownloadError(gained <= kStalled);
    }
}

} // namespace game
