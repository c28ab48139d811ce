/*
 * Gathers the chunks of a stream until whole frames can be cut off, and keeps idle buffers for
 * reuse. push lends payloads straight out of byteData, so the handler must be done with them when
 * it returns and must not push into the same object. The pool is filled by recycle and drawn on by
 * getByteArray, which gives a reused buffer a new store.
 */
#include "net/messages/ByteArrayBuffer.h"

#include <cstring>

#include "config/DorvoCore.h"
#include "engine/object/ClassOf.h"
#include "net/messages/ByteArray.h"
#include "net/messages/Spares.h"

namespace dorvo {
namespace {

constexpr std::int32_t largestKept = 64 << 10;  // the memory of a larger frame is given back

std::int32_t lengthAt(const char* head) {
    std::uint32_t written;
    std::memcpy(&written, head, sizeof written);
    return static_cast<std::int32_t>(ByteArray::flag1 ? __builtin_bswap32(written) : written);
}

}  // namespace

constinit std::vector<Ref<ByteArray>> ByteArrayBuffer::cache_baks;

// With flag1 on, the chunk 00 00 00 06 AA BB 00 00 hands over AA BB and keeps the last two bytes
// as the start of the next length.
void ByteArrayBuffer::push(const Bytes& chunk, const PayloadHandler& msgCallback) {
    byteData.insert(byteData.end(), chunk.begin(), chunk.end());
    std::string_view rest = view(byteData);
    while (std::ssize(rest) >= headLen) {
        const std::int32_t length = lengthAt(rest.data());
        // A length of 0 would never move the loop on, and one with its top bit set comes out
        // negative. Both fail here.
        if (length < headLen || length > largestFrame)
            throw FormatError("a frame of " + std::to_string(length) + " bytes");
        if (std::ssize(rest) < length) break;
        if (length > headLen) msgCallback(rest.substr(headLen, length - headLen));
        rest.remove_prefix(length);
    }
    byteData.erase(byteData.begin(), byteData.end() - std::ssize(rest));
    if (byteData.size() < chunk.size() && byteData.capacity() > largestKept) byteData.shrink_to_fit();
}

Ref<ByteArray> ByteArrayBuffer::getByteArray(Bytes bytes) {
    Ref<ByteArray> buffer = spares::take(cache_baks);
    if (!buffer) return create<ByteArray>(std::move(bytes));
    buffer->setByte(std::move(bytes));
    return buffer;
}

Ref<ByteArray> ByteArrayBuffer::getByteArray(std::int32_t size) {
    Ref<ByteArray> buffer = spares::take(cache_baks);
    if (!buffer) return create<ByteArray>(size);
    buffer->resize(size);
    return buffer;
}

void ByteArrayBuffer::recycle(Ref<ByteArray> buffer) {
    [[maybe_unused]] static const bool isEmptiedAtEnd = (Object::atEnd([] { cache_baks.clear(); }), true);
    buffer->Clear();
    if (DorvoCore::byteArrayBuf_flag && buffer->GetCapacity() <= largestKept)
        spares::keep(cache_baks, std::move(buffer));
}

}  // namespace dorvo
