#include "desktop/DeskAccount.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <stdexcept>

#include <fmt/format.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include "engine/base/Files.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"

namespace desktop {

using engine::Settings;

namespace {

std::string ToHex(const unsigned char* bytes, size_t count) {
    std::string hex;
    for (size_t i = 0; i < count; ++i) hex += fmt::format("{:02X}", bytes[i]);
    return hex;
}

const unsigned char* AsBytes(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

// Reads the key, or creates it. If the disk is full, the new key lasts only until the program ends.
std::string LoadOrCreateKey(const std::string& file) {
    static std::mutex mutex; // the server calls this on its own threads
    static std::map<std::string, std::string> keysByFile;
    std::lock_guard lock(mutex);
    std::string& key = keysByFile[file];
    if (key.empty()) key = engine::ReadFile(file).value_or("");
    if (key.empty()) engine::WriteFile(file, key = RandomName(32), true);
    return key;
}

std::string SigningKey() {
    if (const std::string key = Settings::Text("desk.key"); !key.empty()) return key;
    const std::string file = Settings::Text("desk.keyFile");
    return LoadOrCreateKey(
        !file.empty() ? file : DeskAccount::KeyFile(engine::Application::DataFolder() + "/server"));
}

} // namespace

std::string DeskAccount::KeyFile(const std::string& folder) {
    namespace fs = std::filesystem;
    std::error_code error; // ignored: if the folder is missing, `LoadOrCreateKey` logs an error
    fs::create_directories(folder, error);
    fs::permissions(folder, fs::perms::owner_all, error);
    const std::string file = fs::absolute(folder).lexically_normal() / "desk.key";
    LoadOrCreateKey(file);
    return file;
}

std::string DeskAccount::Token(const std::string& id) {
    const std::string key = SigningKey();
    unsigned char signature[SHA256_DIGEST_LENGTH];
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), AsBytes(id), id.size(), signature, nullptr);
    return ToHex(signature, sizeof(signature));
}

std::string RandomName(size_t byteCount) {
    std::string randomBytes(byteCount, 0);
    if (RAND_bytes(reinterpret_cast<unsigned char*>(randomBytes.data()), static_cast<int>(byteCount)) != 1)
        throw std::runtime_error("this machine gives no random numbers");
    return ToHex(AsBytes(randomBytes), byteCount);
}

std::string Digest(const std::string& secret) {
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(AsBytes(secret), secret.size(), digest);
    return ToHex(digest, sizeof(digest));
}

} // namespace desktop
