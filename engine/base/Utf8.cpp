#include "engine/base/Utf8.h"

#include <algorithm>

namespace engine {

std::u32string FromUtf8(std::string_view text) {
    constexpr char32_t kReplacementCharacter = 0xFFFD;
    std::u32string characters;
    characters.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        auto firstByte = static_cast<unsigned char>(text[i++]);
        int followingByteCount = firstByte < 0x80       ? 0
                                 : firstByte >> 5 == 6  ? 1
                                 : firstByte >> 4 == 14 ? 2
                                 : firstByte >> 3 == 30 ? 3
                                                        : -1;
        if (followingByteCount < 0) {
            characters += kReplacementCharacter;
            continue;
        }
        char32_t codePoint = followingByteCount == 0 ? firstByte : firstByte & (0x3Fu >> followingByteCount);
        int readByteCount = 0;
        for (; readByteCount < followingByteCount && i < text.size() && (text[i] & 0xC0) == 0x80;
             ++readByteCount, ++i)
            codePoint = codePoint << 6 | (text[i] & 0x3Fu);
        constexpr char32_t kMinCodePoints[] = {0, 0x80, 0x800, 0x10000};
        bool isValid = readByteCount == followingByteCount &&
                       codePoint >= kMinCodePoints[followingByteCount] && codePoint <= 0x10FFFF &&
                       (codePoint < 0xD800 || codePoint > 0xDFFF);
        characters += isValid ? codePoint : kReplacementCharacter;
    }
    return characters;
}

std::string ToUtf8(std::u32string_view characters) {
    std::string text;
    for (char32_t codePoint : characters) {
        auto addByte = [&](char32_t byte) { text += static_cast<char>(byte); };
        if (codePoint < 0x80) {
            addByte(codePoint);
        } else if (codePoint < 0x800) {
            addByte(0xC0 | codePoint >> 6), addByte(0x80 | (codePoint & 0x3F));
        } else if (codePoint < 0x10000) {
            addByte(0xE0 | codePoint >> 12), addByte(0x80 | (codePoint >> 6 & 0x3F)),
                addByte(0x80 | (codePoint & 0x3F));
        } else {
            addByte(0xF0 | codePoint >> 18), addByte(0x80 | (codePoint >> 12 & 0x3F));
            addByte(0x80 | (codePoint >> 6 & 0x3F)), addByte(0x80 | (codePoint & 0x3F));
        }
    }
    return text;
}

std::string ForLog(std::string_view text) {
    constexpr size_t kMaxCharacters = 160;
    std::u32string line = FromUtf8(text.substr(0, kMaxCharacters * 4));
    bool isShortened = line.size() > kMaxCharacters || text.size() > kMaxCharacters * 4;
    line.resize(std::min(line.size(), kMaxCharacters));
    for (char32_t& character : line)
        if (character < ' ' || (character >= 0x7F && character < 0xA0)) character = ' ';
    return ToUtf8(line) + (isShortened ? "…" : "");
}

} // namespace engine
