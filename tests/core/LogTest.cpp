#include "engine/base/Log.h"

#include <atomic>
#include <chrono>
#include <thread>

#include <gtest/gtest.h>

using engine::Log;

TEST(Log, AListenerCanBeDestroyedOnceItHasStopped) {
    std::atomic<int> startedCalls = 0, finishedCalls = 0;
    const int listenerId = Log::Listen([&](const Log::Line&) {
        ++startedCalls;
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        ++finishedCalls;
    });
    std::thread worker([] { Log::Info("a worker's line"); });
    while (!startedCalls) std::this_thread::yield();
    Log::Unlisten(listenerId);
    EXPECT_EQ(finishedCalls, 1);
    worker.join();
}

TEST(Log, AListenerMayEndTheNextOne) {
    int secondId = 0, heardLines = 0;
    const int firstId = Log::Listen([&](const Log::Line&) { Log::Unlisten(secondId); });
    secondId = Log::Listen([&](const Log::Line&) { ++heardLines; });
    Log::Info("a line");
    EXPECT_EQ(heardLines, 0);
    Log::Unlisten(firstId);
}
