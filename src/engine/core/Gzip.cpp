/*
 * Packs bytes into gzip format in one step and unpacks them piece by piece under a size limit.
 * Packing reserves zlib's upper bound first and then cuts the result to its true length. Unpacking
 * lets its buffer grow as output arrives and joins the output of several gzip parts that follow
 * one another.
 */
#include "engine/core/Gzip.hpp"
#include "engine/core/Archive.hpp"
#include <climits>
#include <zlib.h>

constexpr int GZIP_WINDOW = 15 + 16;   // the largest window, with a gzip header
constexpr size_t FIRST_BUFFER = 1 << 16;

Bytes Gzip::Pack(ByteView plain) {
    // zlib counts the input in an unsigned int, so a longer size would be cut short.
    if (plain.size() > UINT_MAX) throw ArchiveError("Too much for gzip at once");
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, GZIP_WINDOW, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    Bytes packed(deflateBound(&stream, plain.size()));
    stream.next_in = const_cast<uint8_t*>(plain.data());
    stream.avail_in = unsigned(plain.size());
    stream.next_out = packed.data();
    stream.avail_out = unsigned(packed.size());
    deflate(&stream, Z_FINISH);   // cannot fail with room for everything
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

Bytes Gzip::Unpack(ByteView packed, size_t limit) {
    if (packed.size() > UINT_MAX) throw ArchiveError("Too much for gzip at once");
    z_stream stream{};
    if (inflateInit2(&stream, GZIP_WINDOW) != Z_OK) throw std::bad_alloc();
    // Frees zlib's state on each way out, including the throws below.
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);
    stream.next_in = const_cast<uint8_t*>(packed.data());
    stream.avail_in = unsigned(packed.size());

    // The size that the data itself names is not believed: memory grows with what really comes out.
    Bytes plain;
    size_t filled = 0;
    int result = Z_OK;
    // Empty input enters the loop too, and is reported as ending too early.
    while (result != Z_STREAM_END || stream.avail_in > 0) {
        if (result == Z_STREAM_END) inflateReset(&stream);   // another part follows
        // The buffer doubles from 64 KiB, but stops one byte above the limit. That byte is what
        // reveals too much data: with a limit of 100 the buffer holds 101, and a 101st byte
        // throws.
        if (filled == plain.size()) plain.resize(std::min(std::max(filled * 2, FIRST_BUFFER), limit + 1));
        stream.next_out = plain.data() + filled;
        stream.avail_out = unsigned(std::min<size_t>(plain.size() - filled, UINT_MAX));
        result = inflate(&stream, Z_NO_FLUSH);
        filled = size_t(stream.next_out - plain.data());
        if (filled > limit) throw ArchiveError("gzip data of more than " + std::to_string(limit) + " bytes");
        if (result == Z_BUF_ERROR) throw ArchiveError("gzip data that ends too early");
        if (result != Z_OK && result != Z_STREAM_END) throw ArchiveError("Damaged gzip data");
    }
    plain.resize(filled);
    return plain;
}
