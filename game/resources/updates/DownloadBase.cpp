#include "game/resources/updates/DownloadBase.h"

#include "game/core/CoroutineMgr.h"
#include "game/core/GameDebug.h"
#include "game/resources/HUtils.h"

namespace game {

DownloadBase::DownloadBase(const DownloadInfo& info) : DownloadBase(info.assetName, info.url, info.savePath) {
    downloadInfo = info;
}

DownloadBase::DownloadBase(const std::string& asset, const std::string& address, const std::string& folder)
    : assetName(asset), url(address), savePath(HUtils::DataPathWithOutPlatform() + folder) {
    GameDebug::Log("下载资源 资源路径为", folder);
    HUtils::CreateDirectory(savePath + "/");
}

float DownloadBase::Fraction(int64_t receivedBytes, int64_t totalBytes) {
    return totalBytes > 0 ? static_cast<float>(receivedBytes) / static_cast<float>(totalBytes) : 0;
}

void DownloadBase::RunDownload() {
    auto gm = GM::Instance();
    auto* routines = gm ? gm->GetMgr<CoroutineMgr>() : nullptr;
    if (routines) routines->CreatCoroutine(DownloadCoroutine(shared_from_this()), CoroutinePriority::Queue);
}

DownloadBase& DownloadBase::Start() {
    StartEvent().Raise(*this);
    RunDownload();
    return *this;
}

void DownloadBase::Restart() {
    IsRestart = true;
    RunDownload();
}

Routine DownloadBase::DownloadCoroutine(std::shared_ptr<DownloadBase>) {
    co_await NextFrame();
}

DownloadBase& DownloadBase::Stop() {
    const auto self = shared_from_this();
    StopEvent().Raise(*this);
    Dispose();
    return *this;
}

void DownloadBase::Dispose() {
    isDisposed_ = true;
    OnDownloadStart.Clear();
    OnDownloading.Clear();
    OnDownloadComplete.Clear();
    OnDownloadStop.Clear();
}

} // namespace game
