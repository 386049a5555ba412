#include "engine/audio/VorbisReader.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include <vorbis/vorbisfile.h>

namespace engine {

struct VorbisReader::State {
    const std::string& bytes;
    size_t at = 0;
    OggVorbis_File file{};
};

VorbisReader::VorbisReader(const std::string& bytes) : state_(new State{bytes}) {
    ov_callbacks calls{
        [](void* to, size_t one, size_t count, void* from) -> size_t {
            State& state = *static_cast<State*>(from);
            size_t size = std::min(one * count, state.bytes.size() - state.at);
            std::memcpy(to, state.bytes.data() + state.at, size);
            state.at += size;
            return one ? size / one : 0;
        },
        [](void* from, ogg_int64_t offset, int whence) -> int {
            State& state = *static_cast<State*>(from);
            auto size = static_cast<ogg_int64_t>(state.bytes.size());
            ogg_int64_t base = whence == SEEK_SET   ? 0
                               : whence == SEEK_END ? size
                                                    : static_cast<ogg_int64_t>(state.at);
            if (base + offset < 0 || base + offset > size) return -1;
            state.at = static_cast<size_t>(base + offset);
            return 0;
        },
        nullptr,
        [](void* from) -> long { return static_cast<long>(static_cast<State*>(from)->at); },
    };
    if (ov_open_callbacks(state_.get(), &state_->file, nullptr, 0, calls) != 0)
        throw std::runtime_error("is no Ogg Vorbis sound");
    if (Channels() > 2 || Channels() < 1) {
        ov_clear(&state_->file);
        throw std::runtime_error("has more than two channels");
    }
}

VorbisReader::~VorbisReader() {
    ov_clear(&state_->file);
}

double VorbisReader::Length() const {
    return std::max(0.0, ov_time_total(&state_->file, -1));
}
int VorbisReader::Channels() const {
    return ov_info(&state_->file, -1)->channels;
}
int VorbisReader::Rate() const {
    return static_cast<int>(ov_info(&state_->file, -1)->rate);
}
void VorbisReader::Seek(double seconds) {
    ov_time_seek(&state_->file, std::min(seconds, Length()));
}

size_t VorbisReader::Read(std::vector<int16_t>& values, size_t most) {
    values.resize(most);
    size_t bytes = 0, wanted = most * sizeof(int16_t);
    for (int damages = 0; bytes < wanted && damages < 100;) {
        int section = 0;
        long got = ov_read(&state_->file, reinterpret_cast<char*>(values.data()) + bytes,
                           static_cast<int>(wanted - bytes), 0, 2, 1, &section);
        if (got == 0) break;
        if (got > 0)
            bytes += static_cast<size_t>(got);
        else
            ++damages; // a damaged part; the rest may be fine
    }
    values.resize(bytes / sizeof(int16_t));
    return values.size();
}

} // namespace engine
