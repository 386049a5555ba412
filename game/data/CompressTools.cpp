#include "game/data/CompressTools.h"

#include <stdexcept>

#include <zlib.h>

#include "game/data/GameEncryption.h"

namespace game {

namespace {

constexpr int kGzipWindowBits = 16 + MAX_WBITS, kZlibWindowBits = MAX_WBITS;
constexpr size_t kMaxTextSize = 256u << 20; // bytes; the game's own texts are far smaller

std::string PackBytes(std::string_view bytes, int windowBits, int level) {
    z_stream stream{};
    if (deflateInit2(&stream, level, Z_DEFLATED, windowBits, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("a text can't be packed: out of memory");
    std::string packedBytes(deflateBound(&stream, bytes.size()), 0);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(packedBytes.data());
    stream.avail_out = static_cast<uInt>(packedBytes.size());
    deflate(&stream, Z_FINISH);
    packedBytes.resize(stream.total_out);
    deflateEnd(&stream);
    return packedBytes;
}

std::string UnpackBytes(std::string_view packedBytes, int windowBits, size_t maxSize) {
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packedBytes.data()));
    stream.avail_in = static_cast<uInt>(packedBytes.size());
    if (inflateInit2(&stream, windowBits) != Z_OK)
        throw std::runtime_error("a text can't be unpacked: out of memory");
    std::string unpackedBytes;
    char buffer[16384];
    int status = Z_OK;
    while (status == Z_OK && unpackedBytes.size() <= maxSize) {
        stream.next_out = reinterpret_cast<Bytef*>(buffer);
        stream.avail_out = sizeof(buffer);
        status = inflate(&stream, Z_NO_FLUSH);
        unpackedBytes.append(buffer, sizeof(buffer) - stream.avail_out);
    }
    inflateEnd(&stream);
    if (status != Z_STREAM_END || unpackedBytes.size() > maxSize)
        throw std::runtime_error("a packed text is damaged");
    return unpackedBytes;
}

} // namespace

std::string CompressTools::CompressString(std::string_view text) {
    return GameEncryption::ToBase64(PackBytes(text, kGzipWindowBits, Z_DEFAULT_COMPRESSION));
}
std::string CompressTools::DecompressString(std::string_view packedText) {
    return UnpackBytes(GameEncryption::FromBase64(packedText), kGzipWindowBits, kMaxTextSize);
}

std::string ZlibHelper::CompressBytes(std::string_view bytes, int level) {
    return PackBytes(bytes, kZlibWindowBits, level);
}
std::string ZlibHelper::DeCompressBytes(std::string_view packedBytes, size_t maxSize) {
    return UnpackBytes(packedBytes, kZlibWindowBits, maxSize);
}

} // namespace game
