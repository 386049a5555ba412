#include "engine/base/Utf8.h"

#include <algorithm>

namespace engine {

std::u32string FromUtf8(std::string_view text) {
    constexpr char32_t kReplacement = 0xFFFD;
    std::u32string characters;
    characters.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        auto firstByte = static_cast<unsigned char>(text[i++]);
        int followingBytes = firstByte < 0x80       ? 0
                             : firstByte >> 5 == 6  ? 1
                             : firstByte >> 4 == 14 ? 2
                             : firstByte >> 3 == 30 ? 3
                                                    : -1;
        if (followingBytes < 0) {
            characters += kReplacement;
            continue;
        }
        char32_t code = followingBytes == 0 ? firstByte : firstByte & (0x3Fu >> followingBytes);
        int readBytes = 0;
        for (; readBytes < followingBytes && i < text.size() && (text[i] & 0xC0) == 0x80; ++readBytes, ++i)
            code = code << 6 | (text[i] & 0x3Fu);
        constexpr char32_t kMinCodes[] = {0, 0x80, 0x800, 0x10000};
        bool isValid = readBytes == followingBytes && code >= kMinCodes[followingBytes] && code <= 0x10FFFF &&
                       (code < 0xD800 || code > 0xDFFF);
        characters += isValid ? code : kReplacement;
    }
    return characters;
}

std::string ToUtf8(std::u32string_view characters) {
    std::string text;
    for (char32_t code : characters) {
        auto addByte = [&](char32_t byte) { text += static_cast<char>(byte); };
        if (code < 0x80) {
            addByte(code);
        } else if (code < 0x800) {
            addByte(0xC0 | code >> 6), addByte(0x80 | (code & 0x3F));
        } else if (code < 0x10000) {
            addByte(0xE0 | code >> 12), addByte(0x80 | (code >> 6 & 0x3F)), addByte(0x80 | (code & 0x3F));
        } else {
            addByte(0xF0 | code >> 18), addByte(0x80 | (code >> 12 & 0x3F));
            addByte(0x80 | (code >> 6 & 0x3F)), addByte(0x80 | (code & 0x3F));
        }
    }
    return text;
}

std::string ForLog(std::string_view text) {
    constexpr size_t kMaxCharacters = 160;
    std::u32string line = FromUtf8(text.substr(0, kMaxCharacters * 4));
    bool isShortened = line.size() > kMaxCharacters || text.size() > kMaxCharacters * 4;
    line.resize(std::min(line.size(), kMaxCharacters));
    for (char32_t& letter : line)
        if (letter < ' ' || (letter >= 0x7F && letter < 0xA0)) letter = ' ';
    return ToUtf8(line) + (isShortened ? "…" : "");
}

} // namespace engine
