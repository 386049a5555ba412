#include "game/spare/online/Frames.h"

#include <stdexcept>

#include "engine/base/Log.h"
#include "game/core/Common.h"
#include "game/data/CompressTools.h"
#include "game/data/GameEncryption.h"
#include "game/spare/online/GameMemoryStream.h"

namespace game {

namespace {
constexpr size_t m_CompressLen = 200;                    // longer messages are compressed
constexpr size_t kHeaderSize = 3, kAnswerHeaderSize = 5; // bytes between a frame's length and its message
constexpr size_t kMaxMessageSize = 1 << 20; // decompressed; limited because the game waits for decompression
} // namespace

uint16_t Crc16::CalculateCrc16(std::string_view bytes) {
    uint16_t crc = 0xFFFF;
    for (unsigned char byte : bytes) {
        crc ^= byte;
        for (int bit = 0; bit < 8; ++bit) crc = static_cast<uint16_t>(crc >> 1 ^ (crc & 1 ? 0xA001 : 0));
    }
    return static_cast<uint16_t>(crc << 8 | crc >> 8);
}

std::string MakeSendData(std::string_view message) {
    const bool isCompressed = message.size() > m_CompressLen;
    const std::string payload = GameEncryption::AESEncryptionByte(
        isCompressed ? ZlibHelper::CompressBytes(message, 1) : std::string(message));
    if (payload.size() + kHeaderSize > UINT16_MAX)
        throw std::length_error("the message is too long for the socket");
    GameMemoryStream frame;
    frame.WriteUshort(static_cast<uint16_t>(payload.size() + kHeaderSize));
    frame.WriteBool(isCompressed);
    frame.WriteUshort(Crc16::CalculateCrc16(payload));
    frame.WriteBytes(payload);
    return frame.Bytes();
}

std::optional<SocketMessage> MakeReceiveData(std::string frameBytes) {
    try {
        GameMemoryStream frame(std::move(frameBytes));
        SocketMessage message{.protocol = frame.ReadUshort()};
        const bool isCompressed = frame.ReadBool();
        const uint16_t checksum = frame.ReadUshort();
        const std::string_view payload = frame.ReadBytes(frame.RemainingSize());
        if (Crc16::CalculateCrc16(payload) != checksum) throw std::runtime_error("its checksum is wrong");
        message.bytes = GameEncryption::AESDecryptionByte(payload);
        if (isCompressed) message.bytes = ZlibHelper::DeCompressBytes(message.bytes, kMaxMessageSize);
        return message;
    } catch (const std::exception& error) {
        Log::Error(std::string("a message from the socket is dropped: ") + error.what());
        return {};
    }
}

std::vector<std::string> FrameStream::AddBytes(std::string_view bytes) {
    pendingBytes_ += bytes;
    std::vector<std::string> frames;
    size_t offset = 0;
    while (pendingBytes_.size() - offset >= 2) {
        const size_t frameLength = static_cast<unsigned char>(pendingBytes_[offset]) |
                                   static_cast<size_t>(static_cast<unsigned char>(pendingBytes_[offset + 1]))
                                       << 8;
        if (frameLength < kAnswerHeaderSize) throw std::runtime_error("the stream is out of step");
        if (pendingBytes_.size() - offset < frameLength + 2) break;
        frames.push_back(pendingBytes_.substr(offset + 2, frameLength));
        offset += frameLength + 2;
    }
    pendingBytes_.erase(0, offset);
    return frames;
}

} // namespace game
