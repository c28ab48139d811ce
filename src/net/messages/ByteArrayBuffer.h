#pragma once
#include <atomic>
#include <functional>
#include <string_view>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

class ByteArray;

/// Cuts a stream of bytes into frames: a 32-bit length that counts itself, then the payload. It is plain data and
/// serves one stream on one thread. Its statics are the main thread's pool of idle buffers.
class ByteArrayBuffer {
public:
    /// The bytes are only lent.
    using PayloadHandler = std::function<void(std::string_view payload)>;

    /// Hands over every payload that is whole now. Fails with a `FormatError` at a length that can't be one: nothing
    /// behind it can be trusted.
    void push(const Bytes& chunk, const PayloadHandler& msgCallback);

    /// An idle buffer, or a new one, as its constructor would leave it.
    static Ref<ByteArray> getByteArray(Bytes bytes);
    static Ref<ByteArray> getByteArray(std::int32_t size);
    /// Clears a buffer that has served, and keeps it for later while pooling is on. A large one isn't worth its memory.
    static void recycle(Ref<ByteArray> buffer);
    static std::size_t idleCount() { return cache_baks.size(); }

    static constexpr std::int32_t headLen = 4;
    static inline std::atomic<std::int32_t> largestFrame = 16 << 20;  // also of what a payload inflates to

private:
    static std::vector<Ref<ByteArray>> cache_baks;

    Bytes byteData;  // the beginning of a frame
};

}  // namespace dorvo
