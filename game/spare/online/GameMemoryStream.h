// Reads and writes numbers and texts as little-endian bytes, for messages on the socket. Each value follows
// the one before. Reading beyond the end throws.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

namespace game {

class GameMemoryStream {
  public:
    GameMemoryStream() = default;
    explicit GameMemoryStream(std::string bytes) : bytes_(std::move(bytes)) {} // for reading

    void WriteShort(int16_t value) { Write(value); }
    void WriteUshort(uint16_t value) { Write(value); }
    void WriteInt(int32_t value) { Write(value); }
    void WriteUint(uint32_t value) { Write(value); }
    void WriteLong(int64_t value) { Write(value); }
    void WriteUlong(uint64_t value) { Write(value); }
    void WriteFloat(float value) { Write(value); }
    void WriteDouble(double value) { Write(value); }
    void WriteBool(uint8_t value) { Write(value); }
    void WriteUTF8String(std::string_view text) {
        if (text.size() > UINT16_MAX) throw std::length_error("字符串超出范围");
        WriteUshort(static_cast<uint16_t>(text.size()));
        WriteBytes(text);
    }
    void WriteBytes(std::string_view bytes) {
        if (bytes_.size() < position_ + bytes.size()) bytes_.resize(position_ + bytes.size());
        bytes.copy(bytes_.data() + position_, bytes.size());
        position_ += bytes.size();
    }

    int16_t ReadShort() { return Read<int16_t>(); }
    uint16_t ReadUshort() { return Read<uint16_t>(); }
    int32_t ReadInt() { return Read<int32_t>(); }
    uint32_t ReadUint() { return Read<uint32_t>(); }
    int64_t ReadLong() { return Read<int64_t>(); }
    uint64_t ReadUlong() { return Read<uint64_t>(); }
    float ReadFloat() { return Read<float>(); }
    double ReadDouble() { return Read<double>(); }
    bool ReadBool() { return Read<uint8_t>() == 1; }
    std::string ReadUTF8String() { return std::string(ReadBytes(ReadUshort())); }
    std::string_view ReadBytes(size_t count) { // valid until the next write
        if (count > RemainingSize()) throw std::out_of_range("the stream ends before its value does");
        return std::string_view(bytes_).substr(std::exchange(position_, position_ + count), count);
    }

    size_t RemainingSize() const { return bytes_.size() - position_; }
    void Seek(size_t offset) { position_ = std::min(offset, bytes_.size()); }
    const std::string& Bytes() const { return bytes_; }

  private:
    template <class T>
    void Write(T value) {
        WriteBytes({reinterpret_cast<const char*>(&value), sizeof(value)});
    }
    template <class T>
    T Read() {
        T value;
        std::memcpy(&value, ReadBytes(sizeof(value)).data(), sizeof(value));
        return value;
    }

    std::string bytes_;
    size_t position_ = 0;
};

} // namespace game
