#include "desktop/DeskAccount.h"

#include <stdexcept>

#include <fmt/format.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include "engine/services/Settings.h"

namespace desktop {

namespace {

std::string Hex(const unsigned char* bytes, size_t count) {
    std::string hex;
    for (size_t i = 0; i < count; ++i) hex += fmt::format("{:02X}", bytes[i]);
    return hex;
}

const unsigned char* Bytes(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

} // namespace

std::string DeskAccount::Token(const std::string& id) {
    const std::string key = engine::Settings::Text("desk.key");
    unsigned char signature[SHA256_DIGEST_LENGTH];
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), Bytes(id), id.size(), signature, nullptr);
    return Hex(signature, sizeof(signature));
}

std::string RandomName(size_t bytes) {
    std::string drawn(bytes, 0);
    if (RAND_bytes(reinterpret_cast<unsigned char*>(drawn.data()), static_cast<int>(bytes)) != 1)
        throw std::runtime_error("this machine gives no random numbers");
    return Hex(Bytes(drawn), bytes);
}

std::string Digest(const std::string& secret) {
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(Bytes(secret), secret.size(), digest);
    return Hex(digest, sizeof(digest));
}

} // namespace desktop
