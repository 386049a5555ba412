// Encryption, digests and Base64. Texts are UTF-8; bytes are passed as std::string. Throws if the input can't
// be decrypted, decoded or read.
#pragma once

#include <string>
#include <string_view>

namespace game {

class GameEncryption {
  public:
    // AES-256 with the key that the game shares with its socket server ("socket.key" in the settings).
    static std::string AESEncryptionByte(std::string_view bytes);
    static std::string AESDecryptionByte(std::string_view bytes);
    static std::string AESEncryptionString(std::string_view text); // as Base64
    static std::string AESDecryptionString(std::string_view base64);

    // DES in CBC mode. Key and initial vector are 8 bytes in Base64; the result is upper-case hex.
    static std::string DESEncrypt(std::string_view text, std::string_view key, std::string_view iv);
    static std::string DESDecrypt(std::string_view hex, std::string_view key, std::string_view iv);
    static std::string DESEncrypt(std::string_view text, std::string_view key) {
        return DESEncrypt(text, key, key);
    }
    static std::string DESDecrypt(std::string_view hex, std::string_view key) {
        return DESDecrypt(hex, key, key);
    }

    // Lower-case hex.
    static std::string GetMD5(std::string_view bytes);
    static std::string GetFileMD5(const std::string& path);
    static std::string GetSHA1(std::string_view text);
    static std::string GetSHA256(std::string_view text);
    static std::string GetHMACMD5(std::string_view text, std::string_view password);
    static std::string GetHMACSHA1(std::string_view text, std::string_view password);
    static std::string GetHMACSHA256(std::string_view text, std::string_view key); // "0A-1B-…"

    static std::string ToBase64(std::string_view bytes);
    static std::string FromBase64(std::string_view text);
};

} // namespace game
