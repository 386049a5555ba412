// Files by path. What can't be opened or read throws, except in FileTools, which logs it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

namespace FileTools {

bool WriteFile(const std::string& path, std::string_view text); // in place of what was there
std::optional<std::string> ReadFie(const std::string& path);

} // namespace FileTools

namespace GameUtil {

bool ExistsFile(const std::string& path);
inline bool IsExists(const std::string& path) {
    return ExistsFile(path);
}
bool ExistsDic(const std::string& folder);
void CreateDic(const std::string& folder);      // and those above it
void DeleteFile(const std::string& path);       // one that isn't there is no error
int64_t GetFileLength(const std::string& path); // 0 when there is none

std::string ReadFileString(const std::string& path);
std::string ReadFileBytes(const std::string& path);
std::vector<std::string> ReadFileStrings(const std::string& path); // its lines

// Appends the first `length` bytes. A file that can't be opened throws; one that can't take them all (the
// disk is full) gives false and is as long as before.
bool WriteFile(const std::string& path, std::string_view bytes, size_t length);

std::string GetFileMD5(const std::string& path); // in upper case

} // namespace GameUtil

} // namespace game
