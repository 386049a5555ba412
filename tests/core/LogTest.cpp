#include "engine/base/Log.h"

#include <atomic>
#include <chrono>
#include <thread>

#include <gtest/gtest.h>

using engine::Log;

TEST(Log, AListenerCanBeDestroyedOnceItHasStopped) {
    std::atomic<int> hears = 0, heard = 0;
    const int id = Log::Listen([&](const Log::Line&) {
        ++hears;
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        ++heard;
    });
    std::thread worker([] { Log::Info("a worker's line"); });
    while (!hears) std::this_thread::yield();
    Log::Unlisten(id);
    EXPECT_EQ(heard, 1);
    worker.join();
}

TEST(Log, AListenerMayEndTheNextOne) {
    int next = 0, heard = 0;
    const int first = Log::Listen([&](const Log::Line&) { Log::Unlisten(next); });
    next = Log::Listen([&](const Log::Line&) { ++heard; });
    Log::Info("a line");
    EXPECT_EQ(heard, 0);
    Log::Unlisten(first);
}
