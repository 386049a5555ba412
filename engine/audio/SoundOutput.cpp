#include "engine/audio/SoundOutput.h"

#include <algorithm>
#include <chrono>
#include <map>

#include <AL/al.h>
#include <AL/alc.h>
#include <dlfcn.h>
#include <stdlib.h>

#include "engine/audio/VorbisReader.h"
#include "engine/base/Log.h"

namespace engine {

namespace {

constexpr int kPieces = 4;                                   // in the queue of each sound
constexpr int kPieceLength = 8192;                           // frames: about a fifth of a second
constexpr auto kLongestWait = std::chrono::milliseconds(50); // a piece lasts longer even at double speed

// A sound that the device is playing.
class Player {
  public:
    explicit Player(const HeardSound& sound) : clip_(sound.clip), reader_(clip_->bytes) {
        alGetError();
        alGenSources(1, &source_);
        alGenBuffers(kPieces, buffers_);
        if (alGetError() != AL_NO_ERROR) ended_ = true; // more sounds than the device has voices
        alSourcei(source_, AL_SOURCE_RELATIVE, AL_TRUE);
        if (sound.from > 0) reader_.Seek(sound.from);
        for (unsigned buffer : buffers_) Fill(buffer, sound.loop);
    }
    ~Player() {
        alSourceStop(source_);
        alDeleteSources(1, &source_);
        alDeleteBuffers(kPieces, buffers_);
    }
    Player(const Player&) = delete;

    void Update(const HeardSound& sound) {
        if (ended_) return;
        alSourcef(source_, AL_GAIN, sound.gain);
        alSourcef(source_, AL_PITCH, std::max(sound.pitch, 0.01f));
        alSource3f(source_, AL_POSITION, sound.direction.x, sound.direction.y, -sound.direction.z);

        int used = 0;
        for (alGetSourcei(source_, AL_BUFFERS_PROCESSED, &used); used > 0; --used) {
            unsigned buffer = 0;
            alSourceUnqueueBuffers(source_, 1, &buffer);
            Fill(buffer, sound.loop);
        }
        int state = 0, queued = 0;
        alGetSourcei(source_, AL_SOURCE_STATE, &state);
        alGetSourcei(source_, AL_BUFFERS_QUEUED, &queued);
        if (sound.paused) {
            if (state == AL_PLAYING) alSourcePause(source_);
        } else if (state != AL_PLAYING) {
            if (queued > 0)
                alSourcePlay(source_);
            else
                ended_ = true;
        }
    }

  private:
    void Fill(unsigned buffer, bool loop) {
        size_t most = static_cast<size_t>(kPieceLength * reader_.Channels());
        size_t count = reader_.Read(values_, most);
        if (count == 0 && loop) {
            reader_.Seek(0);
            count = reader_.Read(values_, most);
        }
        if (count == 0) return;
        alBufferData(buffer, reader_.Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, values_.data(),
                     static_cast<int>(count * sizeof(int16_t)), reader_.Rate());
        alSourceQueueBuffers(source_, 1, &buffer);
    }

    std::shared_ptr<SoundClip> clip_;
    VorbisReader reader_;
    std::vector<int16_t> values_;
    unsigned source_ = 0, buffers_[kPieces] = {};
    bool ended_ = false;
};

void Ignore(const char*, int, const char*, int, const char*, ...) {}

// On a machine without a sound card the libraries fill the terminal; the one line below says it all.
void QuietLibraries() {
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    if (void* alsa = dlopen("libasound.so.2", RTLD_LAZY))
        if (void* set = dlsym(alsa, "snd_lib_error_set_handler"))
            reinterpret_cast<int (*)(decltype(&Ignore))>(set)(&Ignore);
}

} // namespace

SoundOutput::SoundOutput() {
    QuietLibraries();
    thread_ = std::thread([this] { Work(); });
}

SoundOutput::~SoundOutput() {
    {
        std::lock_guard lock(mutex_);
        ending_ = true;
    }
    changed_.notify_one();
    thread_.join();
}

void SoundOutput::Show(std::vector<HeardSound> sounds) {
    {
        std::lock_guard lock(mutex_);
        if (sounds.empty() && sounds_.empty()) return;
        sounds_ = std::move(sounds);
        news_ = true;
    }
    changed_.notify_one();
}

void SoundOutput::Work() {
    ALCdevice* device = alcOpenDevice(nullptr);
    ALCcontext* context = device ? alcCreateContext(device, nullptr) : nullptr;
    if (!context) {
        Log::Info("no sound device: the game plays silently");
        if (device) alcCloseDevice(device);
        return;
    }
    alcMakeContextCurrent(context);
    alDistanceModel(AL_NONE);

    std::map<int, std::unique_ptr<Player>> players;
    std::vector<HeardSound> sounds;
    for (;;) {
        {
            std::unique_lock lock(mutex_);
            auto wakes = [this] { return news_ || ending_; };
            if (players.empty())
                changed_.wait(lock, wakes);
            else
                changed_.wait_for(lock, kLongestWait, wakes);
            if (ending_) break;
            sounds = sounds_;
            news_ = false;
        }
        std::erase_if(players, [&](const auto& player) {
            return std::none_of(sounds.begin(), sounds.end(),
                                [&](const HeardSound& sound) { return sound.id == player.first; });
        });
        for (const HeardSound& sound : sounds) {
            if (sound.clip->bytes.empty()) continue;
            auto& player = players[sound.id];
            if (!player) player = std::make_unique<Player>(sound);
            player->Update(sound);
        }
    }
    players.clear();
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
}

} // namespace engine
