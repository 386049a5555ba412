#include "game/resources/updates/Downloader.h"

#include "engine/services/Web.h"
#include "game/core/CoroutineMgr.h"
#include "game/core/Util.h"
#include "game/resources/HUtils.h"
#include "game/resources/LowerCase.h"
#include "game/resources/updates/DownloadFileHandler.h"
#include "game/resources/updates/DownloadMgr.h"

namespace game {

namespace {
constexpr int kMaxFailures = 10;
constexpr float kRetryDelay = 1; // seconds between two attempts
} // namespace

Downloader::Downloader(const DownloadInfo& info) : DownloadBase(info) {
    SetTotalLength(Util::ToLong(info.length));
}

Routine Downloader::DownloadCoroutine(std::shared_ptr<DownloadBase>) {
    if (!HUtils::isNetworking()) co_await Until(HUtils::isNetworking);
    if (isDisposed_) co_return;
    const std::string name = url.substr(url.rfind('/') + 1);
    DownloadFileHandler handler(savePath, name);
    WebOptions options{.safely = true};
    if (!downloadInfo.length.empty()) options.length = TotalLength();
    if (DownloadMgr::NeedJudgeAsset && !downloadInfo.md5.empty()) {
        options.digest = "MD5 " + LowerCase(downloadInfo.md5);
    }
    const auto request = webRequest_ = Web::Download(url, handler.pathName, {}, options);
    if (IsRestart && handler.NowLength > 0) OnDownloadResume.Raise(*this);
    while (request->IsBusy()) {
        co_await NextFrame();
        if (isDisposed_) co_return;
        if (request->BytesWhole() > 0) handler.ReceiveContentLength(request->BytesWhole());
        handler.ReceiveData(request->BytesDone());
        SetNowLength(handler.NowLength);
        OnDownloading.Raise(handler.NowLength, handler.DownloadProgress());
    }
    if (isDisposed_) co_return;
    webRequest_ = nullptr;
    std::string error = request->Answer().ok ? handler.CompleteContent() : request->Answer().error;
    if (!error.empty()) co_return HandleFailure(error);
    if (TotalLength() > 0) SetNowLength(TotalLength());
    IsComplete = true;
    OnDownloadComplete.Raise(*this);
    Dispose();
}

void Downloader::HandleFailure(const std::string& error) {
    if (++failureCount_ < kMaxFailures) {
        IsRestart = true;
        GM::Instance()->GetMgr<CoroutineMgr>()->CreatCoroutine(RestartDownloadCoroutine(shared_from_this()),
                                                               CoroutinePriority::Queue);
        return;
    }
    IsError = true;
    OnDownloadError.Raise(*this, error);
    Dispose();
}

Routine Downloader::RestartDownloadCoroutine(std::shared_ptr<DownloadBase>) {
    co_await RealSeconds(kRetryDelay);
    if (!isDisposed_) RunDownload();
}

void Downloader::Dispose() {
    DownloadBase::Dispose();
    if (webRequest_) webRequest_->Cancel();
    webRequest_ = nullptr;
}

} // namespace game
