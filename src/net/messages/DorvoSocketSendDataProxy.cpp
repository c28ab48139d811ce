/*
 * Collects the fields of an outgoing message as typed items and turns them into the bytes to send.
 * Each add method goes through `add`, which appends an item and adds its size to `byte_total`;
 * `createSendByteArray` later lets the items write themselves in that order. The id has to be
 * added first and the back code second, because the flag byte is placed by item position. `clear`
 * empties the message for another use, while the running number from `createIndex` stays with the
 * object.
 */
#include "net/messages/DorvoSocketSendDataProxy.h"

#include "net/messages/ByteArray.h"

namespace dorvo {
namespace {

constexpr std::int32_t headBytes = 4;        // id and back code
constexpr std::int32_t worthDeflating = 12;  // bytes of fields

/// The same payload with its fields deflated. It is never shorter than the plain one: servers expect the zeros.
Ref<ByteArray> deflated(const ByteArray& plain) {
    const Bytes& bytes = plain.getByte();
    // Leaves out five bytes: the four of the head and the flag at index 4, which the next lines
    // write anew as 1.
    Ref<ByteArray> fields = create<ByteArray>(Bytes(bytes.begin() + headBytes + 1, bytes.end()));
    Ref<ByteArray> packed = create<ByteArray>(plain.GetCapacity());
    packed->WriteBytes(view(bytes), 0, headBytes).WriteByte(1).WriteBytes(view(fields->compress()));
    packed->format();
    return packed;
}

}  // namespace

void DorvoSocketSendDataProxy::add(std::string_view type, Value value, std::size_t bytes) {
    data_ls.push_back(ByteDataBase::getOne(type, std::move(value)));
    // The sum is made in 64 bits before it is brought back to 32, so the addition itself can't
    // overflow.
    byte_total = Value(byte_total + static_cast<std::int64_t>(bytes)).int32();
}

void DorvoSocketSendDataProxy::addMsgHead(std::int16_t id) {
    // Kept beside the item as well, so the id can be read without going through the items;
    // `getHead` reads item 0 instead.
    msgHead = id;
    addShortData(id);
}

void DorvoSocketSendDataProxy::addStringData(const std::string& text) {
    // Checked before anything is added, so a text that is too long leaves the items and the total
    // as they were. The 2 counted below is the length in front of the text: "abc" counts 5.
    ByteArray::checkTextLength(text.size());
    add(ByteDataConst::data_type_string, text, 2 + text.size());
}

const Value& DorvoSocketSendDataProxy::getItemData(std::int32_t index) const {
    if (index < 0 || index >= std::ssize(data_ls))
        throw ArgumentError("item " + std::to_string(index) + " of the message is out of range");
    return data_ls[index]->data;
}

Ref<SocketLog> DorvoSocketSendDataProxy::createSendByteArray() const {
    Ref<ByteArray> plain = create<ByteArray>(byte_total);
    for (std::size_t i = 0; i < data_ls.size(); ++i) {
        data_ls[i]->write(*plain);
        // The flag goes behind the second item, and 0 says the fields are plain. It isn't part of
        // `byte_total`, and a message with a single item gets none.
        if (i == 1) plain->WriteByte(0);
    }
    Ref<SocketLog> encoded = create<SocketLog>();
    // An int and a long behind the head make `byte_total` 16, and 16 - 4 = 12 just reaches the
    // limit; an int alone gives 4 and stays plain. When nothing is deflated, `bytea` and `data`
    // are the same buffer.
    encoded->bytea = needCompress && byte_total - headBytes >= worthDeflating ? deflated(*plain) : plain;
    encoded->data = plain;
    if (logEnabled) encoded->log = ByteDataBase::toText(data_ls);
    return encoded;
}

void DorvoSocketSendDataProxy::createIndex() {
    // 0 means that no number was given yet, so a second call changes nothing, and the count goes
    // from INT32_MAX to 1 to keep 0 free.
    if (socketIndex == 0) socketIndex = socket_total = socket_total == INT32_MAX ? 1 : socket_total + 1;
}

void DorvoSocketSendDataProxy::clear() {
    msgHead = 0;
    byte_total = 0;
    ByteDataBase::cacheList(data_ls);
}

void DorvoSocketSendDataProxy::describe(ClassOf<DorvoSocketSendDataProxy>& it) {
    using Self = DorvoSocketSendDataProxy;
    it.extends<DisposeData>();
    it.constructor();
    it.operation("addMsgHead", &Self::addMsgHead);
    it.operation("addByteData", &Self::addByteData);
    it.operation("addShortData", &Self::addShortData);
    it.operation("addIntData", &Self::addIntData);
    it.operation("addLongData", &Self::addLongData);
    it.operation("addFloatData", &Self::addFloatData);
    it.operation("addStringData", &Self::addStringData);
    it.operation("addByteArray", &Self::addByteArray);
    it.operation("getHead", &Self::getHead);
    it.operation("createSendByteArray", &Self::createSendByteArray);
    it.operation("createIndex", &Self::createIndex);
    it.operation("clear", &Self::clear);
    it.property("socketIndex", &Self::socketIndex);
    it.property("msgHead", &Self::msgHead);
    it.property("byte_total", &Self::byte_total);
    it.variable("socket_total", &socket_total);
    it.variable("needCompress", &needCompress);
    // An atomic can't be described through a pointer to a plain bool, so it is read and set
    // through two functions.
    it.staticProperty("logEnabled", +[] { return logEnabled.load(); }, +[](bool on) { logEnabled = on; });
    it.takeAnyNumber({"addFloatData"});
}
DORVO_CLASS(DorvoSocketSendDataProxy);

}  // namespace dorvo
