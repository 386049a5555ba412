#include "engine/services/Memory.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <thread>
#include <vector>

#include <malloc.h>
#include <sys/resource.h>
#include <unistd.h>

namespace engine {

namespace {

constexpr int kMegabyte = 1 << 20;
constexpr size_t kBlock = 16 * kMegabyte; // a page of the UI's pictures
constexpr size_t kPage = 4096;            // of memory, at least

// Pictures come out of the common heap and go back there, not to the system.
bool KeepAll() {
    return mallopt(M_MMAP_THRESHOLD, 32 * kMegabyte) && mallopt(M_TRIM_THRESHOLD, 2000 * kMegabyte);
}

// What is free at the heap's end.
size_t Free() {
    return mallinfo2().keepcost;
}

// Where something lies behind the heap, the library goes on elsewhere. A block as large as all that is free
// at the end tells where that is: what is free in between may be as large as a smaller one.
bool EndsWithHeap() {
    constexpr size_t kHeads = 256; // of the block, and of what is left behind it
    const size_t free = Free();
    if (free < kPage) return false;
    void* most = std::malloc(free - kHeads);
    const uintptr_t end = reinterpret_cast<uintptr_t>(most) + free,
                    heapEnd = reinterpret_cast<uintptr_t>(sbrk(0));
    std::free(most);
    return end < heapEnd + kPage && end + kPage > heapEnd;
}

// Writes nothing new, whatever the game does there meanwhile. `madvise` could do it as well, but holds up
// everybody who maps a file or starts a thread.
void Touch(size_t from, size_t to) {
    setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), 10); // of this thread: drawing comes first
    for (; from < to; from += kPage) {
        char nothing = 0;
        __atomic_compare_exchange_n(reinterpret_cast<char*>(from), &nothing, 0, false, __ATOMIC_RELAXED,
                                    __ATOMIC_RELAXED);
    }
}

} // namespace

void ReadyMemory(int megabytes) {
    static const bool keeps = KeepAll();
    if (!keeps) return;
    // The heap grows by that much when a block no longer fits. Each block touches a page, so the first that
    // does is the last.
    const size_t wanted = static_cast<size_t>(megabytes) * kMegabyte;
    mallopt(M_TOP_PAD, static_cast<int>(wanted));
    std::vector<void*> blocks;
    for (const void* end = sbrk(0); Free() < wanted && sbrk(0) == end && blocks.size() * kBlock < wanted;)
        blocks.push_back(std::malloc(kBlock));
    for (void* block : blocks) std::free(block);
    mallopt(M_TOP_PAD, kMegabyte);
    if (!EndsWithHeap()) return;

    const size_t end = reinterpret_cast<uintptr_t>(sbrk(0)), from = end - Free();
    std::thread(Touch, from, std::min(from + wanted, end)).detach();
}

} // namespace engine
