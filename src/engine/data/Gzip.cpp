/*
 * Packs and unpacks whole blocks of bytes as gzip in memory, through zlib. Both functions hold a
 * Stream, whose destructor frees zlib's state on every way out, also when they throw.
 */
#include "engine/data/Gzip.h"

#include "engine/base/Error.h"

#include <zlib.h>

namespace eng {

namespace {

constexpr int GzipFrame = 15 + 16; // largest window; 16 asks zlib for gzip's own header and check sum

struct Stream : z_stream {
    int (*finish)(z_stream*);

    Stream(ByteView input, int (*finish)(z_stream*))
        : z_stream{}
        , finish(finish)
    {
        next_in = const_cast<uint8_t*>(input.data());
        avail_in = static_cast<uInt>(input.size());
    }
    Stream(const Stream&) = delete;
    Stream& operator=(const Stream&) = delete;
    ~Stream() { finish(this); }
};

} // namespace

Bytes gzip(ByteView bytes)
{
    Stream stream(bytes, deflateEnd);
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipFrame, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw Error(ErrorKind::InvalidState, "packing can't start");
    // Asked after deflateInit2, since the bound depends on its settings. With that much room a
    // single deflate call must reach the end.
    Bytes packed(deflateBound(&stream, static_cast<uLong>(bytes.size())));
    stream.next_out = packed.data();
    stream.avail_out = static_cast<uInt>(packed.size());
    if (deflate(&stream, Z_FINISH) != Z_STREAM_END)
        throw Error(ErrorKind::InvalidState, "packing failed");
    packed.resize(stream.total_out);
    return packed;
}

Bytes gunzip(ByteView packed, size_t largest)
{
    Stream stream(packed, inflateEnd);
    if (inflateInit2(&stream, GzipFrame) != Z_OK)
        throw Error(ErrorKind::InvalidState, "unpacking can't start");
    Bytes bytes;
    size_t size = 0;
    while (true) {
        // True in the first round too: 100 packed bytes give room for 464, then for 992. The 64
        // keep an empty input from a buffer of size zero.
        if (size == bytes.size())
            bytes.resize(std::max<size_t>(packed.size() * 4, size * 2) + 64);
        stream.next_out = bytes.data() + size;
        stream.avail_out = static_cast<uInt>(bytes.size() - size);
        const int result = inflate(&stream, Z_NO_FLUSH);
        // Counted from the buffer, since inflateReset sets total_out back to zero between joined
        // files.
        size = bytes.size() - stream.avail_out;
        if (size > largest)
            throw Error(ErrorKind::InvalidData, "packed data is too large");
        if (result == Z_STREAM_END) {
            if (stream.avail_in == 0)
                break;
            inflateReset(&stream); // gzip files may follow one another
        } else if (result != Z_OK || (stream.avail_in == 0 && stream.avail_out > 0)) {
            // Input that runs out while room is left lacks its end, so it was cut short; with a
            // full buffer more output may still wait.
            throw Error(ErrorKind::InvalidData, "damaged packed data");
        }
    }
    bytes.resize(size);
    return bytes;
}

} // namespace eng
