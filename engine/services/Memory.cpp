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
constexpr size_t kBlockBytes = 16 * kMegabyte; // one page of a UI atlas
constexpr size_t kPageBytes = 4096;            // smallest size of a memory page

// Makes malloc take atlas pages from the heap and keep freed memory instead of returning it to the system.
// Returns false if the allocator doesn't support that.
bool KeepFreedMemory() {
    return mallopt(M_MMAP_THRESHOLD, 32 * kMegabyte) && mallopt(M_TRIM_THRESHOLD, 2000 * kMegabyte);
}

// Returns the number of free bytes at the end of the heap.
size_t FreeHeapBytes() {
    return mallinfo2().keepcost;
}

// Returns whether malloc's free memory is really at the end of the heap. If another mapping blocks the heap's
// growth, malloc continues elsewhere. To find the address of the free memory, this allocates a block that
// fills nearly all of it; a smaller block could end up in a gap between others.
bool IsFreeMemoryAtHeapEnd() {
    constexpr size_t kHeaderBytes = 256; // leaves room for malloc's own data
    const size_t freeBytes = FreeHeapBytes();
    if (freeBytes < kPageBytes) return false;
    void* block = std::malloc(freeBytes - kHeaderBytes);
    const uintptr_t freeEnd = reinterpret_cast<uintptr_t>(block) + freeBytes,
                    heapEnd = reinterpret_cast<uintptr_t>(sbrk(0));
    std::free(block);
    return freeEnd < heapEnd + kPageBytes && freeEnd + kPageBytes > heapEnd;
}

// Accesses each page without changing it, even if the game writes there at the same time. `madvise` could do
// this, too, but blocks all threads that map a file or start a thread.
void TouchPages(size_t startAddress, size_t endAddress) {
    // Lowers the priority of this thread only, so that it doesn't slow down rendering.
    setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), 10);
    for (; startAddress < endAddress; startAddress += kPageBytes) {
        char zero = 0;
        __atomic_compare_exchange_n(reinterpret_cast<char*>(startAddress), &zero, 0, false, __ATOMIC_RELAXED,
                                    __ATOMIC_RELAXED);
    }
}

} // namespace

void PrepareMemory(int megabytes) {
    static const bool keepsFreedMemory = KeepFreedMemory();
    if (!keepsFreedMemory) return;
    // M_TOP_PAD makes the heap grow by `wantedBytes` as soon as a block doesn't fit. So the loop allocates
    // blocks only until the heap has grown. More blocks would cost time, because malloc writes to each one,
    // and the first write to a page makes the main thread wait.
    const size_t wantedBytes = static_cast<size_t>(megabytes) * kMegabyte;
    mallopt(M_TOP_PAD, static_cast<int>(wantedBytes));
    std::vector<void*> blocks;
    for (const void* oldHeapEnd = sbrk(0);
         FreeHeapBytes() < wantedBytes && sbrk(0) == oldHeapEnd && blocks.size() * kBlockBytes < wantedBytes;)
        blocks.push_back(std::malloc(kBlockBytes));
    for (void* block : blocks) std::free(block);
    mallopt(M_TOP_PAD, kMegabyte);
    if (!IsFreeMemoryAtHeapEnd()) return;

    const size_t heapEnd = reinterpret_cast<uintptr_t>(sbrk(0)), freeStart = heapEnd - FreeHeapBytes();
    std::thread(TouchPages, freeStart, std::min(freeStart + wantedBytes, heapEnd)).detach();
}

} // namespace engine
