// Whole files, read and written so that an error never leaves half of one.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string PlainName(std::string_view path); // "Audio/kaijing.ogg" gives "kaijing"

std::optional<std::string> ReadFile(const std::string& path); // none when it can't be read

// Writes beside the file and renames: a full disk, a killed process or a power cut leaves the old one whole,
// and what is written when this returns stays. False, with a log line, when it can't be written. `ownerOnly`
// keeps other users of the machine from reading it.
bool WriteFile(const std::string& path, std::string_view bytes, bool ownerOnly = false);

// Waits until the disk has the file's name, or that it is gone: a file is on the disk without it, and not
// found.
void KeepNameOf(const std::string& path);

} // namespace engine
