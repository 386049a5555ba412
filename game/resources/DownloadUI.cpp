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
constexpr float kStalled = 5;                     // KB or less in that time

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
    ShowBytes();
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

void DownloadUI::ShowBytes() {
    now->text = Megabytes(download_->CurrentBytes());
    total->text = Megabytes(download_->TotalBytes());
    progress->fill =
        static_cast<float>(download_->CurrentBytes()) / static_cast<float>(download_->TotalBytes());
}

// ---- What the download tells ----

void DownloadUI::OnDownloadProgress(AssetDownload&) {
    ShowBytes();
    GameDebug::Log("下载进度", progress->fill);
    ShowDownloadError(false);
}

void DownloadUI::OnStartDownloadFile(const std::string& file) {
    GameDebug::Log("下载进度", file);
    ShowDownloadError(true); // unless some of it arrives soon
}

void DownloadUI::OnDownloadError(const std::string& file, const std::string& what) {
    GameDebug::Log("下载进度", file, what);
    ShowDownloadError(true);
}

void DownloadUI::OnDownloadOver(AssetDownload& download) {
    GameDebug::Log("下载进度", static_cast<int>(download.State()));
    if (download.State() == Status::Succeeded) object->SetActive(false); // else it is tried again
}

// ---- Standstill ----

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

// Runs on the root object: a hidden view must not lose its watch.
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
