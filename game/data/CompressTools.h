// Compresses texts for transfer, such as the cloud archive: UTF-8, gzip, then Base64.
#pragma once

#include <string>
#include <string_view>

namespace game {

class CompressTools {
  public:
    static std::string CompressString(std::string_view text);
    // Throws if the text isn't in this format or is damaged.
    static std::string DecompressString(std::string_view packedText);
};

// Compresses socket messages as zlib streams, without Base64. `level`: 1 = fastest, 9 = smallest.
class ZlibHelper {
  public:
    static std::string CompressBytes(std::string_view bytes, int level);
    // Throws if the stream is invalid, or longer than `maxSize` bytes once it is decompressed.
    static std::string DeCompressBytes(std::string_view packedBytes, size_t maxSize = 256u << 20);
};

} // namespace game
