#include "game/data/GameEncryption.h"

#include <algorithm>
#include <cctype>
#include <memory>
#include <stdexcept>

#include <fmt/format.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "engine/services/Settings.h"
#include "game/core/Common.h"
#include "game/core/FileTools.h"

namespace game {

namespace {

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
int Length(std::string_view text) {
    return static_cast<int>(text.size());
}

enum class Direction { Decrypt = 0, Encrypt = 1 };

std::string RunCipher(const EVP_CIPHER* cipher, Direction direction, std::string_view input,
                      std::string_view key, std::string_view iv) {
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                            EVP_CIPHER_CTX_free);
    std::string output(input.size() + 16, 0);
    auto* outputBytes = reinterpret_cast<unsigned char*>(output.data());
    int outputLength = 0, lastBlockLength = 0;
    if (!EVP_CipherInit_ex(context.get(), cipher, nullptr, Bytes(key), iv.empty() ? nullptr : Bytes(iv),
                           int(direction)) ||
        !EVP_CipherUpdate(context.get(), outputBytes, &outputLength, Bytes(input), Length(input)) ||
        !EVP_CipherFinal_ex(context.get(), outputBytes + outputLength, &lastBlockLength))
        throw std::runtime_error(direction == Direction::Encrypt ? "encryption failed"
                                                                 : "the text isn't encrypted with this key");
    output.resize(static_cast<size_t>(outputLength + lastBlockLength));
    return output;
}

// 32 bytes, wiped after use.
struct AesKey {
    std::string bytes = Settings::Text("socket.key");
    AesKey() {
        if (bytes.empty()) throw std::invalid_argument("获取无效");
        bytes.resize(32, '0');
    }
    ~AesKey() { OPENSSL_cleanse(bytes.data(), bytes.size()); }
};

std::string RunAes(Direction direction, std::string_view input) {
    return RunCipher(EVP_aes_256_ecb(), direction, input, AesKey().bytes, {});
}

// OpenSSL 3 no longer offers single DES by default. Triple DES with three equal keys gives the same result.
std::string RunDes(Direction direction, std::string_view input, std::string_view base64Key,
                   std::string_view base64Iv) {
    std::string key = GameEncryption::FromBase64(base64Key), iv = GameEncryption::FromBase64(base64Iv);
    if (key.size() != 8 || iv.size() != 8) throw std::invalid_argument("a DES key has 8 bytes");
    return RunCipher(EVP_des_ede3_cbc(), direction, input, key + key + key, iv);
}

std::string ToHex(std::string_view bytes, const char* byteFormat = "{:02x}") {
    std::string hex;
    for (char byte : bytes) hex += fmt::format(fmt::runtime(byteFormat), static_cast<unsigned char>(byte));
    return hex;
}

std::string ComputeDigest(const EVP_MD* algorithm, std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &length, algorithm, nullptr))
        throw std::runtime_error("this digest isn't available");
    return {reinterpret_cast<char*>(digest), length};
}

std::string ComputeHmac(const EVP_MD* algorithm, std::string_view text, std::string_view key) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    if (!HMAC(algorithm, key.data(), Length(key), Bytes(text), text.size(), digest, &length))
        throw std::runtime_error("this digest isn't available");
    return {reinterpret_cast<char*>(digest), length};
}

} // namespace

std::string GameEncryption::AESEncryptionByte(std::string_view bytes) {
    return RunAes(Direction::Encrypt, bytes);
}
std::string GameEncryption::AESDecryptionByte(std::string_view bytes) {
    return RunAes(Direction::Decrypt, bytes);
}
std::string GameEncryption::AESEncryptionString(std::string_view text) {
    return ToBase64(AESEncryptionByte(text));
}
std::string GameEncryption::AESDecryptionString(std::string_view base64) {
    return AESDecryptionByte(FromBase64(base64));
}

std::string GameEncryption::DESEncrypt(std::string_view text, std::string_view key, std::string_view iv) {
    return ToHex(RunDes(Direction::Encrypt, text, key, iv), "{:02X}");
}

std::string GameEncryption::DESDecrypt(std::string_view hex, std::string_view key, std::string_view iv) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 2) {
        std::string hexDigits(hex.substr(i, 2));
        if (hexDigits.size() != 2 ||
            hexDigits.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos)
            throw std::invalid_argument("the text to decrypt is no hex");
        bytes += static_cast<char>(std::stoi(hexDigits, nullptr, 16));
    }
    return RunDes(Direction::Decrypt, bytes, key, iv);
}

std::string GameEncryption::GetMD5(std::string_view bytes) {
    return ToHex(ComputeDigest(EVP_md5(), bytes));
}
std::string GameEncryption::GetFileMD5(const std::string& path) {
    std::string digest = GameUtil::GetFileMD5(path);
    std::ranges::transform(digest, digest.begin(), [](unsigned char c) { return std::tolower(c); });
    return digest;
}
std::string GameEncryption::GetSHA1(std::string_view text) {
    return ToHex(ComputeDigest(EVP_sha1(), text));
}
std::string GameEncryption::GetSHA256(std::string_view text) {
    return ToHex(ComputeDigest(EVP_sha256(), text));
}

std::string GameEncryption::GetHMACMD5(std::string_view text, std::string_view password) {
    return ToHex(ComputeHmac(EVP_md5(), text, password));
}
std::string GameEncryption::GetHMACSHA1(std::string_view text, std::string_view password) {
    return ToHex(ComputeHmac(EVP_sha1(), text, password));
}
std::string GameEncryption::GetHMACSHA256(std::string_view text, std::string_view key) {
    std::string hex = ToHex(ComputeHmac(EVP_sha256(), text, key), "{:02X}-");
    hex.pop_back();
    return hex;
}

std::string GameEncryption::ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, 0);
    text.resize(static_cast<size_t>(
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), Bytes(bytes), Length(bytes))));
    return text;
}

std::string GameEncryption::FromBase64(std::string_view text) {
    std::string bytes(text.size() / 4 * 3, 0);
    int length = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), Bytes(text), Length(text));
    size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    if (text.size() % 4 != 0 || length < 0) throw std::invalid_argument("the text is no Base64");
    bytes.resize(static_cast<size_t>(length) - padding);
    return bytes;
}

} // namespace game
