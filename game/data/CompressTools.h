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

} // namespace game
