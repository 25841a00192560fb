#include "platform/crypto/Gzip.h"

#include <zlib.h>

#include <algorithm>
#include <stdexcept>

namespace Gzip {

namespace {

constexpr int GzipWindow = 15 + 16;    // the largest window, with gzip's header
constexpr int MemoryLevel = 8;         // zlib's default
constexpr size_t SmallestStep = 16384; // bytes by which the output of `Decompress` grows at first

// Also for zlib's input, which has to come without `const`, but is only read.
Bytef* Raw(std::string_view bytes) { return reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data())); }

} // namespace

std::string Compress(std::string_view data)
{
    z_stream stream = {};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipWindow, MemoryLevel, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("no memory to compress");
    std::string result(deflateBound(&stream, data.size()), '\0');
    stream.next_in = Raw(data);
    stream.avail_in = static_cast<uInt>(data.size());
    stream.next_out = Raw(result);
    stream.avail_out = static_cast<uInt>(result.size());
    deflate(&stream, Z_FINISH);
    result.resize(stream.total_out);
    deflateEnd(&stream);
    return result;
}

std::optional<std::string> Decompress(std::string_view data, size_t limit)
{
    z_stream stream = {};
    if (inflateInit2(&stream, GzipWindow) != Z_OK) return {};
    stream.next_in = Raw(data);
    stream.avail_in = static_cast<uInt>(data.size());

    std::string result;
    int state = Z_OK;
    while (state == Z_OK) {
        const size_t size = result.size();
        const size_t room = std::min(std::max(size, SmallestStep), limit + 1 - size); // one byte more than allowed
        result.resize(size + room);
        stream.next_out = Raw(result) + size;
        stream.avail_out = static_cast<uInt>(room);
        state = inflate(&stream, Z_NO_FLUSH);
        result.resize(size + room - stream.avail_out);
        if (result.size() > limit) break;
        // The data may consist of several streams, one after the other.
        if (state == Z_STREAM_END && stream.avail_in > 0) state = inflateReset(&stream);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END || result.size() > limit) return {};
    return result;
}

} // namespace Gzip
