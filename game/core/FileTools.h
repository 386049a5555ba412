// Reads and writes files. If one can't be opened or read, `GameUtil` throws, and `FileTools` logs an error.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

namespace FileTools {

bool WriteFile(const std::string& path, std::string_view text); // replaces the old content
std::optional<std::string> ReadFie(const std::string& path);

} // namespace FileTools

namespace GameUtil {

bool ExistsFile(const std::string& path);
inline bool IsExists(const std::string& path) {
    return ExistsFile(path);
}
bool ExistsDic(const std::string& folder);
void CreateDic(const std::string& folder);      // and its parent folders
void DeleteFile(const std::string& path);       // does nothing if it is missing
int64_t GetFileLength(const std::string& path); // 0 if it is missing

std::string ReadFileString(const std::string& path);
std::string ReadFileBytes(const std::string& path);
std::vector<std::string> ReadFileStrings(const std::string& path); // its lines

// Appends the first `length` bytes. Throws if the file can't be opened. If there isn't room for all bytes,
// removes them again and returns false.
bool WriteFile(const std::string& path, std::string_view bytes, size_t length);

std::string GetFileMD5(const std::string& path); // in upper case

} // namespace GameUtil

} // namespace game
