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

constexpr auto kRefillInterval = std::chrono::milliseconds(50); // shorter than the buffered part of a sound
constexpr auto kShutdownTimeout = std::chrono::seconds(2); // how long the destructor waits for the device
constexpr auto kRetryInterval = std::chrono::seconds(1);   // until it tries to replace a lost device

void IgnoreError(const char*, int, const char*, int, const char*, ...) {}

// Hides the messages of the libraries, which print many lines on a machine without a sound card. `RunThread`
// logs that case.
void HideLibraryMessages() {
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    if (void* alsa = dlopen("libasound.so.2", RTLD_LAZY))
        if (void* setErrorHandler = dlsym(alsa, "snd_lib_error_set_handler"))
            reinterpret_cast<int (*)(decltype(&IgnoreError))>(setErrorHandler)(&IgnoreError);
}

} // namespace

// Shared by both threads. If the sound thread hangs, it keeps this alive.
struct SoundDevice::Speaker {
    std::mutex mutex;
    std::condition_variable stateChanged;
    std::vector<HeardSound> sounds;
    bool hasNewSounds = false, isEnding = false;

    void RunThread();
    bool PlayOnDevice();
};

SoundDevice::SoundDevice() : speaker_(std::make_shared<Speaker>()) {
    HideLibraryMessages();
    std::packaged_task<void()> threadTask([speaker = speaker_] { speaker->RunThread(); });
    threadEnd_ = threadTask.get_future();
    thread_ = std::thread(std::move(threadTask));
}

SoundDevice::~SoundDevice() {
    {
        std::lock_guard lock(speaker_->mutex);
        speaker_->isEnding = true;
    }
    speaker_->stateChanged.notify_one();
    if (threadEnd_.wait_for(kShutdownTimeout) == std::future_status::ready) {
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

void SoundDevice::Update(std::vector<HeardSound> sounds, double) {
    {
        std::lock_guard lock(speaker_->mutex);
        if (sounds.empty() && speaker_->sounds.empty()) return;
        speaker_->sounds = std::move(sounds);
        speaker_->hasNewSounds = true;
    }
    speaker_->stateChanged.notify_one();
}

void SoundDevice::Speaker::RunThread() {
    if (!PlayOnDevice()) return Log::Info("no sound device: the game plays silently");
    // The device can disappear, for example when headphones are switched off. Tries every second to continue
    // with another one.
    std::unique_lock lock(mutex);
    while (!stateChanged.wait_for(lock, kRetryInterval, [this] { return isEnding; })) {
        lock.unlock();
        PlayOnDevice();
        lock.lock();
    }
}

// Plays until the game ends or the device disappears. Returns false if there is no device.
bool SoundDevice::Speaker::PlayOnDevice() {
    ALCdevice* device = alcOpenDevice(nullptr);
    ALCcontext* context = device ? alcCreateContext(device, nullptr) : nullptr;
    if (!context) {
        if (device) alcCloseDevice(device);
        return false;
    }
    alcMakeContextCurrent(context);
    {
        Voices voices;
        std::vector<HeardSound> currentSounds;
        auto lastUpdateTime = std::chrono::steady_clock::now();
        for (ALCint isConnected = ALC_TRUE; isConnected;
             alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected)) {
            {
                std::unique_lock lock(mutex);
                auto mustWake = [this] { return hasNewSounds || isEnding; };
                if (voices.Silent())
                    stateChanged.wait(lock, mustWake);
                else
                    stateChanged.wait_for(lock, kRefillInterval, mustWake);
                if (isEnding) break;
                currentSounds = sounds;
                hasNewSounds = false;
            }
            const auto now = std::chrono::steady_clock::now();
            voices.Update(currentSounds,
                          std::chrono::duration<double>(now - std::exchange(lastUpdateTime, now)).count());
        }
    }
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
    return true;
}

} // namespace engine
