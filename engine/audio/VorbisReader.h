// Decodes an Ogg Vorbis clip piece by piece.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class VorbisReader {
  public:
    // Throws std::runtime_error if the bytes are no Ogg Vorbis sound with one or two channels. They must
    // outlive the reader.
    explicit VorbisReader(const std::string& bytes);
    ~VorbisReader();

    double Length() const; // seconds
    int Channels() const;  // 1 or 2
    int Rate() const;      // samples per second, of each channel

    void Seek(double seconds);
    // Reads up to `maxSamples` samples, with the channels interleaved, and returns their number. It is lower
    // only at the end.
    size_t Read(std::vector<int16_t>& samples, size_t maxSamples);

  private:
    struct State;
    std::unique_ptr<State> decoderState_;
};

} // namespace engine
