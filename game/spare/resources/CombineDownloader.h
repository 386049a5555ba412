// Reports the progress of several downloads as if they were one. Doesn't start them.
#pragma once

#include <vector>

#include "game/resources/updates/DownloadBase.h"

namespace game {

class CombineDownloader : public DownloadBase {
  public:
    explicit CombineDownloader(std::vector<std::shared_ptr<DownloadBase>> downloads); // ignores null
    template <class... D>
    explicit CombineDownloader(std::shared_ptr<DownloadBase> firstDownload,
                               std::shared_ptr<D>... otherDownloads)
        : CombineDownloader(std::vector<std::shared_ptr<DownloadBase>>{firstDownload, otherDownloads...}) {}
    ~CombineDownloader() override;

  private:
    void ReportTotalProgress(int64_t, float);
    void ReportIfAllComplete(DownloadBase&);

    std::vector<std::shared_ptr<DownloadBase>> downloadsList;
};

} // namespace game
