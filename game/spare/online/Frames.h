// How messages travel on the socket: packed when they are long, encrypted, with a checksum and their length.
//
//     to the server:    length of the rest (2 bytes), packed? (1), checksum (2), message
//     from the server:  length of the rest (2 bytes), protocol (2), packed? (1), checksum (2), message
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
    // As Modbus has it, its two bytes swapped.
    static uint16_t CalculateCrc16(std::string_view bytes);
};

std::string MakeSendData(std::string_view message); // throws for one that no frame can hold

struct SocketMessage {
    uint16_t protocol;
    std::string bytes;
};
// Of a frame without its length. None, with a log line, when it isn't what the server sent.
std::optional<SocketMessage> MakeReceiveData(std::string frame);

// Cuts frames out of a stream that comes in any pieces.
class FrameStream {
  public:
    // The frames that are whole now, without their lengths. Throws for a length that none can have.
    std::vector<std::string> Take(std::string_view bytes);

  private:
    std::string rest_;
};

} // namespace game
