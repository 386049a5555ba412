// A download that can be watched, by its callbacks or frame by frame. DownloadMgr makes and starts them.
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
    std::string savePath; // the folder it goes to
    std::string filePath, fileName;
    bool IsComplete = false; // all is there, and right
    bool IsError = false;    // something can't be had
    bool IsRestart = false;
    int64_t ErrorCode = 0;
    DownloadInfo downloadInfo;

    virtual int64_t NowLength() const { return nowLength_; }
    virtual void SetNowLength(int64_t bytes) { nowLength_ = bytes; }
    virtual int64_t TotalLength() const { return totalLength_; }
    virtual void SetTotalLength(int64_t bytes) { totalLength_ = bytes; }
    int64_t GetNowLength() const { return NowLength(); }
    static float Fraction(int64_t bytes, int64_t of); // 0 of nothing

    virtual DownloadBase& Start();
    virtual void Restart();
    virtual Routine DownloadCoroutine(std::shared_ptr<DownloadBase> self);
    DownloadBase& Stop();   // what has come stays for the next time
    virtual void Dispose(); // and nobody is called any more

    // Each handler as Event takes it: a function, or an object and its method. `Remove` takes the latter.
    template <class... H>
    DownloadBase& AddDownloadStartCallBack(H&&... handler) {
        return Add(Started(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& AddDownloadingCallBack(H&&... handler) { // bytes so far, and which part of all that is
        return Add(Progress(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& AddDownloadCompleteCallBack(H&&... handler) {
        return Add(Completed(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& AddDownloadStopCallBack(H&&... handler) {
        return Add(Stopped(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& AddDownloadResumeCallBack(H&&... handler) { // a broken transfer goes on
        return Add(OnDownloadResume, std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& AddDownloadErrorCallBack(H&&... handler) { // it was given up
        return Add(OnDownloadError, std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& RemoveDownloadStartCallBack(H&&... handler) {
        return Remove(Started(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& RemoveDownloadingCallBack(H&&... handler) {
        return Remove(Progress(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& RemoveDownloadCompleteCallBack(H&&... handler) {
        return Remove(Completed(), std::forward<H>(handler)...);
    }
    template <class... H>
    DownloadBase& RemoveDownloadStopCallBack(H&&... handler) {
        return Remove(Stopped(), std::forward<H>(handler)...);
    }

  protected:
    Event<DownloadBase&> OnDownloadStart, OnDownloadComplete, OnDownloadStop, OnDownloadResume;
    Event<int64_t, float> OnDownloading;
    Event<Downloader&, const std::string&> OnDownloadError;

    // Whom the callbacks are hung to; a group has its own.
    virtual Event<DownloadBase&>& Started() { return OnDownloadStart; }
    virtual Event<int64_t, float>& Progress() { return OnDownloading; }
    virtual Event<DownloadBase&>& Completed() { return OnDownloadComplete; }
    virtual Event<DownloadBase&>& Stopped() { return OnDownloadStop; }
    void Work(); // runs the routine among the managed ones

    bool disposed_ = false;

  private:
    template <class E, class... H>
    DownloadBase& Add(E& event, H&&... handler) {
        event.Add(std::forward<H>(handler)...);
        return *this;
    }
    template <class E, class... H>
    DownloadBase& Remove(E& event, H&&... handler) {
        event.Remove(std::forward<H>(handler)...);
        return *this;
    }

    int64_t nowLength_ = 0, totalLength_ = 0;
};

} // namespace game
