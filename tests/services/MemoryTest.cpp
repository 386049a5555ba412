#include "engine/services/Memory.h"

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <cstdlib>
#include <thread>
#include <vector>

#include <gtest/gtest.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

namespace {

// Returns the share of a block's pages that are in memory already.
double PresentFraction(void* block, size_t size) {
    const auto pageSize = static_cast<size_t>(sysconf(_SC_PAGESIZE));
    const auto firstPage = (reinterpret_cast<uintptr_t>(block) + pageSize - 1) / pageSize * pageSize;
    std::vector<unsigned char> pages(size / pageSize - 1);
    if (mincore(reinterpret_cast<void*>(firstPage), pages.size() * pageSize, pages.data()) != 0) return 0;
    return static_cast<double>(std::ranges::count_if(pages, [](unsigned char each) { return each & 1; })) /
           static_cast<double>(pages.size());
}

constexpr size_t kAtlasPageBytes = 16 << 20;

TEST(Memory, AnAtlasPageIsInMemoryBeforeItIsWritten) {
    if (!mallopt(M_TOP_PAD, 0)) GTEST_SKIP() << "another allocator is at work";
    engine::PrepareMemory(48);
    double presentFraction = 0;
    for (int i = 0; i < 1000 && presentFraction < 1; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        void* block = std::malloc(kAtlasPageBytes);
        presentFraction = PresentFraction(block, kAtlasPageBytes);
        std::free(block);
    }
    EXPECT_EQ(presentFraction, 1);
}

TEST(Memory, DataWrittenMeanwhileIsKept) {
    std::vector<std::vector<uint32_t>> blocks;
    engine::PrepareMemory(96);
    for (uint32_t i = 0; i < 5; ++i)
        blocks.emplace_back(kAtlasPageBytes / sizeof(uint32_t), 0x01010101 * (i + 1));
    std::this_thread::sleep_for(std::chrono::milliseconds(300)); // the background thread may still be working
    for (uint32_t i = 0; i < 5; ++i)
        EXPECT_EQ(std::ranges::count(blocks[i], 0x01010101 * (i + 1)), kAtlasPageBytes / sizeof(uint32_t))
            << i;
}

TEST(Memory, MemoryBehindTheHeapIsNotTouched) {
    engine::PrepareMemory(48); // leaves a large free piece, but not enough for the next call
    const uintptr_t addressBehindHeap =
        (reinterpret_cast<uintptr_t>(sbrk(0)) / kAtlasPageBytes + 1) * kAtlasPageBytes;
    ASSERT_NE(mmap(reinterpret_cast<void*>(addressBehindHeap), kAtlasPageBytes, PROT_READ,
                   MAP_PRIVATE | MAP_ANONYMOUS | MAP_FIXED_NOREPLACE, -1, 0),
              MAP_FAILED);
    engine::PrepareMemory(192);
    std::this_thread::sleep_for(std::chrono::milliseconds(300)); // a write behind the heap crashes the test
}

} // namespace
