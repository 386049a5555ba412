#include "game/spare/resources/ThreadManager.h"

#include <fmt/format.h>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/services/Web.h"
#include "game/core/GameDebug.h"
#include "game/resources/HUtils.h"

namespace game {

void ThreadManager::Start() {
    if (thread.joinable()) return;
    isEnding_ = false;
    thread = std::thread([this, &runtime = Runtime::Current()] { OnUpdate(runtime); });
}

void ThreadManager::Stop() {
    {
        std::lock_guard lock(m_lockObject);
        isEnding_ = true;
    }
    wakeSignal_.notify_all();
    if (thread.joinable()) thread.join();
}

void ThreadManager::AddEvent(ThreadEvent event, Receiver receiver) {
    {
        std::lock_guard lock(m_lockObject);
        func = std::move(receiver);
        events.push_back(std::move(event));
    }
    wakeSignal_.notify_all();
}

void ThreadManager::OnUpdate(Runtime& runtime) {
    std::unique_lock lock(m_lockObject);
    while (true) {
        wakeSignal_.wait(lock, [this] { return isEnding_ || !events.empty(); });
        if (isEnding_) return;
        const ThreadEvent event = std::move(events.front());
        events.pop_front();
        lock.unlock(); // so that `AddEvent` needn't wait
        HandleEvent(runtime, event);
        lock.lock();
    }
}

void ThreadManager::HandleEvent(Runtime& runtime, const ThreadEvent& event) {
    if (event.Key == NotiConst::UPDATE_EXTRACT) {
        GameDebug::Log("Thread evParams: >>" + std::to_string(event.evParams.size()));
        SendReport(runtime, {NotiConst::UPDATE_DOWNLOAD, {}}); // nothing is extracted
    } else if (event.Key == NotiConst::UPDATE_DOWNLOAD && event.evParams.size() >= 2) {
        // Downloads must be started on the game's thread. They don't block it.
        runtime.Post([params = event.evParams] { StartOnRoot(DownloadFile(params[0], params[1])); });
    }
}

void ThreadManager::SendReport(Runtime& runtime, NotiData report) {
    runtime.Post([this, data = std::move(report)] {
        Receiver receiver;
        {
            std::lock_guard lock(m_lockObject);
            receiver = func;
        }
        if (receiver) receiver(data);
    });
}

Routine ThreadManager::DownloadFile(std::string address, std::string targetFile) {
    Runtime& runtime = Runtime::Current();
    ThreadManager& manager = Instance();
    const double startTime = Time::realTime;
    HUtils::CreateDirectory(targetFile);
    const auto download = Web::Download(address, targetFile, {}, {.safely = true});
    int64_t reportedBytes = 0;
    while (download->IsBusy() || reportedBytes < download->BytesDone()) {
        co_await NextFrame();
        const int64_t bytesDone = download->BytesDone(), totalBytes = download->BytesWhole();
        if (totalBytes <= 0 || bytesDone == std::exchange(reportedBytes, bytesDone)) continue;
        const double elapsedSeconds = std::max(Time::realTime - startTime, 0.001);
        manager.SendReport(runtime, {NotiConst::UPDATE_PROGRESS,
                                     fmt::format("{} %     {:.2f} kb/s", bytesDone * 100 / totalBytes,
                                                 static_cast<double>(bytesDone) / 1024 / elapsedSeconds)});
    }
    if (download->Answer().ok)
        manager.SendReport(runtime, {NotiConst::UPDATE_DOWNLOAD, targetFile});
    else
        GameDebug::LogError("下载文件异常：" + download->Answer().error);
}

} // namespace game
