#include "engine/audio/VorbisReader.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include <vorbis/vorbisfile.h>

namespace engine {

struct VorbisReader::State {
    const std::string& bytes;
    size_t position = 0;
    OggVorbis_File file{};
};

VorbisReader::VorbisReader(const std::string& bytes) : decoderState_(new State{bytes}) {
    ov_callbacks callbacks{
        [](void* target, size_t itemBytes, size_t itemCount, void* userData) -> size_t {
            State& state = *static_cast<State*>(userData);
            size_t readBytes = std::min(itemBytes * itemCount, state.bytes.size() - state.position);
            std::memcpy(target, state.bytes.data() + state.position, readBytes);
            state.position += readBytes;
            return itemBytes ? readBytes / itemBytes : 0;
        },
        [](void* userData, ogg_int64_t offset, int whence) -> int {
            State& state = *static_cast<State*>(userData);
            auto size = static_cast<ogg_int64_t>(state.bytes.size());
            ogg_int64_t basePosition = whence == SEEK_SET   ? 0
                                       : whence == SEEK_END ? size
                                                            : static_cast<ogg_int64_t>(state.position);
            if (basePosition + offset < 0 || basePosition + offset > size) return -1;
            state.position = static_cast<size_t>(basePosition + offset);
            return 0;
        },
        nullptr,
        [](void* userData) -> long { return static_cast<long>(static_cast<State*>(userData)->position); },
    };
    if (ov_open_callbacks(decoderState_.get(), &decoderState_->file, nullptr, 0, callbacks) != 0)
        throw std::runtime_error("is no Ogg Vorbis sound");
    if (Channels() > 2 || Channels() < 1) {
        ov_clear(&decoderState_->file);
        throw std::runtime_error("has more than two channels");
    }
}

VorbisReader::~VorbisReader() {
    ov_clear(&decoderState_->file);
}

double VorbisReader::Length() const {
    return std::max(0.0, ov_time_total(&decoderState_->file, -1));
}
int VorbisReader::Channels() const {
    return ov_info(&decoderState_->file, -1)->channels;
}
int VorbisReader::Rate() const {
    return static_cast<int>(ov_info(&decoderState_->file, -1)->rate);
}
void VorbisReader::Seek(double seconds) {
    ov_time_seek(&decoderState_->file, std::min(seconds, Length()));
}

size_t VorbisReader::Read(std::vector<int16_t>& samples, size_t maxSamples) {
    samples.resize(maxSamples);
    size_t filledBytes = 0, maxBytes = maxSamples * sizeof(int16_t);
    for (int errorCount = 0; filledBytes < maxBytes && errorCount < 100;) {
        int ignoredSection = 0;
        long readResult = ov_read(&decoderState_->file, reinterpret_cast<char*>(samples.data()) + filledBytes,
                                  static_cast<int>(maxBytes - filledBytes), 0, 2, 1, &ignoredSection);
        if (readResult == 0) break;
        if (readResult > 0)
            filledBytes += static_cast<size_t>(readResult);
        else
            ++errorCount; // a damaged part; the rest may be fine
    }
    samples.resize(filledBytes / sizeof(int16_t));
    return samples.size();
}

} // namespace engine
