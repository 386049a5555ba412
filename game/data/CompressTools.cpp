#include "game/data/CompressTools.h"

#include <stdexcept>

#include <zlib.h>

#include "game/data/GameEncryption.h"

namespace game {

namespace {
constexpr int kGzip = 16 + MAX_WBITS;
constexpr size_t kLargest = 256u << 20; // nothing that the game packs comes near it; a forged text may
} // namespace

std::string CompressTools::CompressString(std::string_view text) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzip, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("a text can't be packed: out of memory");
    std::string packed(deflateBound(&stream, text.size()), 0);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);

    return GameEncryption::ToBase64(packed);
}

std::string CompressTools::DecompressString(std::string_view packed) {
    std::string bytes = GameEncryption::FromBase64(packed);
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(bytes.data());
    stream.avail_in = static_cast<uInt>(bytes.size());
    if (inflateInit2(&stream, kGzip) != Z_OK)
        throw std::runtime_error("a text can't be unpacked: out of memory");
    std::string text;
    char part[16384];
    int state = Z_OK;
    while (state == Z_OK && text.size() < kLargest) {
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof(part);
        state = inflate(&stream, Z_NO_FLUSH);
        text.append(part, sizeof(part) - stream.avail_out);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END) throw std::runtime_error("a packed text is damaged");
    return text;
}

} // namespace game
