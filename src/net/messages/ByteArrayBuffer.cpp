#include "net/messages/ByteArrayBuffer.h"

#include <cstring>

#include "config/DorvoCore.h"
#include "engine/object/ClassOf.h"
#include "net/messages/ByteArray.h"
#include "net/messages/Spares.h"

namespace dorvo {

constinit std::vector<Ref<ByteArray>> ByteArrayBuffer::cache_baks;

ByteArrayBuffer::ByteArrayBuffer() : isBigEndian_(ByteArray::flag1), largest_(largestFrame) {}

void ByteArrayBuffer::push(const Bytes& chunk, const PayloadHandler& msgCallback) {
    byteData.insert(byteData.end(), chunk.begin(), chunk.end());
    auto frame = byteData.begin();
    while (byteData.end() - frame >= headLen) {
        std::uint32_t written;
        std::memcpy(&written, &*frame, headLen);
        const auto length = static_cast<std::int32_t>(isBigEndian_ ? __builtin_bswap32(written) : written);
        if (length < headLen || length > largest_) throw FormatError("a frame of " + std::to_string(length) + " bytes");
        if (byteData.end() - frame < length) break;
        if (length > headLen) msgCallback(Bytes(frame + headLen, frame + length));
        frame += length;
    }
    byteData.erase(byteData.begin(), frame);
    if (byteData.empty() && byteData.capacity() > 64 << 10) byteData.shrink_to_fit();  // after a large frame
}

Ref<ByteArray> ByteArrayBuffer::getByteArray(Bytes bytes) {
    Ref<ByteArray> buffer = spares::take(cache_baks);
    if (!buffer) return create<ByteArray>(std::move(bytes));
    buffer->setByte(std::move(bytes));
    return buffer;
}

Ref<ByteArray> ByteArrayBuffer::getByteArray(std::int32_t size) {
    Ref<ByteArray> buffer = getByteArray(Bytes());
    buffer->resize(size);
    return buffer;
}

void ByteArrayBuffer::recycle(const Ref<ByteArray>& buffer) {
    [[maybe_unused]] static const bool isEmptiedAtEnd = (Object::atEnd([] { cache_baks.clear(); }), true);
    buffer->Clear();
    if (DorvoCore::byteArrayBuf_flag) spares::keep(cache_baks, buffer);
}

}  // namespace dorvo
