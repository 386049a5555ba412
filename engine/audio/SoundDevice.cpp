#include "engine/audio/SoundDevice.h"

#include <chrono>

#include <AL/alc.h>
#include <dlfcn.h>
#include <stdlib.h>

#include "engine/audio/Voices.h"
#include "engine/base/Log.h"

namespace engine {

namespace {

constexpr auto kLongestWait = std::chrono::milliseconds(50); // a voice has more in store

void Ignore(const char*, int, const char*, int, const char*, ...) {}

// On a machine without a sound card the libraries fill the terminal; the one line below says it all.
void QuietLibraries() {
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    if (void* alsa = dlopen("libasound.so.2", RTLD_LAZY))
        if (void* set = dlsym(alsa, "snd_lib_error_set_handler"))
            reinterpret_cast<int (*)(decltype(&Ignore))>(set)(&Ignore);
}

} // namespace

SoundDevice::SoundDevice() {
    QuietLibraries();
    thread_ = std::thread([this] { Work(); });
}

SoundDevice::~SoundDevice() {
    {
        std::lock_guard lock(mutex_);
        ending_ = true;
    }
    changed_.notify_one();
    thread_.join();
}

void SoundDevice::Show(std::vector<HeardSound> sounds, double) {
    {
        std::lock_guard lock(mutex_);
        if (sounds.empty() && sounds_.empty()) return;
        sounds_ = std::move(sounds);
        news_ = true;
    }
    changed_.notify_one();
}

void SoundDevice::Work() {
    ALCdevice* device = alcOpenDevice(nullptr);
    ALCcontext* context = device ? alcCreateContext(device, nullptr) : nullptr;
    if (!context) {
        Log::Info("no sound device: the game plays silently");
        if (device) alcCloseDevice(device);
        return;
    }
    alcMakeContextCurrent(context);
    {
        Voices voices;
        std::vector<HeardSound> sounds;
        auto last = std::chrono::steady_clock::now();
        for (;;) {
            {
                std::unique_lock lock(mutex_);
                auto wakes = [this] { return news_ || ending_; };
                if (voices.Silent())
                    changed_.wait(lock, wakes);
                else
                    changed_.wait_for(lock, kLongestWait, wakes);
                if (ending_) break;
                sounds = sounds_;
                news_ = false;
            }
            const auto now = std::chrono::steady_clock::now();
            voices.Show(sounds, std::chrono::duration<double>(now - std::exchange(last, now)).count());
        }
    }
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
}

} // namespace engine
