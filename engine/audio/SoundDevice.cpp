#include "engine/audio/SoundDevice.h"

#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <mutex>
#include <utility>

#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <stdlib.h>
#include <unistd.h>

#include "engine/audio/Voices.h"
#include "engine/base/Log.h"

namespace engine {

namespace {

constexpr auto kLongestWait = std::chrono::milliseconds(50); // shorter than the buffered part of a sound
constexpr auto kPatience = std::chrono::seconds(2);          // how long the destructor waits for the device
constexpr auto kNextTry = std::chrono::seconds(1);           // until it tries to replace a lost device

void Ignore(const char*, int, const char*, int, const char*, ...) {}

// Silences the libraries, which print many lines on a machine without a sound card. `Work` logs that case.
void QuietLibraries() {
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    if (void* alsa = dlopen("libasound.so.2", RTLD_LAZY))
        if (void* set = dlsym(alsa, "snd_lib_error_set_handler"))
            reinterpret_cast<int (*)(decltype(&Ignore))>(set)(&Ignore);
}

} // namespace

// Shared by both threads. If the sound thread hangs, it keeps this alive.
struct SoundDevice::Speaker {
    std::mutex mutex;
    std::condition_variable changed;
    std::vector<HeardSound> sounds;
    bool news = false, ending = false;

    void Work();
    bool Play();
};

SoundDevice::SoundDevice() : speaker_(std::make_shared<Speaker>()) {
    QuietLibraries();
    std::packaged_task<void()> work([speaker = speaker_] { speaker->Work(); });
    ended_ = work.get_future();
    thread_ = std::thread(std::move(work));
}

SoundDevice::~SoundDevice() {
    {
        std::lock_guard lock(speaker_->mutex);
        speaker_->ending = true;
    }
    speaker_->changed.notify_one();
    if (ended_.wait_for(kPatience) == std::future_status::ready) {
        thread_.join();
        return;
    }
    Log::Info("the sound server doesn't answer: the game ends without it");
    thread_.detach();
    // The sound library's exit handler would wait for the hanging thread. The handler below runs before it,
    // and ends the process.
    on_exit(
        [](int status, void*) {
            std::fflush(nullptr);
            _exit(status);
        },
        nullptr);
}

void SoundDevice::Show(std::vector<HeardSound> sounds, double) {
    {
        std::lock_guard lock(speaker_->mutex);
        if (sounds.empty() && speaker_->sounds.empty()) return;
        speaker_->sounds = std::move(sounds);
        speaker_->news = true;
    }
    speaker_->changed.notify_one();
}

void SoundDevice::Speaker::Work() {
    if (!Play()) return Log::Info("no sound device: the game plays silently");
    // The device can disappear, for example when headphones are switched off. Tries every second to continue
    // with another one.
    std::unique_lock lock(mutex);
    while (!changed.wait_for(lock, kNextTry, [this] { return ending; })) {
        lock.unlock();
        Play();
        lock.lock();
    }
}

// Plays until the game ends or the device disappears. Returns false if there is no device.
bool SoundDevice::Speaker::Play() {
    ALCdevice* device = alcOpenDevice(nullptr);
    ALCcontext* context = device ? alcCreateContext(device, nullptr) : nullptr;
    if (!context) {
        if (device) alcCloseDevice(device);
        return false;
    }
    alcMakeContextCurrent(context);
    {
        Voices voices;
        std::vector<HeardSound> heard;
        auto last = std::chrono::steady_clock::now();
        for (ALCint isThere = ALC_TRUE; isThere; alcGetIntegerv(device, ALC_CONNECTED, 1, &isThere)) {
            {
                std::unique_lock lock(mutex);
                auto wakes = [this] { return news || ending; };
                if (voices.Silent())
                    changed.wait(lock, wakes);
                else
                    changed.wait_for(lock, kLongestWait, wakes);
                if (ending) break;
                heard = sounds;
                news = false;
            }
            const auto now = std::chrono::steady_clock::now();
            voices.Show(heard, std::chrono::duration<double>(now - std::exchange(last, now)).count());
        }
    }
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
    return true;
}

} // namespace engine
