#include "game/core/FileTools.h"

#include <cerrno>
#include <filesystem>
#include <memory>
#include <sstream>
#include <system_error>

#include <fcntl.h>
#include <fmt/format.h>
#include <openssl/evp.h>
#include <unistd.h>

#include "engine/base/Files.h"
#include "game/core/GameDebug.h"

namespace game {

namespace {

[[noreturn]] void ThrowFileError(const std::string& path) {
    throw std::system_error(errno, std::generic_category(), path);
}

struct OpenFile {
    int descriptor;
    OpenFile(const std::string& path, int flags) : descriptor(open(path.c_str(), flags | O_CLOEXEC, 0666)) {
        if (descriptor < 0) ThrowFileError(path);
    }
    OpenFile(const OpenFile&) = delete;
    ~OpenFile() { close(descriptor); }
};

} // namespace

bool FileTools::WriteFile(const std::string& path, std::string_view text) {
    if (engine::WriteFile(path, text)) return true;
    GameDebug::LogError("写入文件异常：" + path);
    return false;
}

std::optional<std::string> FileTools::ReadFie(const std::string& path) {
    std::optional<std::string> text;
    if (!GameUtil::ExistsFile(path))
        GameDebug::LogError("文件不存在：" + path);
    else if (text = engine::ReadFile(path); !text)
        GameDebug::LogError("读取文件异常：" + path);
    return text;
}

bool GameUtil::ExistsFile(const std::string& path) {
    std::error_code ignored;
    return std::filesystem::is_regular_file(path, ignored);
}

bool GameUtil::ExistsDic(const std::string& folder) {
    std::error_code ignored;
    return std::filesystem::is_directory(folder, ignored);
}

void GameUtil::CreateDic(const std::string& folder) {
    std::filesystem::create_directories(folder);
}

void GameUtil::DeleteFile(const std::string& path) {
    if (unlink(path.c_str()) != 0 && errno != ENOENT) ThrowFileError(path);
}

int64_t GameUtil::GetFileLength(const std::string& path) {
    std::error_code error;
    auto length = std::filesystem::file_size(path, error);
    return error ? 0 : static_cast<int64_t>(length);
}

std::string GameUtil::ReadFileString(const std::string& path) {
    if (auto text = engine::ReadFile(path)) return *std::move(text);
    ThrowFileError(path);
}

std::string GameUtil::ReadFileBytes(const std::string& path) {
    return ReadFileString(path);
}

std::vector<std::string> GameUtil::ReadFileStrings(const std::string& path) {
    std::vector<std::string> lines;
    std::istringstream stream(ReadFileString(path));
    for (std::string line; std::getline(stream, line);) {
        if (line.ends_with('\r')) line.pop_back();
        lines.push_back(line);
    }
    return lines;
}

bool GameUtil::WriteFile(const std::string& path, std::string_view bytes, size_t length) {
    OpenFile file(path, O_WRONLY | O_CREAT | O_APPEND);
    const off_t oldLength = lseek(file.descriptor, 0, SEEK_END);
    for (bytes = bytes.substr(0, length); !bytes.empty();) {
        ssize_t bytesWritten = write(file.descriptor, bytes.data(), bytes.size());
        if (bytesWritten > 0)
            bytes.remove_prefix(static_cast<size_t>(bytesWritten));
        else if (errno != EINTR)
            return ftruncate(file.descriptor, oldLength) != 0 && false;
    }
    return true;
}

std::string GameUtil::GetFileMD5(const std::string& path) {
    OpenFile file(path, O_RDONLY);
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    EVP_DigestInit_ex(context.get(), EVP_md5(), nullptr);
    std::string buffer(1 << 16, 0);
    for (ssize_t bytesRead; (bytesRead = read(file.descriptor, buffer.data(), buffer.size())) != 0;) {
        if (bytesRead > 0)
            EVP_DigestUpdate(context.get(), buffer.data(), static_cast<size_t>(bytesRead));
        else if (errno != EINTR)
            ThrowFileError(path);
    }
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned digestLength = 0;
    if (!EVP_DigestFinal_ex(context.get(), digest, &digestLength))
        throw std::runtime_error("MD5 isn't available");
    return fmt::format("{:02X}", fmt::join(digest, digest + digestLength, ""));
}

} // namespace game
