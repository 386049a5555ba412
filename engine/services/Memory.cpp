#include "engine/services/Memory.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <thread>
#include <vector>

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

namespace engine {

namespace {

constexpr int kMegabyte = 1 << 20;
constexpr size_t kBlock = 16 * kMegabyte; // a page of the UI's pictures
constexpr size_t kStep = 2 * kMegabyte;   // the largest page of memory
constexpr int kTouch = 23; // MADV_POPULATE_WRITE, which older headers lack: what is there stays as it is

// Pictures come out of the common heap and go back there, not to the system.
bool KeepAll() {
    return mallopt(M_MMAP_THRESHOLD, 32 * kMegabyte) && mallopt(M_TRIM_THRESHOLD, 2000 * kMegabyte);
}

} // namespace

void ReadyMemory(int megabytes) {
    static const bool keeps = KeepAll();
    if (!keeps) return;
    std::vector<void*> blocks; // the heap will hand out the same ones again
    for (int left = megabytes * kMegabyte; left > 0; left -= kBlock) blocks.push_back(std::malloc(kBlock));
    for (void* block : blocks) std::free(block);
    std::thread([blocks = std::move(blocks)] {
        const auto page = static_cast<size_t>(sysconf(_SC_PAGESIZE));
        for (void* block : blocks) {
            const size_t from = reinterpret_cast<uintptr_t>(block) / page * page, to = from + kBlock;
            for (size_t at = from, next; at < to; at = next) {
                next = std::min((at / kStep + 1) * kStep, to);
                madvise(reinterpret_cast<void*>(at), next - at, kTouch);
            }
        }
    }).detach();
}

} // namespace engine
