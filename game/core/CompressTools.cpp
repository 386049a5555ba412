#include "game/core/CompressTools.h"

#include <openssl/evp.h>
#include <zlib.h>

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

    std::string letters((packed.size() + 2) / 3 * 4 + 1, 0); // OpenSSL ends it with a zero
    letters.resize(static_cast<size_t>(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(letters.data()),
                                                       reinterpret_cast<const unsigned char*>(packed.data()),
                                                       static_cast<int>(packed.size()))));
    return letters;
}

std::string CompressTools::DecompressString(std::string_view packed) {
    std::string bytes(packed.size() / 4 * 3, 0);
    int length = packed.size() % 4 ? -1
                                   : EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                                                     reinterpret_cast<const unsigned char*>(packed.data()),
                                                     static_cast<int>(packed.size()));
    if (length <= 0) throw std::runtime_error("a packed text is no Base64");

    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(bytes.data());
    stream.avail_in = static_cast<uInt>(length);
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
