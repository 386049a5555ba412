// Downloads all missing files of some categories or of a list, one after the other or in parallel.
// `DownloadMgr` counts the group as one download.
#pragma once

#include <vector>

#include "game/core/CoroutineMgr.h"
#include "game/resources/updates/Downloader.h"

namespace game {

enum class DownloadErrorCode { Timeout };

struct DownloaderError {
    std::shared_ptr<Downloader> downloader;
    std::string error;
    DownloadErrorCode errorCode{};
};

class MultipleDownloader : public DownloadBase {
  public:
    MultipleDownloader() = default;
    explicit MultipleDownloader(const std::string& category,
                                const std::vector<std::string>& furtherCategories = {});

    std::string Category; // the first category; also the group's key in the manager
    std::string SubCategory;
    std::vector<DownloaderError> errorDownloaders;

    // Adds the missing files of a category. Returns their size in bytes.
    int64_t InitDownloadList(const std::string& category);
    int64_t AddDownloadList(const std::string& category) { return InitDownloadList(category); }
    MultipleDownloader& SetParallel(bool parallel);

    int64_t NowLength() const override { return nowLength; }
    void SetNowLength(int64_t bytes) override { nowLength = bytes; }
    // Bytes that were missing when the group was created.
    int64_t TotalLength() const override { return totalLength; }
    void SetTotalLength(int64_t bytes) override { totalLength = bytes; }
    // Can exceed 1, because `nowLength` includes earlier partial downloads.
    float progress() const { return Fraction(nowLength, totalLength); }

    DownloadBase& Start() override;
    Routine DownloadCoroutine(std::shared_ptr<DownloadBase> self) override;
    void Dispose() override;

    // Raised when a file fails, and at the end if any file has failed. Passes all failures so far.
    Event<MultipleDownloader&, const std::vector<DownloaderError>&> OnMultipleDownloadError;
    // Raised when a file continues after an interruption.
    Event<> OnMultipleDownloadResume;
    template <class... H>
    MultipleDownloader& AddMultipleDownloadErrorCallBack(H&&... handler) {
        OnMultipleDownloadError.Add(std::forward<H>(handler)...);
        return *this;
    }
    template <class... H>
    MultipleDownloader& RemoveMultipleDownloadErrorCallBack(H&&... handler) {
        OnMultipleDownloadError.Remove(std::forward<H>(handler)...);
        return *this;
    }
    template <class... H>
    MultipleDownloader& AddMultipleDownloadResumeCallBack(H&&... handler) {
        OnMultipleDownloadResume.Add(std::forward<H>(handler)...);
        return *this;
    }
    template <class... H>
    MultipleDownloader& RemoveMultipleDownloadResumeCallBack(H&&... handler) {
        OnMultipleDownloadResume.Remove(std::forward<H>(handler)...);
        return *this;
    }

    // Whether all files have arrived or failed.
    bool HasEnded() const { return hasBegun_ && downloadCount == 0; }

  protected:
    Event<DownloadBase&>& StartEvent() override { return OnMultipleDownloadStart; }
    Event<int64_t, float>& ProgressEvent() override { return OnMultipleDownloading; }
    Event<DownloadBase&>& CompleteEvent() override { return OnMultipleDownloadComplete; }
    Event<DownloadBase&>& StopEvent() override { return OnMultipleDownloadStop; }
    int64_t AddFile(const DownloadInfo& info); // adds a file; returns how many bytes of it are missing

    std::vector<DownloadInfo> downloadInfoList;
    size_t downloadCount = 0;               // files that are neither complete nor failed
    int64_t totalLength = 0, nowLength = 0; // bytes: missing at the start, and received so far

  private:
    void OnGameUpdate();
    void OnFileComplete(DownloadBase& fileDownload);
    void OnFileError(Downloader& fileDownload, const std::string& error);
    void OnFileResume(DownloadBase&) { OnMultipleDownloadResume.Raise(); }
    void OnFileEnded();

    Event<DownloadBase&> OnMultipleDownloadStart, OnMultipleDownloadStop, OnMultipleDownloadComplete;
    Event<int64_t, float> OnMultipleDownloading; // bytes received so far, and their fraction of the total
    std::vector<std::shared_ptr<Downloader>> downloadingList; // also those that have ended
    bool isParallel = false, hasBegun_ = false;
};

// Downloads the files of a list. An existing file counts as complete, whatever its length.
class CustomMutipleDownloader : public MultipleDownloader {
  public:
    explicit CustomMutipleDownloader(const std::string& category) : MultipleDownloader(category) {}
    CustomMutipleDownloader(const std::string& groupKey, const std::vector<DownloadParam>& files);
    int64_t InitDownloadList(const std::vector<DownloadParam>& files);
};

} // namespace game
