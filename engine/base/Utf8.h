// Converts between UTF-8 and single characters. Invalid UTF-8 becomes the replacement character.
#pragma once

#include <string>
#include <string_view>

namespace engine {

std::u32string FromUtf8(std::string_view text);
std::string ToUtf8(std::u32string_view characters);

// Prepares a text from an untrusted source for the log: one shortened line without control characters.
std::string ForLog(std::string_view text);

} // namespace engine
