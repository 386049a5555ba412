// Converts A to Z only. For file names and hashes.
#pragma once

#include <algorithm>
#include <string>

namespace game {

inline std::string LowerCase(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(), [](char letter) {
        return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
    });
    return text;
}

} // namespace game
