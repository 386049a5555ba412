// Checks paths and files from untrusted sources.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// Returns whether the path stays inside the folder to which it is appended.
bool StaysInside(std::string_view path);

// Returns the hash of a file in lower-case hex, or an empty string if it can't be read. `hashName` is
// "SHA256" or "MD5". Callable from any thread.
std::string FileDigest(const std::string& hashName, const std::string& path);

} // namespace engine
