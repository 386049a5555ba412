#include "game/spare/resources/CombineDownloader.h"

#include <algorithm>

#include "game/core/GameDebug.h"

namespace game {

CombineDownloader::CombineDownloader(std::vector<std::shared_ptr<DownloadBase>> downloads)
    : downloadsList(std::move(downloads)) {
    std::erase(downloadsList, nullptr);
    for (const auto& each : downloadsList) {
        SetTotalLength(TotalLength() + each->TotalLength());
        each->AddDownloadCompleteCallBack(this, &CombineDownloader::OnMemberComplete);
        each->AddDownloadingCallBack(this, &CombineDownloader::OnMember);
    }
    GameDebug::Log("资源包大小", TotalLength());
}

CombineDownloader::~CombineDownloader() {
    for (const auto& each : downloadsList) {
        each->RemoveDownloadCompleteCallBack(this, &CombineDownloader::OnMemberComplete);
        each->RemoveDownloadingCallBack(this, &CombineDownloader::OnMember);
    }
}

void CombineDownloader::OnMember(int64_t, float) {
    int64_t bytes = 0;
    for (const auto& each : downloadsList) bytes += each->NowLength();
    SetNowLength(bytes);
    OnDownloading.Raise(bytes, Fraction(bytes, TotalLength()));
}

void CombineDownloader::OnMemberComplete(DownloadBase&) {
    const bool all = std::ranges::all_of(downloadsList, [](const auto& each) { return each->IsComplete; });
    if (all) OnDownloadComplete.Raise(*this);
}

} // namespace game
