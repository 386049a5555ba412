// Looks at what came from outside before it is used.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// The path leads nowhere but below the folder that it is put behind.
bool StaysInside(std::string_view path);

// `kind`: "SHA256" or "MD5". In lower-case hex; empty when the file can't be read. From any thread.
std::string FileDigest(const std::string& kind, const std::string& file);

} // namespace engine
