// Unpacks a clip piece by piece.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class VorbisReader {
  public:
    // Throws std::runtime_error with what is wrong. The bytes must outlive the reader.
    explicit VorbisReader(const std::string& bytes);
    ~VorbisReader();

    double Length() const; // seconds
    int Channels() const;  // 1 or 2
    int Rate() const;      // frames a second

    void Seek(double seconds);
    // Up to that many values, the channels in turn; fewer only at the end.
    size_t Read(std::vector<int16_t>& values, size_t most);

  private:
    struct State;
    std::unique_ptr<State> state_;
};

} // namespace engine
