// tools/same preloads this library into both games that it compares. It stops the clock at a fixed moment,
// and replaces the system's random numbers (for IDs, names and salts) by a fixed sequence.
#include <cstdint>
#include <ctime>
#include <map>
#include <mutex>

#include <sys/syscall.h>
#include <sys/time.h>
#include <unistd.h>

namespace {

constexpr time_t kFixedTime = 1'780'308'000; // a Monday morning

// Returns the next random number. Each `byteCount` has a sequence of its own, so that an additional salt
// doesn't change the next name.
uint64_t NextRandomNumber(int byteCount) {
    static std::mutex mutex;
    static std::map<int, uint64_t> generatedCounts;
    std::lock_guard lock(mutex);
    uint64_t number =
        (++generatedCounts[byteCount] + static_cast<uint64_t>(byteCount) * 1'000'003) * 0x9E3779B97F4A7C15;
    return number ^ (number >> 29);
}

} // namespace

extern "C" {

int clock_gettime(clockid_t clock, timespec* now) noexcept {
    if (clock != CLOCK_REALTIME && clock != CLOCK_REALTIME_COARSE)
        return static_cast<int>(syscall(SYS_clock_gettime, clock, now));
    *now = {kFixedTime, 0};
    return 0;
}
time_t time(time_t* now) noexcept {
    if (now) *now = kFixedTime;
    return kFixedTime;
}
int gettimeofday(timeval* now, void*) noexcept {
    *now = {kFixedTime, 0};
    return 0;
}

int RAND_bytes(unsigned char* bytes, int count) {
    uint64_t randomState = NextRandomNumber(count);
    for (int i = 0; i < count; ++i) {
        randomState = randomState * 6'364'136'223'846'793'005 + 1'442'695'040'888'963'407;
        bytes[i] = static_cast<unsigned char>(randomState >> 56);
    }
    return 1;
}

unsigned RandomDevice(void*) __asm__("_ZNSt13random_device9_M_getvalEv");
unsigned RandomDevice(void*) {
    return static_cast<unsigned>(NextRandomNumber(0) >> 32);
}
}
