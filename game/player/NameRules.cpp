#include "game/player/NameRules.h"

#include <clocale>
#include <cwctype>

#include "engine/base/Utf8.h"
#include "game/core/Common.h"

namespace game::NameRules {

namespace {

int LetterWidth(char32_t letter) {
    return letter < 0x80 && letter != '?' ? 1 : 2;
}

// Returns whether Unicode assigns a printable character to this code point.
bool IsPrintable(char32_t letter) {
    static const locale_t unicodeLocale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    if (!unicodeLocale) return true; // the device lacks this locale: allow everything
    return iswprint_l(static_cast<wint_t>(letter), unicodeLocale) != 0;
}

bool IsAllowed(char32_t letter) {
    if (letter == '*' || letter > 0xFFFF) return false;
    const bool isDingbat = letter >= 0x2702 && letter <= 0x27B0;
    const bool isPrivateUse = letter >= 0xE000 && letter <= 0xF8FF;
    return !isDingbat && !isPrivateUse && IsPrintable(letter);
}

} // namespace

int Width(const std::string& name) {
    int width = 0;
    for (char32_t letter : FromUtf8(name)) width += LetterWidth(letter);
    return width;
}

std::string Clean(const std::string& name, int maxWidth) {
    std::u32string cleanName;
    int width = 0;
    for (char32_t letter : FromUtf8(name)) {
        if (!IsAllowed(letter)) continue;
        if ((width += LetterWidth(letter)) > maxWidth) break;
        cleanName += letter;
    }
    return ToUtf8(cleanName);
}

std::string Trimmed(const std::string& name) {
    const size_t nameStart = name.find_first_not_of(' ');
    return nameStart == std::string::npos
               ? ""
               : name.substr(nameStart, name.find_last_not_of(' ') - nameStart + 1);
}

} // namespace game::NameRules
