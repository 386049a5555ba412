#include "engine/audio/SoundRecorder.h"

#include <algorithm>
#include <stdexcept>

#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>

namespace engine {

namespace {

constexpr uint32_t kRate = 48000, kChannels = 2, kFrame = kChannels * sizeof(float);

template <class Number>
void Put(std::ostream& file, Number number) {
    file.write(reinterpret_cast<const char*>(&number), sizeof number);
}

} // namespace

SoundRecorder::SoundRecorder(const std::string& file)
    : file_(file, std::ios::binary), labels_(file + ".txt") {
    if (!file_) throw std::runtime_error("can't write " + file);
    // clang-format off
    const ALCint format[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT,
        ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
        ALC_FREQUENCY, kRate,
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
    WriteHead();
}

SoundRecorder::~SoundRecorder() {
    voices_.reset();
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context_);
    alcCloseDevice(device_);
    file_.seekp(0);
    WriteHead(); // now that the length is known
}

void SoundRecorder::WriteHead() {
    constexpr uint16_t kFloats = 3;
    const uint32_t size = frames_ * kFrame;
    file_ << "RIFF";
    Put(file_, size + 36);
    file_ << "WAVEfmt ";
    Put(file_, uint32_t{16});
    Put(file_, kFloats);
    Put(file_, uint16_t{kChannels});
    Put(file_, kRate);
    Put(file_, kRate * kFrame);
    Put(file_, uint16_t{kFrame});
    Put(file_, uint16_t{8 * sizeof(float)});
    file_ << "data";
    Put(file_, size);
}

// Writes a label for each new sound. New sounds have higher IDs than older ones.
void SoundRecorder::Label(const std::vector<HeardSound>& sounds) {
    int last = labelled_;
    for (const HeardSound& sound : sounds) {
        if (sound.id <= labelled_) continue;
        last = std::max(last, sound.id);
        labels_ << seconds_ << '\t' << seconds_ + sound.clip->length / sound.pitch << '\t' << sound.clip->name
                << ' ' << sound.gain << '\n';
    }
    labelled_ = last;
}

void SoundRecorder::Show(std::vector<HeardSound> sounds, double seconds) {
    Label(sounds);
    voices_->Show(sounds, seconds);
    seconds_ += seconds;
    const auto due = static_cast<uint32_t>(seconds_ * kRate) - frames_;
    // In pieces, because the voices must be refilled in time even if the frame took long.
    constexpr uint32_t kMost = kRate / 20;
    for (uint32_t left = due; left > 0;) {
        const uint32_t count = std::min(left, kMost);
        values_.resize(count * kChannels);
        alcRenderSamplesSOFT(device_, values_.data(), static_cast<int>(count));
        file_.write(reinterpret_cast<const char*>(values_.data()), count * kFrame);
        left -= count;
        if (left > 0) voices_->Show(sounds, 0);
    }
    frames_ += due;
}

} // namespace engine
