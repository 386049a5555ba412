#include "engine/audio/SoundRecorder.h"

#include <algorithm>
#include <stdexcept>

#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>

namespace engine {

namespace {

constexpr uint32_t kSampleRate = 48000, kChannels = 2, kSampleFrameBytes = kChannels * sizeof(float);

template <class Number>
void WriteNumber(std::ostream& file, Number number) {
    file.write(reinterpret_cast<const char*>(&number), sizeof number);
}

} // namespace

SoundRecorder::SoundRecorder(const std::string& fileName)
    : wavFile_(fileName, std::ios::binary), labelFile_(fileName + ".txt") {
    if (!wavFile_) throw std::runtime_error("can't write " + fileName);
    // clang-format off
    const ALCint format[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT,
        ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
        ALC_FREQUENCY, kSampleRate,
        ALC_HRTF_SOFT, ALC_FALSE,
        ALC_OUTPUT_LIMITER_SOFT, ALC_FALSE,
        0,
    };
    // clang-format on
    device_ = alcLoopbackOpenDeviceSOFT(nullptr);
    context_ = device_ ? alcCreateContext(device_, format) : nullptr;
    if (!context_) throw std::runtime_error("the sound library can't record");
    alcMakeContextCurrent(context_);
    voices_ = std::make_unique<Voices>();
    WriteHeader();
}

SoundRecorder::~SoundRecorder() {
    voices_.reset();
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context_);
    alcCloseDevice(device_);
    wavFile_.seekp(0);
    WriteHeader(); // now that the length is known
}

void SoundRecorder::WriteHeader() {
    constexpr uint16_t kFloatFormat = 3;
    const uint32_t dataBytes = writtenSampleFrames_ * kSampleFrameBytes;
    wavFile_ << "RIFF";
    WriteNumber(wavFile_, dataBytes + 36);
    wavFile_ << "WAVEfmt ";
    WriteNumber(wavFile_, uint32_t{16});
    WriteNumber(wavFile_, kFloatFormat);
    WriteNumber(wavFile_, uint16_t{kChannels});
    WriteNumber(wavFile_, kSampleRate);
    WriteNumber(wavFile_, kSampleRate * kSampleFrameBytes);
    WriteNumber(wavFile_, uint16_t{kSampleFrameBytes});
    WriteNumber(wavFile_, uint16_t{8 * sizeof(float)});
    wavFile_ << "data";
    WriteNumber(wavFile_, dataBytes);
}

// Writes a label for each new sound. New sounds have higher IDs than older ones.
void SoundRecorder::WriteLabels(const std::vector<HeardSound>& sounds) {
    int newestId = lastLabelledId_;
    for (const HeardSound& sound : sounds) {
        if (sound.id <= lastLabelledId_) continue;
        newestId = std::max(newestId, sound.id);
        labelFile_ << recordedSeconds_ << '\t' << recordedSeconds_ + sound.clip->length / sound.pitch << '\t'
                   << sound.clip->name << ' ' << sound.gain << '\n';
    }
    lastLabelledId_ = newestId;
}

void SoundRecorder::Update(std::vector<HeardSound> sounds, double seconds) {
    WriteLabels(sounds);
    voices_->Update(sounds, seconds);
    recordedSeconds_ += seconds;
    const auto dueSampleFrames = static_cast<uint32_t>(recordedSeconds_ * kSampleRate) - writtenSampleFrames_;
    // In pieces, because the voices must be refilled in time even if the frame took long.
    constexpr uint32_t kMaxSampleFrames = kSampleRate / 20;
    for (uint32_t sampleFramesLeft = dueSampleFrames; sampleFramesLeft > 0;) {
        const uint32_t sampleFrameCount = std::min(sampleFramesLeft, kMaxSampleFrames);
        samples_.resize(sampleFrameCount * kChannels);
        alcRenderSamplesSOFT(device_, samples_.data(), static_cast<int>(sampleFrameCount));
        wavFile_.write(reinterpret_cast<const char*>(samples_.data()), sampleFrameCount * kSampleFrameBytes);
        sampleFramesLeft -= sampleFrameCount;
        if (sampleFramesLeft > 0) voices_->Update(sounds, 0);
    }
    writtenSampleFrames_ += dueSampleFrames;
}

} // namespace engine
