// Texts as single characters. What is no valid UTF-8 becomes the replacement sign.
#pragma once

#include <string>
#include <string_view>

namespace engine {

std::u32string FromUtf8(std::string_view text);
std::string ToUtf8(std::u32string_view characters);

// What the log shows of a text from outside: a line at most, without the signs that steer a terminal.
std::string ForLog(std::string_view text);

} // namespace engine
