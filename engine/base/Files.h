// Reads and writes whole files. An error never leaves a partly written one.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string PlainName(std::string_view path); // "Audio/kaijing.ogg" gives "kaijing"

std::optional<std::string> ReadFile(const std::string& path); // nullopt if it can't be read

// Writes a new file and then replaces the old one, which therefore survives a full disk, a killed process and
// a power cut. The data is on disk when this returns. Returns false and logs an error if it can't be written.
// `isReadableByOwnerOnly` keeps other users of the machine from reading the file.
bool WriteFile(const std::string& path, std::string_view bytes, bool isReadableByOwnerOnly = false);

// Flushes the file's folder to disk. Without it, a power cut can undo the creation, renaming or deletion of
// the file.
void FlushFolderOf(const std::string& path);

} // namespace engine
