#include "engine/base/FromOutside.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <memory>

#include <fmt/format.h>
#include <openssl/evp.h>

namespace engine {

bool StaysInside(std::string_view path) {
    const std::filesystem::path pathParts(path);
    return pathParts.is_relative() && std::ranges::find(pathParts, "..") == pathParts.end();
}

std::string FileDigest(const std::string& hashName, const std::string& path) {
    const std::unique_ptr<std::FILE, decltype(&std::fclose)> file(std::fopen(path.c_str(), "rb"),
                                                                  std::fclose);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> digestContext(EVP_MD_CTX_new(),
                                                                                EVP_MD_CTX_free);
    const EVP_MD* algorithm = EVP_get_digestbyname(hashName.c_str());
    if (!file || !algorithm || !EVP_DigestInit_ex(digestContext.get(), algorithm, nullptr)) return "";
    static thread_local unsigned char buffer[1 << 16];
    for (size_t chunkSize; (chunkSize = std::fread(buffer, 1, sizeof buffer, file.get())) > 0;)
        EVP_DigestUpdate(digestContext.get(), buffer, chunkSize);
    if (std::ferror(file.get())) return ""; // for example, it is a folder
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int digestLength = 0;
    EVP_DigestFinal_ex(digestContext.get(), digest, &digestLength);
    std::string hex;
    for (unsigned int i = 0; i < digestLength; ++i) hex += fmt::format("{:02x}", digest[i]);
    return hex;
}

} // namespace engine
