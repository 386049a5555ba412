#include "engine/audio/Voices.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/efx.h>

#include "engine/audio/VorbisReader.h"

namespace engine {

namespace {

constexpr int kBufferCount = 4;               // buffers in the queue of each sound
constexpr int kBufferSamples = 8192;          // samples per channel: about a fifth of a second
constexpr float kLoopFadeSeconds = 0.3f;      // for fading loops in and out
constexpr float kOneShotFadeSeconds = 0.025f; // for fading out sounds that end early and aren't loops

} // namespace

// One playing sound, with its decoder, its buffers and its fades.
class Voices::Voice {
  public:
    explicit Voice(const HeardSound& sound)
        : clip_(sound.clip), reader_(clip_->bytes), sound_(sound), fadeLevel_(sound.loop ? 0.0f : 1.0f) {
        alGetError();
        alGenSources(1, &sourceId_);
        alGenBuffers(kBufferCount, bufferIds_);
        if (alGetError() != AL_NO_ERROR) hasEnded_ = true; // more sounds than the device has voices
        alSourcei(sourceId_, AL_SOURCE_RELATIVE, AL_TRUE);
        alGenFilters(1, &filterId_);
        alFilteri(filterId_, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
        if (sound.secondsIntoClip > 0) reader_.Seek(sound.secondsIntoClip);
        for (unsigned bufferId : bufferIds_) FillBuffer(bufferId);
    }
    ~Voice() {
        alSourceStop(sourceId_);
        alDeleteSources(1, &sourceId_);
        alDeleteBuffers(kBufferCount, bufferIds_);
        alDeleteFilters(1, &filterId_);
    }
    Voice(const Voice&) = delete;

    void Update(const HeardSound& sound, double seconds) {
        sound_ = sound;
        UpdateSource(1, seconds);
    }
    // Returns false once it has faded out.
    bool FadeOut(double seconds) {
        UpdateSource(0, seconds);
        return !hasEnded_ && !sound_.paused && fadeLevel_ > 0;
    }

  private:
    void UpdateSource(float targetFadeLevel, double seconds) {
        if (hasEnded_) return;
        const float maxFadeStep =
            static_cast<float>(seconds) / (sound_.loop ? kLoopFadeSeconds : kOneShotFadeSeconds);
        fadeLevel_ = std::clamp(targetFadeLevel, fadeLevel_ - maxFadeStep, fadeLevel_ + maxFadeStep);
        alSourcef(sourceId_, AL_GAIN, sound_.gain * fadeLevel_);
        alSourcef(sourceId_, AL_PITCH, std::max(sound_.pitch, 0.01f));
        alSource3f(sourceId_, AL_POSITION, sound_.direction.x, sound_.direction.y, -sound_.direction.z);
        if (std::exchange(filterTreble_, sound_.treble) != sound_.treble) {
            alFilterf(filterId_, AL_LOWPASS_GAINHF, filterTreble_);
            // Updates the source's own copy.
            alSourcei(sourceId_, AL_DIRECT_FILTER, static_cast<int>(filterId_));
        }

        int playedBufferCount = 0;
        for (alGetSourcei(sourceId_, AL_BUFFERS_PROCESSED, &playedBufferCount); playedBufferCount > 0;
             --playedBufferCount) {
            unsigned bufferId = 0;
            alSourceUnqueueBuffers(sourceId_, 1, &bufferId);
            FillBuffer(bufferId);
        }
        int playState = 0, queuedBufferCount = 0;
        alGetSourcei(sourceId_, AL_SOURCE_STATE, &playState);
        alGetSourcei(sourceId_, AL_BUFFERS_QUEUED, &queuedBufferCount);
        if (sound_.paused) {
            if (playState == AL_PLAYING) alSourcePause(sourceId_);
        } else if (playState != AL_PLAYING) {
            if (queuedBufferCount > 0)
                alSourcePlay(sourceId_);
            else
                hasEnded_ = true;
        }
    }

    // Decodes the next piece. A loop starts over within the piece, so that there is no gap.
    void FillBuffer(unsigned bufferId) {
        const size_t maxSamples = static_cast<size_t>(kBufferSamples * reader_.Channels());
        reader_.Read(samples_, maxSamples);
        while (sound_.loop && samples_.size() < maxSamples) {
            reader_.Seek(0);
            if (reader_.Read(samplesAfterRestart_, maxSamples - samples_.size()) == 0) break;
            samples_.insert(samples_.end(), samplesAfterRestart_.begin(), samplesAfterRestart_.end());
        }
        if (samples_.empty()) return;
        alBufferData(bufferId, reader_.Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                     samples_.data(), static_cast<int>(samples_.size() * sizeof(int16_t)), reader_.Rate());
        alSourceQueueBuffers(sourceId_, 1, &bufferId);
    }

    std::shared_ptr<SoundClip> clip_;
    VorbisReader reader_;
    HeardSound sound_;
    float fadeLevel_; // volume of the fade, 0 to 1
    std::vector<int16_t> samples_, samplesAfterRestart_;
    float filterTreble_ = 1;
    unsigned sourceId_ = 0, filterId_ = 0, bufferIds_[kBufferCount] = {};
    bool hasEnded_ = false;
};

Voices::Voices() {
    alDistanceModel(AL_NONE);
}
Voices::~Voices() = default;

void Voices::Update(const std::vector<HeardSound>& sounds, double seconds) {
    std::erase_if(voices_, [&](const auto& idAndVoice) {
        auto hasSameId = [&](const HeardSound& sound) { return sound.id == idAndVoice.first; };
        return std::ranges::none_of(sounds, hasSameId) && !idAndVoice.second->FadeOut(seconds);
    });
    for (const HeardSound& sound : sounds) {
        if (sound.clip->bytes.empty()) continue;
        auto& voice = voices_[sound.id];
        const bool isNew = !voice;
        if (isNew) voice = std::make_unique<Voice>(sound);
        voice->Update(sound, isNew ? 0 : seconds);
    }
}

} // namespace engine
