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

[[noreturn]] void Throw(const std::string& path) {
    throw std::system_error(errno, std::generic_category(), path);
}

struct OpenFile {
    int number;
    OpenFile(const std::string& path, int how) : number(open(path.c_str(), how | O_CLOEXEC, 0666)) {
        if (number < 0) Throw(path);
    }
    OpenFile(const OpenFile&) = delete;
    ~OpenFile() { close(number); }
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
    std::error_code none;
    return std::filesystem::is_regular_file(path, none);
}

bool GameUtil::ExistsDic(const std::string& folder) {
    std::error_code none;
    return std::filesystem::is_directory(folder, none);
}

void GameUtil::CreateDic(const std::string& folder) {
    std::filesystem::create_directories(folder);
}

void GameUtil::DeleteFile(const std::string& path) {
    if (unlink(path.c_str()) != 0 && errno != ENOENT) Throw(path);
}

int64_t GameUtil::GetFileLength(const std::string& path) {
    std::error_code missing;
    auto length = std::filesystem::file_size(path, missing);
    return missing ? 0 : static_cast<int64_t>(length);
}

std::string GameUtil::ReadFileString(const std::string& path) {
    if (auto text = engine::ReadFile(path)) return *std::move(text);
    Throw(path);
}

std::string GameUtil::ReadFileBytes(const std::string& path) {
    return ReadFileString(path);
}

std::vector<std::string> GameUtil::ReadFileStrings(const std::string& path) {
    std::vector<std::string> lines;
    std::istringstream text(ReadFileString(path));
    for (std::string line; std::getline(text, line);) {
        if (line.ends_with('\r')) line.pop_back();
        lines.push_back(line);
    }
    return lines;
}

bool GameUtil::WriteFile(const std::string& path, std::string_view bytes, size_t length) {
    OpenFile file(path, O_WRONLY | O_CREAT | O_APPEND);
    const off_t before = lseek(file.number, 0, SEEK_END);
    for (bytes = bytes.substr(0, length); !bytes.empty();) {
        ssize_t put = write(file.number, bytes.data(), bytes.size());
        if (put > 0)
            bytes.remove_prefix(static_cast<size_t>(put));
        else if (errno != EINTR)
            return ftruncate(file.number, before) != 0 && false;
    }
    return true;
}

std::string GameUtil::GetFileMD5(const std::string& path) {
    OpenFile file(path, O_RDONLY);
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> sum(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    EVP_DigestInit_ex(sum.get(), EVP_md5(), nullptr);
    std::string part(1 << 16, 0);
    for (ssize_t got; (got = read(file.number, part.data(), part.size())) != 0;) {
        if (got > 0)
            EVP_DigestUpdate(sum.get(), part.data(), static_cast<size_t>(got));
        else if (errno != EINTR)
            Throw(path);
    }
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    if (!EVP_DigestFinal_ex(sum.get(), digest, &length)) throw std::runtime_error("MD5 isn't available");
    return fmt::format("{:02X}", fmt::join(digest, digest + length, ""));
}

} // namespace game
