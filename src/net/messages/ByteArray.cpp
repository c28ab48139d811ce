/*
 * Keeps one message's bytes in a store with a read index and a write index. Whatever is written
 * goes through append, which lengthens the store to exactly the end of the new bytes. Numbers go
 * through read, which throws at the store's end, while single bytes, runs and the bytes of texts
 * go through readRun, which fills up with zeros there. Replacing the store with resize or setByte
 * also resets the indexes and their marks, since old positions mean nothing in new bytes.
 */
#include "net/messages/ByteArray.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "base/ToolUtils.h"
#include "engine/data/Compression.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "net/messages/ByteArrayBuffer.h"
#include "net/messages/DorvoSocketReceiveDataProxy.h"

namespace dorvo {
namespace {

// write and read reverse a number's bytes while flag1 is on. That gives the most significant byte
// first only where memory holds the least significant one first, so a big-endian build has to stop
// here.
static_assert(std::endian::native == std::endian::little);

constexpr std::int64_t largestStore = 256 << 20;  // far beyond any message: a wrong index must not take all memory

std::int32_t checkedSize(std::int64_t size) {
    if (size < 0 || size > largestStore) throw ArgumentError("a buffer can't have " + text::of(size) + " bytes");
    return static_cast<std::int32_t>(size);
}

// A range may end exactly at the size: with 10 bytes, 4 from 6 on pass and 4 from 7 on throw.
// Starts come from 32-bit indexes, so the 64-bit sum doesn't overflow.
void checkRange(std::int64_t start, std::int64_t count, std::size_t size) {
    if (start < 0 || count < 0 || start + count > static_cast<std::int64_t>(size))
        throw ArgumentError(text::of(count) + " bytes from " + text::of(start) + " on are out of range: there are " +
                            std::to_string(size));
}

std::int32_t less(std::int32_t a, std::int32_t b) { return Value(std::int64_t{a} - b).int32(); }

}  // namespace

Ref<ByteArray> ByteArray::Allocate(std::int32_t size) { return create<ByteArray>(size); }
Ref<ByteArray> ByteArray::Allocate(Bytes bytes) { return create<ByteArray>(std::move(bytes)); }

Bytes ByteArray::Copy(const Bytes& source, std::int32_t from, Bytes destination, std::int32_t to, std::int32_t length) {
    checkRange(from, length, source.size());
    checkRange(to, length, destination.size());
    std::copy_n(source.begin() + from, length, destination.begin() + to);
    return destination;
}

Bytes ByteArray::Reverse(Bytes bytes) {
    std::ranges::reverse(bytes);
    return bytes;
}

void ByteArray::rewind() {
    capacity = static_cast<std::int32_t>(buf.size());
    readIndex = writeIndex = markReadIndex = markWirteIndex = 0;
}

void ByteArray::resize(std::int32_t size) {
    buf.assign(checkedSize(size), 0);
    rewind();
}

void ByteArray::setByte(Bytes bytes) {
    // Checked before the move, so that too many bytes leave the old store as it was.
    checkedSize(static_cast<std::int64_t>(bytes.size()));
    buf = std::move(bytes);
    rewind();
    writeIndex = capacity;
}

void ByteArray::Clear() {
    std::ranges::fill(buf, 0);
    readIndex = writeIndex = markReadIndex = markWirteIndex = 0;
}

void ByteArray::format() {
    readIndex = 0;
    writeIndex = capacity;
}

// The copy starts like any buffer made from bytes: it reads from 0, wherever this one's read index
// is, and has no running number and no record.
Ref<ByteArray> ByteArray::clone() const { return create<ByteArray>(buf); }

void ByteArray::createIndex() {
    // 0 means that no number was given yet, so a second call changes nothing. After 2147483647 the
    // count goes on with 1, which avoids an overflow and skips 0.
    if (byteIndex == 0) byteIndex = byteTotal = byteTotal == INT32_MAX ? 1 : byteTotal + 1;
}

// There is no upper check here. An index past the store shows at the next read: a number throws, a
// byte or a run gives zeros.
void ByteArray::SetReaderIndex(std::int32_t index) {
    if (index >= 0) readIndex = index;
}

std::int32_t ByteArray::ReadableBytes() const { return less(writeIndex, readIndex); }

void ByteArray::DiscardReadBytes() {
    if (readIndex < 1) return;
    checkRange(0, readIndex, buf.size());
    // With 10 bytes written and 4 of them read, gone is 4: the store keeps the last 6, the read
    // index is 0 and the write index 6.
    const std::int32_t gone = std::exchange(readIndex, 0);
    buf.erase(buf.begin(), buf.begin() + gone);
    writeIndex = less(writeIndex, gone);
    markReadIndex = markReadIndex < gone ? gone : markReadIndex - gone;
    markWirteIndex = less(markWirteIndex, gone);
    if (markWirteIndex < gone || markWirteIndex < markReadIndex) markWirteIndex = writeIndex;
}

// Writing -------------------------------------------------------------------------------------------------------------

/// The place for so many bytes at the write index, which moves on behind them.
std::uint8_t* ByteArray::append(std::size_t count) {
    if (writeIndex < 0) throw ArgumentError("the write index " + std::to_string(writeIndex) + " is out of range");
    const std::int32_t end = checkedSize(writeIndex + static_cast<std::int64_t>(count));
    // With 12 bytes in the store, the write index at 10 and a count of 4, end is 14 and the store
    // grows by 2. With the index at 4, bytes 4 to 7 are overwritten and the length stays. An index
    // beyond the end leaves a gap of zeros.
    if (static_cast<std::size_t>(end) > buf.size()) buf.resize(capacity = end);
    // Taken after the resize, which may move the bytes. The pointer holds only until the store
    // changes again, so callers fill it at once.
    return buf.data() + std::exchange(writeIndex, end);
}

// The short 258 lies in memory as 02 01. With flag1 on, the store gets 01 02; a reader with it off
// would take that for 513.
void ByteArray::write(const void* number, std::size_t size) {
    const auto* bytes = static_cast<const std::uint8_t*>(number);
    if (flag1)
        std::reverse_copy(bytes, bytes + size, append(size));
    else
        std::copy_n(bytes, size, append(size));
}

ByteArray& ByteArray::WriteByte(std::uint8_t value) {
    *append(1) = value;
    return *this;
}

void ByteArray::checkTextLength(std::size_t bytes) {
    if (bytes > UINT16_MAX)
        throw ArgumentError("a text in a message has 65535 bytes at most, not " + std::to_string(bytes));
}

void ByteArray::WriteString(std::string_view text) {
    // Checked before anything is written. Otherwise the cast to 16 bits would turn 65537 into 1,
    // and a reader would take the rest of the text for the next fields.
    checkTextLength(text.size());
    WriteUshort(static_cast<std::uint16_t>(text.size()));
    WriteBytes(text);
}

ByteArray& ByteArray::WriteBytes(std::string_view bytes) {
    if (!bytes.empty()) std::memcpy(append(bytes.size()), bytes.data(), bytes.size());
    return *this;
}

ByteArray& ByteArray::WriteBytes(std::string_view bytes, std::int32_t start, std::int32_t end) {
    // An empty or reversed range writes nothing and isn't checked against the size. From 2 up to 5
    // of "abcdef" writes "cde".
    if (end <= start) return *this;
    checkRange(start, std::int64_t{end} - start, bytes.size());
    return WriteBytes(bytes.substr(start, end - start));
}

void ByteArray::Write(const Ref<ByteArray>& other) {
    if (other && other->ReadableBytes() > 0) WriteBytes(view(other->ToArray()));  // a copy: it may be this one
}

// Reading -------------------------------------------------------------------------------------------------------------

void ByteArray::read(void* number, std::size_t size) {
    // The bound is the store, not the write index: a fresh buffer of 8 zeros can be read before
    // anything was written. A number that fails leaves the read index where it was, since that
    // moves last.
    checkRange(readIndex, static_cast<std::int64_t>(size), buf.size());
    const std::uint8_t* bytes = buf.data() + readIndex;
    if (flag1)
        std::reverse_copy(bytes, bytes + size, static_cast<std::uint8_t*>(number));
    else
        std::memcpy(number, bytes, size);
    readIndex += static_cast<std::int32_t>(size);
}

/// What lies beyond the store reads as zeros, and the read index stops at the store's end.
void ByteArray::readRun(void* destination, std::size_t count) {
    // A negative index always throws here. Without this the conversion to size_t would make it
    // huge, and it would pass for one beyond the end.
    if (readIndex < 0) checkRange(readIndex, static_cast<std::int64_t>(count), buf.size());
    // For 4 bytes from 8 on in a store of 10, start is 8 and there is 2: two bytes are copied, two
    // zeros follow and the read index becomes 10. From 15 on, start is cut to 10, nothing is
    // copied and the index stays 15.
    const std::size_t start = std::min<std::size_t>(readIndex, buf.size()), there = std::min(count, buf.size() - start);
    auto* bytes = static_cast<std::uint8_t*>(destination);
    std::fill_n(std::copy_n(buf.begin() + start, there, bytes), count - there, 0);
    readIndex += static_cast<std::int32_t>(there);
}

std::uint8_t ByteArray::ReadByte() {
    std::uint8_t byte;
    readRun(&byte, 1);
    return byte;
}

// start is a place in the destination; the source is at the read index. The destination isn't
// lengthened, so it must already have start + length bytes.
void ByteArray::ReadBytes(Bytes& destination, std::int32_t start, std::int32_t length) {
    if (length <= 0) return;
    checkRange(start, length, destination.size());
    readRun(destination.data() + start, length);
}

std::string ByteArray::readText() {
    const std::int16_t length = ReadShort();
    // A negative length would become a huge size in the string's constructor. The two length bytes
    // are already consumed here.
    if (length < 0) throw FormatError("a text of " + std::to_string(length) + " bytes");
    std::string bytes(length, '\0');
    readRun(bytes.data(), bytes.size());
    bool isPlain = std::ranges::all_of(bytes, [](unsigned char byte) { return byte < 0x80; });
    return isPlain ? bytes : text::fromUnits(text::toUnits(bytes));
}

std::string ByteArray::ReadString() {
    // In these cases the error reaches the caller. Otherwise it ends in the log, and the read
    // index stays wherever the failed read left it.
    if (flag2 || ToolUtils::isPC()) return readText();
    try {
        return readText();
    } catch (const Error& error) {
        if (Ref<DorvoSocketReceiveDataProxy> record = socketRec())
            log::warning("socket error/" + record->createReceiveByteArray()->log);
        log::warning(std::string("byte ReadString error/") + error.what());
        return "";
    }
}

Bytes ByteArray::compress() const { return compression::deflate(view(buf)); }

Bytes ByteArray::uncompress() {
    // A payload shorter than the head's 7 bytes throws before anything changes. After that the
    // read index moves to the end first, so the payload counts as read even if inflate throws.
    checkRange(0, receivedHead, buf.size());
    readIndex = static_cast<std::int32_t>(buf.size());
    return compression::inflate(view(buf).substr(receivedHead), std::max(ByteArrayBuffer::largestFrame.load(), 0));
}

Ref<DorvoSocketReceiveDataProxy> ByteArray::socketRec() const {
    auto record = socketRec_.lock();
    return record ? *record : nullptr;
}

void ByteArray::setSocketRec(const Ref<DorvoSocketReceiveDataProxy>& record) {
    if (record)
        socketRec_ = record->whileItLives;
    else
        socketRec_.reset();
}

void ByteArray::describe(ClassOf<ByteArray>& it) {
    using Number = std::int32_t;
    it.extends<Object>();
    it.constructor<Number>();
    it.constructor<Bytes>();
    it.function("Allocate", +[](Number size) { return Allocate(size); });
    it.function("Allocate", +[](Bytes bytes) { return Allocate(std::move(bytes)); });
    it.operation("resize", &ByteArray::resize);
    it.operation("resize", &ByteArray::setByte);
    it.operation("setByte", &ByteArray::setByte);
    it.operation("getByte", &ByteArray::getByte);
    it.operation("ToArray", &ByteArray::getByte);
    it.operation("GetCapacity", &ByteArray::GetCapacity);
    it.operation("Clear", &ByteArray::Clear);
    it.operation("format", &ByteArray::format);
    it.operation("clone", &ByteArray::clone);
    it.operation("createIndex", &ByteArray::createIndex);
    it.operation("SetReaderIndex", &ByteArray::SetReaderIndex);
    it.operation("ReadableBytes", &ByteArray::ReadableBytes);
    it.operation("MarkReaderIndex", &ByteArray::MarkReaderIndex);
    it.operation("MarkWriterIndex", &ByteArray::MarkWriterIndex);
    it.operation("ResetReaderIndex", &ByteArray::ResetReaderIndex);
    it.operation("ResetWriterIndex", &ByteArray::ResetWriterIndex);
    it.operation("DiscardReadBytes", &ByteArray::DiscardReadBytes);

    it.operation("WriteByte", &ByteArray::WriteByte);
    it.operation("WriteShort", &ByteArray::WriteShort);
    it.operation("WriteUshort", &ByteArray::WriteUshort);
    it.operation("WriteInt", &ByteArray::WriteInt);
    it.operation("WriteUint", &ByteArray::WriteUint);
    it.operation("WriteLong", &ByteArray::WriteLong);
    it.operation("WriteUlong", &ByteArray::WriteUlong);
    it.operation("WriteFloat", &ByteArray::WriteFloat);
    it.operation("WriteDouble", &ByteArray::WriteDouble);
    it.operation("WriteString", &ByteArray::WriteString);
    it.operation("WriteBytes", +[](ByteArray& self, std::string bytes) { self.WriteBytes(bytes); });
    // A single number is the end, not the start: 3 writes the first three bytes.
    it.operation("WriteBytes", +[](ByteArray& self, std::string bytes, Number end) { self.WriteBytes(bytes, 0, end); });
    it.operation(
        "WriteBytes", +[](ByteArray& self, std::string bytes, Number start, Number end) -> ByteArray& {
            return self.WriteBytes(bytes, start, end);
        });
    it.operation("Write", &ByteArray::Write);

    it.operation("ReadByte", &ByteArray::ReadByte);
    it.operation("ReadShort", &ByteArray::ReadShort);
    it.operation("ReadUshort", &ByteArray::ReadUshort);
    it.operation("ReadInt", &ByteArray::ReadInt);
    it.operation("ReadUint", &ByteArray::ReadUint);
    it.operation("ReadLong", &ByteArray::ReadLong);
    it.operation("ReadUlong", &ByteArray::ReadUlong);
    it.operation("ReadFloat", &ByteArray::ReadFloat);
    it.operation("ReadDouble", &ByteArray::ReadDouble);
    it.operation("ReadString", &ByteArray::ReadString);
    it.operation("compress", &ByteArray::compress);
    it.operation("uncompress", &ByteArray::uncompress);

    // A script's bytes can't be changed in place, so it answers the changed ones.
    it.operation(
        "ReadBytes", +[](ByteArray& self, Bytes destination, Number start, Number length) {
            self.ReadBytes(destination, start, length);
            return destination;
        });
    it.function("Copy", &Copy);
    it.function("Reverse", &Reverse);

    it.property("position", &ByteArray::position, &ByteArray::SetReaderIndex);
    it.property("length", &ByteArray::GetCapacity);
    it.property("bytesAvailable", &ByteArray::ReadableBytes);
    it.property("socketRec", &ByteArray::socketRec, &ByteArray::setSocketRec);
    it.property("byteIndex", &ByteArray::byteIndex);
    // Unlike position, which ignores a negative value, this and writeIndex give scripts the fields
    // themselves. That is why append and readRun check for negative indexes.
    it.property("readIndex", &ByteArray::readIndex);
    it.property("writeIndex", &ByteArray::writeIndex);
    it.variable("byteTotal", &byteTotal);
    it.staticProperty("flag1", +[] { return flag1.load(); }, +[](bool on) { flag1 = on; });
    it.variable("flag2", &flag2);
    it.variable("flag3", &flag3);
    it.takeAnyNumber({"WriteFloat", "WriteDouble"});
}
DORVO_CLASS(ByteArray);

}  // namespace dorvo
