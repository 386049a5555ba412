#include "game/spare/resources/CombineDownloader.h"

#include <algorithm>

#include "game/core/GameDebug.h"

namespace game {

CombineDownloader::CombineDownloader(std::vector<std::shared_ptr<DownloadBase>> downloads)
    : downloadsList(std::move(downloads)) {
    std::erase(downloadsList, nullptr);
    for (const auto& download : downloadsList) {
        SetTotalLength(TotalLength() + download->TotalLength());
        download->AddDownloadCompleteCallBack(this, &CombineDownloader::OnMemberComplete);
        download->AddDownloadingCallBack(this, &CombineDownloader::OnMemberProgress);
    }
    GameDebug::Log("资源包大小", TotalLength());
}

CombineDownloader::~CombineDownloader() {
    for (const auto& download : downloadsList) {
        download->RemoveDownloadCompleteCallBack(this, &CombineDownloader::OnMemberComplete);
        download->RemoveDownloadingCallBack(this, &CombineDownloader::OnMemberProgress);
    }
}

void CombineDownloader::OnMemberProgress(int64_t, float) {
    int64_t bytes = 0;
    for (const auto& each : downloadsList) bytes += each->NowLength();
    SetNowLength(bytes);
    OnDownloading.Raise(bytes, Fraction(bytes, TotalLength()));
}

void CombineDownloader::OnMemberComplete(DownloadBase&) {
    const bool isComplete =
        std::ranges::all_of(downloadsList, [](const auto& each) { return each->IsComplete; });
    if (isComplete) OnDownloadComplete.Raise(*this);
}

} // namespace game
