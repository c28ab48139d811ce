/*
 * Turns typed values into bytes: each type has a small class whose write picks the matching call
 * of the buffer. getOne finds the type in a table and reuses an idle item or makes one, and addOne
 * and cacheList bring items back. The table and idleTotal are shared without a lock, so items have
 * to be fetched and returned on one thread.
 */
#include "net/messages/ByteDataBase.h"

#include <algorithm>

#include "core/DorvoDebug.h"
#include "engine/log/Secrets.h"
#include "net/messages/ByteArray.h"

namespace dorvo {
namespace {

// Only the low 8 bits are kept: 300 is written as 44, and -1 as 255.
struct ByteByteData : ByteDataBase {
    void write(ByteArray& buffer) const override { buffer.WriteByte(static_cast<std::uint8_t>(data.int32())); }
};
// No length goes in front of the bytes, unlike with a string, so the reader has to learn it from
// another field.
struct ByteByteArrayData : ByteDataBase {
    void write(ByteArray& buffer) const override { buffer.WriteBytes(view(data.bytes())); }
};
struct ByteDoubleData : ByteDataBase {
    void write(ByteArray& buffer) const override { buffer.WriteDouble(data.real()); }
};
struct ByteFloatData : ByteDataBase {
    void write(ByteArray& buffer) const override { buffer.WriteFloat(data.single()); }
};
struct ByteIntData : ByteDataBase {
    void write(ByteArray& buffer) const override { buffer.WriteInt(data.int32()); }
};
struct ByteLongData : ByteDataBase {
    void write(ByteArray& buffer) const override { buffer.WriteLong(data.int64()); }
};
struct ByteShortData : ByteDataBase {
    void write(ByteArray& buffer) const override { buffer.WriteShort(static_cast<std::int16_t>(data.int32())); }
};
struct ByteStringData : ByteDataBase {
    void write(ByteArray& buffer) const override { buffer.WriteString(data.text()); }
};

template <class T>
ByteDataBase::Item make() {
    return std::make_unique<T>();
}

struct Pool {
    std::string_view type;
    ByteDataBase::Item (*make)();
    ByteDataBase::Items idle;
};
using Type = ByteDataConst;
constinit Pool caches[] = {
    {Type::data_type_byte, make<ByteByteData>},     {Type::data_type_byteArray, make<ByteByteArrayData>},
    {Type::data_type_double, make<ByteDoubleData>}, {Type::data_type_float, make<ByteFloatData>},
    {Type::data_type_int, make<ByteIntData>},       {Type::data_type_long, make<ByteLongData>},
    {Type::data_type_short, make<ByteShortData>},   {Type::data_type_string, make<ByteStringData>},
};
// Has to equal the sum of the idle lists' sizes, so whatever changes a list must change this too.
std::int32_t idleTotal = 0;

}  // namespace

ByteDataBase::Item ByteDataBase::getOne(std::string_view type, Value data) {
    // Returning an item checks no limit, so the lists can pass 5000 until the next request drops
    // them all at once.
    if (idleTotal > 5000) {
        for (Pool& pool : caches) pool.idle.clear();
        idleTotal = 0;
    }
    Pool* pool = std::ranges::find(caches, type, &Pool::type);
    if (pool == std::end(caches)) {
        DorvoDebug::LogError("not find socket data");
        return nullptr;
    }
    Item item;
    if (flag5 && !pool->idle.empty()) {
        item = std::move(pool->idle.back());
        pool->idle.pop_back();
        --idleTotal;
    } else {
        item = pool->make();
        // The type is taken from the table and not from the argument, whose characters may not
        // outlive the call. A reused item has both fields already, because it returns to the pool
        // it came from.
        item->type = pool->type;
        item->pool_ = pool - caches;
    }
    item->data = std::move(data);
    return item;
}

void ByteDataBase::addOne(Item item) {
    // An item without a type has SIZE_MAX here and is simply destroyed. The others drop their
    // value before they wait, so an idle item keeps no data alive.
    if (item->pool_ >= std::size(caches)) return;
    item->data = {};
    Items& idle = caches[item->pool_].idle;
    idle.push_back(std::move(item));
    ++idleTotal;
}

void ByteDataBase::cacheList(Items& items) {
    if (flag5)
        for (Item& item : items) addOne(std::move(item));
    items.clear();
}

std::int32_t ByteDataBase::getTotal() { return idleTotal; }

void ByteDataBase::log() {
    const std::string rule(50, '-');
    DorvoDebug::Log(rule);
    for (const Pool& pool : caches) DorvoDebug::Log(static_cast<std::int32_t>(pool.idle.size()));
    DorvoDebug::Log(rule);
}

std::string ByteDataBase::toText(const Items& items) {
    std::string text;
    for (std::size_t i = 0; i < items.size(); ++i) {
        const ByteDataBase& item = *items[i];
        // The number is the field's place in the list: an int in front begins with " $int-0:" and
        // a string after it with " $string-1:".
        text += " $" + std::string(item.type) + "-" + std::to_string(i) + ":";
        if (item.type == Type::data_type_byteArray)
            text += "byteArray";
        else
            text += item.data.isNumber() ? item.data.toText() : secrets::lengthOf(item.data.text());
    }
    return text;
}

}  // namespace dorvo
