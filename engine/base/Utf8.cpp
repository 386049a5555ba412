#include "engine/base/Utf8.h"

#include <algorithm>

namespace engine {

std::u32string FromUtf8(std::string_view text) {
    constexpr char32_t kUnreadable = 0xFFFD;
    std::u32string characters;
    characters.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        auto first = static_cast<unsigned char>(text[i++]);
        int more = first < 0x80 ? 0 : first >> 5 == 6 ? 1 : first >> 4 == 14 ? 2 : first >> 3 == 30 ? 3 : -1;
        if (more < 0) {
            characters += kUnreadable;
            continue;
        }
        char32_t code = more == 0 ? first : first & (0x3Fu >> more);
        int read = 0;
        for (; read < more && i < text.size() && (text[i] & 0xC0) == 0x80; ++read, ++i)
            code = code << 6 | (text[i] & 0x3Fu);
        constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
        bool sound =
            read == more && code >= kSmallest[more] && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
        characters += sound ? code : kUnreadable;
    }
    return characters;
}

std::string ToUtf8(std::u32string_view characters) {
    std::string text;
    for (char32_t code : characters) {
        auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
        if (code < 0x80) {
            add(code);
        } else if (code < 0x800) {
            add(0xC0 | code >> 6), add(0x80 | (code & 0x3F));
        } else if (code < 0x10000) {
            add(0xE0 | code >> 12), add(0x80 | (code >> 6 & 0x3F)), add(0x80 | (code & 0x3F));
        } else {
            add(0xF0 | code >> 18), add(0x80 | (code >> 12 & 0x3F));
            add(0x80 | (code >> 6 & 0x3F)), add(0x80 | (code & 0x3F));
        }
    }
    return text;
}

std::string ForLog(std::string_view text) {
    constexpr size_t kLongest = 160;
    std::u32string line = FromUtf8(text.substr(0, kLongest * 4));
    bool cut = line.size() > kLongest || text.size() > kLongest * 4;
    line.resize(std::min(line.size(), kLongest));
    for (char32_t& letter : line)
        if (letter < ' ' || (letter >= 0x7F && letter < 0xA0)) letter = ' ';
    return ToUtf8(line) + (cut ? "…" : "");
}

} // namespace engine
