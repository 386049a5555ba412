// Base class of all downloads of `DownloadMgr`. Reports the progress in its fields and through callbacks.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

#include "engine/base/Event.h"
#include "engine/frame/Routine.h"
#include "game/core/Common.h"
#include "game/resources/updates/DownloadInfo.h"

namespace game {

class Downloader;

class DownloadBase : public std::enable_shared_from_this<DownloadBase> {
  public:
    DownloadBase() = default;
    explicit DownloadBase(const DownloadInfo& info);
    DownloadBase(const std::string& asset, const std::string& address, const std::string& folder);
    virtual ~DownloadBase() = default;
    DownloadBase(const DownloadBase&) = delete;

    std::string assetName, url;
    std::string savePath; // the folder for the file
    std::string filePath, fileName;
    bool IsComplete = false; // everything has arrived and is valid
    bool IsError = false;    // a file couldn't be downloaded
    bool IsRestart = false;  // continues an interrupted download
    int64_t ErrorCode = 0;
    DownloadInfo downloadInfo;

    virtual int64_t NowLength() const { return receivedBytes_; }
    virtual void SetNowLength(int64_t bytes) { receivedBytes_ = bytes; }
    virtual int64_t TotalLength() const { return totalBytes_; }
    virtual void SetTotalLength(int64_t bytes) { totalBytes_ = bytes; }
    int64_t GetNowLength() const { return NowLength(); }
    static float Fraction(int64_t receivedBytes, int64_t totalBytes); // 0 if `totalBytes` is 0

    virtual DownloadBase& Start();
    virtual void Restart();
    virtual Routine DownloadCoroutine(std::shared_ptr<DownloadBase> self);
    DownloadBase& Stop();   // keeps the partial file, so that the download can be resumed
    virtual void Dispose(); // also removes all callbacks

    // The arguments are a function, or an object and its method, as for `Event::Add`. Only the second kind
    // can be removed again.
    template <class... H>
    DownloadBase& AddDownloadStartCallBack(H&&... handler) {
        return AddHandler(StartEvent(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& AddDownloadingCallBack(H&&... handler) { // bytes so far; their share of the total
        return AddHandler(ProgressEvent(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& AddDownloadCompleteCallBack(H&&... handler) {
        return AddHandler(CompleteEvent(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& AddDownloadStopCallBack(H&&... handler) {
        return AddHandler(StopEvent(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& AddDownloadResumeCallBack(H&&... handler) { // an interrupted download continues
        return AddHandler(OnDownloadResume, std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& AddDownloadErrorCallBack(H&&... handler) { // the download has failed for good
        return AddHandler(OnDownloadError, std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& RemoveDownloadStartCallBack(H&&... handler) {
        return RemoveHandler(StartEvent(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& RemoveDownloadingCallBack(H&&... handler) {
        return RemoveHandler(ProgressEvent(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& RemoveDownloadCompleteCallBack(H&&... handler) {
        return RemoveHandler(CompleteEvent(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& RemoveDownloadStopCallBack(H&&... handler) {
        return RemoveHandler(StopEvent(), std::forward<H>(handler)...);
    }

  protected:
    Event<DownloadBase&> OnDownloadStart, OnDownloadComplete, OnDownloadStop, OnDownloadResume;
    Event<int64_t, float> OnDownloading;
    Event<Downloader&, const std::string&> OnDownloadError;

    // The events to which callbacks are added. `MultipleDownloader` has its own.
    virtual Event<DownloadBase&>& StartEvent() { return OnDownloadStart; }
    virtual Event<int64_t, float>& ProgressEvent() { return OnDownloading; }
    virtual Event<DownloadBase&>& CompleteEvent() { return OnDownloadComplete; }
    virtual Event<DownloadBase&>& StopEvent() { return OnDownloadStop; }
    void RunDownload(); // runs `DownloadCoroutine` in `CoroutineMgr`

    bool isDisposed_ = false;

  private:
    template <class E, class... H>
    DownloadBase& AddHandler(E& event, H&&... handler) {
        event.Add(std::forward<H>(handler)...);
        return *this;
    }
    template <class E, class... H>
    DownloadBase& RemoveHandler(E& event, H&&... handler) {
        event.Remove(std::forward<H>(handler)...);
        return *this;
    }

    int64_t receivedBytes_ = 0, totalBytes_ = 0;
};

} // namespace game
