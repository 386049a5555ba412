// Texts that travel packed, such as the cloud archive: UTF-8, gzip, Base64.
#pragma once

#include <string>
#include <string_view>

namespace game {

class CompressTools {
  public:
    static std::string CompressString(std::string_view text);
    // Throws when it is no such text, or a damaged one.
    static std::string DecompressString(std::string_view packed);
};

// The same without Base64, as a zlib stream: what travels on the socket. `level`: 1 quick to 9 small.
class ZlibHelper {
  public:
    static std::string CompressBytes(std::string_view bytes, int level);
    // Throws for what is none, damaged, or longer than `most` when unpacked.
    static std::string DeCompressBytes(std::string_view packed, size_t most = 256u << 20);
};

} // namespace game
