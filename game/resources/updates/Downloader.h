// Downloads one file, and resumes interrupted transfers. Downloads the file again if its MD5 differs from
// `DownloadInfo::md5`. Gives up after ten failures.
#pragma once

#include "game/resources/updates/DownloadBase.h"

namespace engine {
class WebCall;
}

namespace game {

class Downloader : public DownloadBase {
  public:
    explicit Downloader(const DownloadInfo& info);
    Downloader(const std::string& asset, const std::string& address, const std::string& folder)
        : DownloadBase(asset, address, folder) {}

    Routine DownloadCoroutine(std::shared_ptr<DownloadBase> self) override;
    void Dispose() override; // also cancels the transfer

  private:
    Routine RestartDownloadCoroutine(std::shared_ptr<DownloadBase> self);
    void HandleFailure(const std::string& error);

    std::shared_ptr<WebCall> webRequest_;
    int failureCount_ = 0;
};

} // namespace game
