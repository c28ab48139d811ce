/*
 * Packs and unpacks the zlib and gzip forms with zlib. Both directions share one function for the
 * two forms, told apart by the window bits. `unpack` hands out the content in blocks, and its
 * callers decide what becomes of them: `unpackInto` collects them up to a limit, `inflatesBeyond`
 * adds up their sizes.
 */
#include "engine/data/Compression.h"

#include <zlib.h>

#include <memory>

#include "engine/object/Error.h"

namespace dorvo::compression {
namespace {

constexpr int zlibForm = MAX_WBITS, gzipForm = MAX_WBITS + 16;

Bytes pack(std::string_view content, int form) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, form, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw Error("no memory to compress");
    // The bound is the most that this content can take, so a single call with `Z_FINISH` is
    // enough, and the rest is cut off afterwards.
    Bytes packed(deflateBound(&stream, content.size()));
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(content.data()));
    stream.avail_in = static_cast<uInt>(content.size());
    stream.next_out = packed.data();
    stream.avail_out = static_cast<uInt>(packed.size());
    ::deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

/// Hands one stream's content to `take`, until that answers false, and cuts what was read off the input. Answers as
/// zlib does.
int unpack(std::string_view& packed, int form, const auto& take) {
    z_stream stream{};
    if (inflateInit2(&stream, form) != Z_OK) throw Error("no memory to unpack");
    // `take` may throw, as that of `unpackInto` does, and the stream has to be released then too.
    std::unique_ptr<z_stream, decltype(&inflateEnd)> ending(&stream, inflateEnd);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());
    int result = Z_OK;
    while (result == Z_OK) {
        Bytef block[16384];
        stream.next_out = block;
        stream.avail_out = sizeof block;
        result = ::inflate(&stream, Z_NO_FLUSH);
        if (!take(block, sizeof block - stream.avail_out)) break;
    }
    // What zlib left unread stays in the view. `gunzip` finds the next member there.
    packed.remove_prefix(packed.size() - stream.avail_in);
    return result;
}

void unpackInto(Bytes& content, std::string_view& packed, int form, std::size_t largest) {
    int result = unpack(packed, form, [&](const Bytef* block, std::size_t count) {
        // The content never exceeds `largest`, so the difference can't wrap. With 8 of 10 bytes
        // filled, 3 more are refused.
        if (count > largest - content.size())
            throw FormatError("the compressed content is larger than " + std::to_string(largest) + " bytes");
        content.insert(content.end(), block, block + count);
        return true;
    });
    if (result != Z_STREAM_END)
        throw FormatError(result == Z_BUF_ERROR ? "the compressed content is cut off"
                                                : "the content isn't compressed or is damaged");
}

}  // namespace

Bytes deflate(std::string_view content) { return pack(content, zlibForm); }

Bytes inflate(std::string_view packed, std::size_t largest) {
    Bytes content;
    unpackInto(content, packed, zlibForm, largest);
    return content;
}

bool inflatesBeyond(std::string_view packed, std::size_t size) {
    std::size_t total = 0;
    // Stops at the first block that passes the size: for 20000 bytes that is the second one of
    // 16384.
    unpack(packed, zlibForm, [&](const Bytef*, std::size_t count) { return (total += count) <= size; });
    return total > size;
}

Bytes gzip(std::string_view content) { return pack(content, gzipForm); }

Bytes gunzip(std::string_view packed, std::size_t largest) {
    Bytes content;
    // The two bytes begin a gzip member; other bytes behind a member are passed over. The members
    // share `content`, so the limit holds for their sum.
    do unpackInto(content, packed, gzipForm, largest);
    while (packed.starts_with("\x1F\x8B"));
    return content;
}

}  // namespace dorvo::compression
