#include "game/spare/resources/CombineDownloader.h"

#include <algorithm>

#include "game/core/GameDebug.h"

namespace game {

CombineDownloader::CombineDownloader(std::vector<std::shared_ptr<DownloadBase>> downloads)
    : downloadsList(std::move(downloads)) {
    std::erase(downloadsList, nullptr);
    for (const auto& download : downloadsList) {
        SetTotalLength(TotalLength() + download->TotalLength());
        download->AddDownloadCompleteCallBack(this, &CombineDownloader::ReportIfAllComplete);
        download->AddDownloadingCallBack(this, &CombineDownloader::ReportTotalProgress);
    }
    GameDebug::Log("资源包大小", TotalLength());
}

CombineDownloader::~CombineDownloader() {
    for (const auto& download : downloadsList) {
        download->RemoveDownloadCompleteCallBack(this, &CombineDownloader::ReportIfAllComplete);
        download->RemoveDownloadingCallBack(this, &CombineDownloader::ReportTotalProgress);
    }
}

void CombineDownloader::ReportTotalProgress(int64_t, float) {
    int64_t receivedBytes = 0;
    for (const auto& each : downloadsList) receivedBytes += each->NowLength();
    SetNowLength(receivedBytes);
    OnDownloading.Raise(receivedBytes, Fraction(receivedBytes, TotalLength()));
}

void CombineDownloader::ReportIfAllComplete(DownloadBase&) {
    const bool isComplete =
        std::ranges::all_of(downloadsList, [](const auto& each) { return each->IsComplete; });
    if (isComplete) OnDownloadComplete.Raise(*this);
}

} // namespace game
