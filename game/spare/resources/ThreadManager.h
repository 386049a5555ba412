// Handles events on a worker thread, one after the other. Reports arrive on the game's thread.
#pragma once

#include <any>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "game/core/Singleton.h"

namespace game {

struct NotiConst {
    static constexpr const char* UPDATE_MESSAGE = "UpdateMessage";
    static constexpr const char* UPDATE_EXTRACT = "UpdateExtract";
    static constexpr const char* UPDATE_DOWNLOAD = "UpdateDownload";
    static constexpr const char* UPDATE_PROGRESS = "UpdateProgress";
};

struct NotiData {
    std::string evName;
    std::any evParam; // a std::string, or empty
};

struct ThreadEvent {
    std::string Key;                   // NotiConst::UPDATE_EXTRACT or UPDATE_DOWNLOAD; others are ignored
    std::vector<std::string> evParams; // for a download: its address and the target file
};

class ThreadManager : public Singleton<ThreadManager> {
  public:
    using Receiver = std::function<void(const NotiData&)>;

    ~ThreadManager() { Stop(); }
    void Start();
    // Can be called from any thread. `receiver` also gets the reports of earlier events from now on.
    void AddEvent(ThreadEvent event, Receiver receiver);
    void Stop(); // events that haven't been handled wait for the next `Start`

  private:
    void OnUpdate(Runtime& runtime); // the worker thread's loop; returns after `Stop`
    void HandleEvent(Runtime& runtime, const ThreadEvent& event);
    void SendReport(Runtime& runtime, NotiData report);
    static Routine DownloadFile(std::string address, std::string targetFile);

    std::thread thread;
    std::mutex m_lockObject; // guards `events`, `func` and `isEnding_`
    std::condition_variable wakeSignal_;
    std::deque<ThreadEvent> events; // not handled yet
    Receiver func;                  // gets the reports: the last receiver passed to `AddEvent`
    bool isEnding_ = false;
};

} // namespace game
