// The format of messages on the socket: compressed if long, encrypted, with a checksum and their length.
//
//     to the server:    length of the rest (2 bytes), compressed? (1), checksum (2), message
//     from the server:  length of the rest (2 bytes), protocol (2), compressed? (1), checksum (2), message
//
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class Crc16 {
  public:
    // CRC-16/MODBUS with its two bytes swapped.
    static uint16_t CalculateCrc16(std::string_view bytes);
};

std::string MakeSendData(std::string_view message); // throws if the message is too long for a frame

struct SocketMessage {
    uint16_t protocol;
    std::string bytes;
};
// Decodes a frame without its length. Logs an error and returns nothing if the frame is damaged.
std::optional<SocketMessage> MakeReceiveData(std::string frame);

// Splits a byte stream into frames. The stream may arrive in pieces of any size.
class FrameStream {
  public:
    // Adds `bytes`, and returns all frames that are complete now, without their lengths. Throws if a length
    // is invalid.
    std::vector<std::string> AddBytes(std::string_view bytes);

  private:
    std::string pendingBytes_;
};

} // namespace game
