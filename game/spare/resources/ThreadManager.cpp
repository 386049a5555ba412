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
    ending_ = false;
    thread = std::thread([this, &runtime = Runtime::Current()] { OnUpdate(runtime); });
}

void ThreadManager::Stop() {
    {
        std::lock_guard lock(m_lockObject);
        ending_ = true;
    }
    wake_.notify_all();
    if (thread.joinable()) thread.join();
}

void ThreadManager::AddEvent(ThreadEvent event, Receiver receiver) {
    {
        std::lock_guard lock(m_lockObject);
        func = std::move(receiver);
        events.push_back(std::move(event));
    }
    wake_.notify_all();
}

void ThreadManager::OnUpdate(Runtime& runtime) {
    std::unique_lock lock(m_lockObject);
    while (true) {
        wake_.wait(lock, [this] { return ending_ || !events.empty(); });
        if (ending_) return;
        const ThreadEvent event = std::move(events.front());
        events.pop_front();
        lock.unlock(); // so that `AddEvent` needn't wait
        Handle(runtime, event);
        lock.lock();
    }
}

void ThreadManager::Handle(Runtime& runtime, const ThreadEvent& event) {
    if (event.Key == NotiConst::UPDATE_EXTRACT) {
        GameDebug::Log("Thread evParams: >>" + std::to_string(event.evParams.size()));
        Report(runtime, {NotiConst::UPDATE_DOWNLOAD, {}}); // nothing is extracted
    } else if (event.Key == NotiConst::UPDATE_DOWNLOAD && event.evParams.size() >= 2) {
        // Downloads must be started on the game's thread. They don't block it.
        runtime.Post([order = event.evParams] { StartOnRoot(Download(order[0], order[1])); });
    }
}

void ThreadManager::Report(Runtime& runtime, NotiData data) {
    runtime.Post([this, data = std::move(data)] {
        Receiver receiver;
        {
            std::lock_guard lock(m_lockObject);
            receiver = func;
        }
        if (receiver) receiver(data);
    });
}

Routine ThreadManager::Download(std::string address, std::string file) {
    Runtime& runtime = Runtime::Current();
    ThreadManager& manager = Instance();
    const double begin = Time::realTime;
    HUtils::CreateDirectory(file);
    const auto call = Web::Download(address, file, {}, {.safely = true});
    int64_t told = 0;
    while (call->IsBusy() || told < call->BytesDone()) {
        co_await NextFrame();
        const int64_t done = call->BytesDone(), whole = call->BytesWhole();
        if (whole <= 0 || done == std::exchange(told, done)) continue;
        const double seconds = std::max(Time::realTime - begin, 0.001);
        manager.Report(runtime,
                       {NotiConst::UPDATE_PROGRESS, fmt::format("{} %     {:.2f} kb/s", done * 100 / whole,
                                                                static_cast<double>(done) / 1024 / seconds)});
    }
    if (call->Answer().ok)
        manager.Report(runtime, {NotiConst::UPDATE_DOWNLOAD, file});
    else
        GameDebug::LogError("下载文件异常：" + call->Answer().error);
}

} // namespace game
