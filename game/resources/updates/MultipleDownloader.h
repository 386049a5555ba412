// Fetches every file of some categories, or those of a list, that isn't here yet: one after another, or all
// at once. It takes one of the manager's places.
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
    explicit MultipleDownloader(const std::string& category, const std::vector<std::string>& further = {});

    std::string Category; // the first one, by which the manager knows the group
    std::string SubCategory;
    std::vector<DownloaderError> errorDownloaders;

    // Takes up what a category lacks, and tells how many bytes that are.
    int64_t InitDownloadList(const std::string& category);
    int64_t AddDownloadList(const std::string& category) { return InitDownloadList(category); }
    MultipleDownloader& SetParallel(bool parallel);

    int64_t NowLength() const override { return nowLength; }
    void SetNowLength(int64_t bytes) override { nowLength = bytes; }
    int64_t TotalLength() const override { return totalLength; } // what lacked when the group was made
    void SetTotalLength(int64_t bytes) override { totalLength = bytes; }
    float progress() const { return Fraction(nowLength, totalLength); } // may pass 1: old parts count, too

    DownloadBase& Start() override;
    Routine DownloadCoroutine(std::shared_ptr<DownloadBase> self) override;
    void Dispose() override;

    // Each failure, with all of them so far; and a member that goes on after a break.
    Event<MultipleDownloader&, const std::vector<DownloaderError>&> OnMultipleDownloadError;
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

    bool HasEnded() const { return hasBegun_ && downloadCount == 0; } // with all, or with what could be had

  protected:
    Event<DownloadBase&>& Started() override { return OnMultipleDownloadStart; }
    Event<int64_t, float>& Progress() override { return OnMultipleDownloading; }
    Event<DownloadBase&>& Completed() override { return OnMultipleDownloadComplete; }
    Event<DownloadBase&>& Stopped() override { return OnMultipleDownloadStop; }
    int64_t Want(const DownloadInfo& info); // the bytes that it lacks

    std::vector<DownloadInfo> downloadInfoList;
    size_t downloadCount = 0; // those that are still to come
    int64_t totalLength = 0, nowLength = 0;

  private:
    void OnGameUpdate();
    void OnMemberComplete(DownloadBase& member);
    void OnMemberError(Downloader& member, const std::string& error);
    void OnMemberResume(DownloadBase&) { OnMultipleDownloadResume.Raise(); }
    void OneLess();

    Event<DownloadBase&> OnMultipleDownloadStart, OnMultipleDownloadStop, OnMultipleDownloadComplete;
    Event<int64_t, float> OnMultipleDownloading;
    std::vector<std::shared_ptr<Downloader>> downloadingList;
    bool isParallel = false, hasBegun_ = false;
};

// The files of a list. One that is there isn't looked at again.
class CustomMutipleDownloader : public MultipleDownloader {
  public:
    explicit CustomMutipleDownloader(const std::string& category) : MultipleDownloader(category) {}
    CustomMutipleDownloader(const std::string& key, const std::vector<DownloadParam>& files);
    int64_t InitDownloadList(const std::vector<DownloadParam>& files);
};

} // namespace game
