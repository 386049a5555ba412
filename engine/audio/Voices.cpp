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

constexpr int kPieces = 4;          // buffers in the queue of each sound
constexpr int kPieceLength = 8192;  // samples per channel: about a fifth of a second
constexpr float kLoopFade = 0.3f;   // seconds for fading loops in and out
constexpr float kShotFade = 0.025f; // seconds for fading out sounds that end early and aren't loops

} // namespace

class Voices::Voice {
  public:
    explicit Voice(const HeardSound& sound)
        : clip_(sound.clip), reader_(clip_->bytes), last_(sound), level_(sound.loop ? 0.0f : 1.0f) {
        alGetError();
        alGenSources(1, &source_);
        alGenBuffers(kPieces, buffers_);
        if (alGetError() != AL_NO_ERROR) ended_ = true; // more sounds than the device has voices
        alSourcei(source_, AL_SOURCE_RELATIVE, AL_TRUE);
        alGenFilters(1, &filter_);
        alFilteri(filter_, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
        if (sound.from > 0) reader_.Seek(sound.from);
        for (unsigned buffer : buffers_) Fill(buffer);
    }
    ~Voice() {
        alSourceStop(source_);
        alDeleteSources(1, &source_);
        alDeleteBuffers(kPieces, buffers_);
        alDeleteFilters(1, &filter_);
    }
    Voice(const Voice&) = delete;

    void Show(const HeardSound& sound, double seconds) {
        last_ = sound;
        Update(1, seconds);
    }
    // Returns false once it has faded out.
    bool FadeAway(double seconds) {
        Update(0, seconds);
        return !ended_ && !last_.paused && level_ > 0;
    }

  private:
    void Update(float wanted, double seconds) {
        if (ended_) return;
        const float step = static_cast<float>(seconds) / (last_.loop ? kLoopFade : kShotFade);
        level_ = std::clamp(wanted, level_ - step, level_ + step);
        alSourcef(source_, AL_GAIN, last_.gain * level_);
        alSourcef(source_, AL_PITCH, std::max(last_.pitch, 0.01f));
        alSource3f(source_, AL_POSITION, last_.direction.x, last_.direction.y, -last_.direction.z);
        if (std::exchange(treble_, last_.treble) != last_.treble) {
            alFilterf(filter_, AL_LOWPASS_GAINHF, treble_);
            alSourcei(source_, AL_DIRECT_FILTER, static_cast<int>(filter_)); // updates the source's own copy
        }

        int used = 0;
        for (alGetSourcei(source_, AL_BUFFERS_PROCESSED, &used); used > 0; --used) {
            unsigned buffer = 0;
            alSourceUnqueueBuffers(source_, 1, &buffer);
            Fill(buffer);
        }
        int state = 0, queued = 0;
        alGetSourcei(source_, AL_SOURCE_STATE, &state);
        alGetSourcei(source_, AL_BUFFERS_QUEUED, &queued);
        if (last_.paused) {
            if (state == AL_PLAYING) alSourcePause(source_);
        } else if (state != AL_PLAYING) {
            if (queued > 0)
                alSourcePlay(source_);
            else
                ended_ = true;
        }
    }

    // Decodes the next piece. A loop starts over within the piece, so that there is no gap.
    void Fill(unsigned buffer) {
        const size_t most = static_cast<size_t>(kPieceLength * reader_.Channels());
        reader_.Read(values_, most);
        while (last_.loop && values_.size() < most) {
            reader_.Seek(0);
            if (reader_.Read(more_, most - values_.size()) == 0) break;
            values_.insert(values_.end(), more_.begin(), more_.end());
        }
        if (values_.empty()) return;
        alBufferData(buffer, reader_.Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, values_.data(),
                     static_cast<int>(values_.size() * sizeof(int16_t)), reader_.Rate());
        alSourceQueueBuffers(source_, 1, &buffer);
    }

    std::shared_ptr<SoundClip> clip_;
    VorbisReader reader_;
    HeardSound last_;
    float level_; // volume of the fade, 0 to 1
    std::vector<int16_t> values_, more_;
    float treble_ = 1;
    unsigned source_ = 0, filter_ = 0, buffers_[kPieces] = {};
    bool ended_ = false;
};

Voices::Voices() {
    alDistanceModel(AL_NONE);
}
Voices::~Voices() = default;

void Voices::Show(const std::vector<HeardSound>& sounds, double seconds) {
    std::erase_if(voices_, [&](const auto& each) {
        auto is = [&](const HeardSound& sound) { return sound.id == each.first; };
        return std::ranges::none_of(sounds, is) && !each.second->FadeAway(seconds);
    });
    for (const HeardSound& sound : sounds) {
        if (sound.clip->bytes.empty()) continue;
        auto& voice = voices_[sound.id];
        const bool begins = !voice;
        if (begins) voice = std::make_unique<Voice>(sound);
        voice->Show(sound, begins ? 0 : seconds);
    }
}

} // namespace engine
