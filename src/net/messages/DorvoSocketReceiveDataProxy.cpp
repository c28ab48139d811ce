/*
 * Reads a received message field by field and remembers each recorded value with its type. The
 * reads move the buffer's read index, so parsers must call them in the order in which the fields
 * were written. The list of values then serves for access by index, for the head of the message
 * and for the log. A buffer has to be set before anything is read, and clear or Dispose lets go of
 * it.
 */
#include "net/messages/DorvoSocketReceiveDataProxy.h"

#include "net/messages/ByteArray.h"
#include "net/messages/ByteArrayBuffer.h"
#include "net/messages/DorvoSocketSendDataProxy.h"

namespace dorvo {

using Type = ByteDataConst;

void DorvoSocketReceiveDataProxy::setByteArray(const Ref<ByteArray>& buffer) {
    // The buffer's link back is weak, so the two don't keep each other alive. ReadString uses it
    // to log the fields that were read before a failure.
    buffer->setSocketRec(this);
    byteBa = buffer;
}

void DorvoSocketReceiveDataProxy::setData(Bytes bytes) {
    // An existing buffer gets the new bytes in place, so whoever else holds it sees them too.
    // Reading starts again at 0, but the values recorded so far stay in the list.
    if (byteBa)
        byteBa->setByte(std::move(bytes));
    else
        byteBa = create<ByteArray>(std::move(bytes));
}

std::int32_t DorvoSocketReceiveDataProxy::position() const { return byteBa->position(); }
void DorvoSocketReceiveDataProxy::setPosition(std::int32_t position) { byteBa->SetReaderIndex(position); }
std::int32_t DorvoSocketReceiveDataProxy::bytesAvailable() const { return byteBa->ReadableBytes(); }

template <class T>
T DorvoSocketReceiveDataProxy::keep(std::string_view type, T value) {
    // The caller has already read the value, so a read that throws adds nothing to the list.
    data_ls.push_back(ByteDataBase::getOne(type, value));
    return value;
}

std::uint8_t DorvoSocketReceiveDataProxy::addByteData() { return keep(Type::data_type_byte, byteBa->ReadByte()); }
std::int16_t DorvoSocketReceiveDataProxy::addShortData() { return keep(Type::data_type_short, byteBa->ReadShort()); }
std::int32_t DorvoSocketReceiveDataProxy::addIntData() { return keep(Type::data_type_int, byteBa->ReadInt()); }
std::int64_t DorvoSocketReceiveDataProxy::addLongData() { return keep(Type::data_type_long, byteBa->ReadLong()); }
float DorvoSocketReceiveDataProxy::addFloatData() { return keep(Type::data_type_float, byteBa->ReadFloat()); }
double DorvoSocketReceiveDataProxy::addDoubleData() { return keep(Type::data_type_double, byteBa->ReadDouble()); }
// Reads past a byte without recording it, so it takes no index in getItemData and doesn't show in
// the log.
std::uint8_t DorvoSocketReceiveDataProxy::addByteData2() { return byteBa->ReadByte(); }

std::string DorvoSocketReceiveDataProxy::addMutableString() {
    return keep(Type::data_type_string, byteBa->ReadString());
}

Value DorvoSocketReceiveDataProxy::addByteArray(std::int32_t length, std::int32_t offset) {
    // An empty field isn't recorded either: the next field gets the index that this one would have
    // had.
    if (length == 0) return {};
    // Parsers take the length from the payload, so it may be anything.
    if (length < 0 || length > ByteArrayBuffer::largestFrame)
        throw ArgumentError("a field of " + std::to_string(length) + " bytes is out of range");
    // The vector starts as zeros, and the check above must come first, because a negative length
    // would ask for a huge one. If the store has only 6 bytes left for a field of 10 at offset 0,
    // the last four stay zero.
    Bytes bytes(length);
    byteBa->ReadBytes(bytes, offset, length);
    return keep(Type::data_type_byteArray, Value(std::move(bytes)));
}

Value DorvoSocketReceiveDataProxy::addItem(const Value& value) {
    // The plain base class has no type and belongs to no pool, so this item is destroyed when the
    // list is recycled.
    data_ls.push_back(std::make_unique<ByteDataBase>(value));
    return value;
}

Value DorvoSocketReceiveDataProxy::getItemData(std::int32_t index) const {
    if (index < 0) throw ArgumentError("item " + std::to_string(index) + " of the message is out of range");
    // Asking past the last field gives an empty value instead of an error, so a caller can't tell
    // it from a recorded empty one.
    return index < size() ? data_ls[index]->data : Value();
}

std::int16_t DorvoSocketReceiveDataProxy::headItem(std::int32_t index) const {
    // The head must be there, so unlike getItemData this throws when too few fields were recorded.
    if (index >= size()) throw ArgumentError("the head of the message wasn't read");
    return static_cast<std::int16_t>(data_ls[index]->data.int32());
}

Ref<SocketLog> DorvoSocketReceiveDataProxy::createReceiveByteArray() const {
    Ref<SocketLog> described = create<SocketLog>();
    // The buffer is shared, not copied: if it is cleared later, the log entry shows zeros. The
    // text is only built while logging is on, as it walks through all fields.
    described->bytea = byteBa;
    if (DorvoSocketSendDataProxy::logEnabled) described->log = ByteDataBase::toText(data_ls);
    return described;
}

// Replaces the shared buffer with a copy of its own, so later changes to the old one don't reach
// this record. The read index goes back to 0, while the recorded values stay.
void DorvoSocketReceiveDataProxy::clone() { setByteArray(byteBa->clone()); }

Ref<DorvoSocketReceiveDataProxy> DorvoSocketReceiveDataProxy::cloneProxy() const {
    Ref<DorvoSocketReceiveDataProxy> copy = create<DorvoSocketReceiveDataProxy>();
    // The bytes are copied but the recorded values are not, so the new record has to be parsed
    // from the start.
    copy->setByteArray(byteBa->clone());
    return copy;
}

void DorvoSocketReceiveDataProxy::clear() {
    // The buffer is only let go, with its bytes untouched for others that hold it, and the items
    // go back to their pools.
    byteBa = nullptr;
    ByteDataBase::cacheList(data_ls);
}

void DorvoSocketReceiveDataProxy::Dispose() {
    // Goes further than clear: the items are destroyed instead of pooled, and the buffer is filled
    // with zeros, also for anyone who still holds it.
    data_ls.clear();
    if (byteBa) byteBa->Clear();
    byteBa = nullptr;
}

void DorvoSocketReceiveDataProxy::describe(ClassOf<DorvoSocketReceiveDataProxy>& it) {
    using Self = DorvoSocketReceiveDataProxy;
    it.extends<DisposeData>();
    it.constructor();
    it.operation("setByteArray", &Self::setByteArray);
    it.operation("setData", &Self::setData);
    it.operation("bytesAvailable", &Self::bytesAvailable);
    it.operation("addByteData", &Self::addByteData);
    it.operation("addByteData2", &Self::addByteData2);
    it.operation("addShortData", &Self::addShortData);
    it.operation("addIntData", &Self::addIntData);
    it.operation("addLongData", &Self::addLongData);
    it.operation("addFloatData", &Self::addFloatData);
    it.operation("addDoubleData", &Self::addDoubleData);
    it.operation("addMutableString", &Self::addMutableString);
    it.operation("addByteArray", &Self::addByteArray);
    it.operation("addItem", &Self::addItem);
    it.operation("size", &Self::size);
    it.operation("getItemData", &Self::getItemData);
    it.operation("getMsgHead", &Self::getMsgHead);
    it.operation("getMsgBack", &Self::getMsgBack);
    it.operation("getErrorCode", &Self::getErrorCode);
    it.operation("isErrorCode", &Self::isErrorCode);
    it.operation("createReceiveByteArray", &Self::createReceiveByteArray);
    it.operation("clone", &Self::clone);
    it.operation("cloneProxy", &Self::cloneProxy);
    it.operation("clear", &Self::clear);
    it.property("position", &Self::position, &Self::setPosition);
    it.holds(&Self::data_ls);
    it.takeAnyNumber({"addFloatData"});
}
DORVO_CLASS(DorvoSocketReceiveDataProxy);

}  // namespace dorvo
