#pragma once
#include <atomic>
#include <memory>
#include <string>

#include "engine/object/Value.h"

namespace dorvo {

class DorvoSocketReceiveDataProxy;

/// The buffer that messages are written into and read from. Its store is exactly as long as it was made or as the
/// writes need, because the whole store goes on the wire, whatever the write index says.
///
/// Scripts can set the indexes to anything: what would lie outside of the store fails with an `ArgumentError`.
class ByteArray : public Object {
public:
    static void describe(ClassOf<ByteArray>& it);
    /// So many zeros, to be written over.
    explicit ByteArray(std::int32_t size) { resize(size); }
    /// These bytes, to be read.
    explicit ByteArray(Bytes bytes) { setByte(std::move(bytes)); }
    static Ref<ByteArray> Allocate(std::int32_t size);
    static Ref<ByteArray> Allocate(Bytes bytes);

    // A script's bytes can't be changed in place, so these two answer the changed ones.
    static Bytes Copy(const Bytes& source, std::int32_t from, Bytes destination, std::int32_t to, std::int32_t length);
    static Bytes Reverse(Bytes bytes);

    // The store.
    void resize(std::int32_t size);
    void setByte(Bytes bytes);
    const Bytes& getByte() const { return buf; }
    Bytes ToArray() const { return buf; }
    std::int32_t GetCapacity() const { return capacity; }
    /// Zeros of the same length.
    void Clear();
    /// Makes the whole store readable.
    void format();
    Ref<ByteArray> clone() const;
    /// Gives it its running number, once for life.
    void createIndex();

    // Positions.
    std::int32_t position() const { return readIndex; }
    /// A negative one is ignored.
    void SetReaderIndex(std::int32_t index);
    std::int32_t ReadableBytes() const;
    void MarkReaderIndex() { markReadIndex = readIndex; }
    void MarkWriterIndex() { markWirteIndex = writeIndex; }
    void ResetReaderIndex() { readIndex = markReadIndex; }
    void ResetWriterIndex() { writeIndex = markWirteIndex; }
    void DiscardReadBytes();

    // Writing.
    ByteArray& WriteByte(std::uint8_t value);
    void WriteShort(std::int16_t value) { write(&value, sizeof value); }
    void WriteUshort(std::uint16_t value) { write(&value, sizeof value); }
    void WriteInt(std::int32_t value) { write(&value, sizeof value); }
    void WriteUint(std::uint32_t value) { write(&value, sizeof value); }
    void WriteLong(std::int64_t value) { write(&value, sizeof value); }
    void WriteUlong(std::uint64_t value) { write(&value, sizeof value); }
    void WriteFloat(float value) { write(&value, sizeof value); }
    void WriteDouble(double value) { write(&value, sizeof value); }
    /// Its length in 16 bits, then its bytes.
    void WriteString(std::string_view text);
    ByteArray& WriteBytes(std::string_view bytes);
    /// Those from `start` up to `end`.
    ByteArray& WriteBytes(std::string_view bytes, std::int32_t start, std::int32_t end);
    /// The other's whole store, unless it has nothing left to read.
    void Write(const Ref<ByteArray>& other);
    /// Fails for a text whose length doesn't fit into 16 bits.
    static void checkTextLength(std::size_t bytes);

    // Reading. A number that would pass the end of the store fails; single bytes and runs of them read as zeros there.
    std::uint8_t ReadByte();
    std::int16_t ReadShort() { return read<std::int16_t>(); }
    std::uint16_t ReadUshort() { return read<std::uint16_t>(); }
    std::int32_t ReadInt() { return read<std::int32_t>(); }
    std::uint32_t ReadUint() { return read<std::uint32_t>(); }
    std::int64_t ReadLong() { return read<std::int64_t>(); }
    std::uint64_t ReadUlong() { return read<std::uint64_t>(); }
    float ReadFloat() { return read<float>(); }
    double ReadDouble() { return read<double>(); }
    std::string ReadString();
    void ReadBytes(Bytes& destination, std::int32_t start, std::int32_t length);

    /// The whole store, deflated.
    Bytes compress() const;
    /// The body of a received payload, inflated. It may be as large as a frame.
    Bytes uncompress();

    /// The record that reads from it, for the log. It isn't held: the two would keep each other alive.
    Ref<DorvoSocketReceiveDataProxy> socketRec() const;
    void setSocketRec(const Ref<DorvoSocketReceiveDataProxy>& record);

    std::int32_t byteIndex = 0;
    std::int32_t readIndex = 0;
    std::int32_t writeIndex = 0;

    static constexpr std::int32_t receivedHead = 7;  // id, back code, error code, and whether the rest is deflated
    static inline std::int32_t byteTotal = 0;        // the last running number given out
    static inline std::atomic<bool> flag1 = true;    // numbers have their most significant byte first
    static inline bool flag2 = true;                 // off: on phones a text that can't be read is empty
    static inline bool flag3 = true;                 // for the scripts; the bytes are the same either way

private:
    std::uint8_t* append(std::size_t count);
    void write(const void* number, std::size_t size);
    void read(void* number, std::size_t size);
    template <class T>
    T read() {
        T number;
        read(&number, sizeof number);
        return number;
    }
    void readRun(void* destination, std::size_t count);
    std::string readText();
    void rewind();

    Bytes buf;
    std::int32_t capacity = 0;  // the store's length; only discarding what was read leaves it as it was
    std::int32_t markReadIndex = 0;
    std::int32_t markWirteIndex = 0;
    std::weak_ptr<DorvoSocketReceiveDataProxy* const> socketRec_;
};

}  // namespace dorvo
