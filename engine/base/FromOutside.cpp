#include "engine/base/FromOutside.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <memory>

#include <fmt/format.h>
#include <openssl/evp.h>

namespace engine {

bool StaysInside(std::string_view path) {
    const std::filesystem::path parts(path);
    return parts.is_relative() && std::ranges::find(parts, "..") == parts.end();
}

std::string FileDigest(const std::string& kind, const std::string& file) {
    const std::unique_ptr<std::FILE, decltype(&std::fclose)> bytes(std::fopen(file.c_str(), "rb"),
                                                                   std::fclose);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> digest(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    const EVP_MD* method = EVP_get_digestbyname(kind.c_str());
    if (!bytes || !method || !EVP_DigestInit_ex(digest.get(), method, nullptr)) return "";
    static thread_local unsigned char part[1 << 16];
    for (size_t size; (size = std::fread(part, 1, sizeof part, bytes.get())) > 0;)
        EVP_DigestUpdate(digest.get(), part, size);
    if (std::ferror(bytes.get())) return ""; // for example, it is a folder
    unsigned char result[EVP_MAX_MD_SIZE];
    unsigned int length = 0;
    EVP_DigestFinal_ex(digest.get(), result, &length);
    std::string hex;
    for (unsigned int i = 0; i < length; ++i) hex += fmt::format("{:02x}", result[i]);
    return hex;
}

} // namespace engine
