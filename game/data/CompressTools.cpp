#include "game/data/CompressTools.h"

#include <stdexcept>

#include <zlib.h>

#include "game/data/GameEncryption.h"

namespace game {

namespace {

constexpr int kGzip = 16 + MAX_WBITS, kZlib = MAX_WBITS;
constexpr size_t kLargest = 256u << 20; // bytes; the game's own texts are far smaller

std::string Pack(std::string_view bytes, int format, int level) {
    z_stream stream{};
    if (deflateInit2(&stream, level, Z_DEFLATED, format, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("a text can't be packed: out of memory");
    std::string packed(deflateBound(&stream, bytes.size()), 0);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::string Unpack(std::string_view packed, int format, size_t most) {
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());
    if (inflateInit2(&stream, format) != Z_OK)
        throw std::runtime_error("a text can't be unpacked: out of memory");
    std::string text;
    char part[16384];
    int state = Z_OK;
    while (state == Z_OK && text.size() <= most) {
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof(part);
        state = inflate(&stream, Z_NO_FLUSH);
        text.append(part, sizeof(part) - stream.avail_out);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END || text.size() > most) throw std::runtime_error("a packed text is damaged");
    return text;
}

} // namespace

std::string CompressTools::CompressString(std::string_view text) {
    return GameEncryption::ToBase64(Pack(text, kGzip, Z_DEFAULT_COMPRESSION));
}
std::string CompressTools::DecompressString(std::string_view packed) {
    return Unpack(GameEncryption::FromBase64(packed), kGzip, kLargest);
}

std::string ZlibHelper::CompressBytes(std::string_view bytes, int level) {
    return Pack(bytes, kZlib, level);
}
std::string ZlibHelper::DeCompressBytes(std::string_view packed, size_t most) {
    return Unpack(packed, kZlib, most);
}

} // namespace game
