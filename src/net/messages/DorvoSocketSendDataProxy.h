#pragma once
#include <atomic>

#include "core/DisposeData.h"
#include "net/messages/ByteDataBase.h"
#include "net/messages/SocketLog.h"

namespace dorvo {

/// A message on its way to the server: its id, a back code of the caller's choice, then its fields in the order added.
/// `DorvoSocketManager::getSocketSendData` begins one; once it is sent, it is the connection's.
///
/// Its payload: id and back code in 16 bits each, a byte that is 1 when the rest is deflated, the fields.
class DorvoSocketSendDataProxy : public DisposeData {
public:
    static void describe(ClassOf<DorvoSocketSendDataProxy>& it);

    void addMsgHead(std::int16_t id);
    void addByteData(std::uint8_t value) { add(ByteDataConst::data_type_byte, value, 1); }
    void addShortData(std::int16_t value) { add(ByteDataConst::data_type_short, value, 2); }
    void addIntData(std::int32_t value) { add(ByteDataConst::data_type_int, value, 4); }
    void addLongData(std::int64_t value) { add(ByteDataConst::data_type_long, value, 8); }
    void addFloatData(float value) { add(ByteDataConst::data_type_float, value, 4); }
    /// Fails for more than 65,535 bytes.
    void addStringData(const std::string& text);
    /// Without their length.
    void addByteArray(const Bytes& bytes) { add(ByteDataConst::data_type_byteArray, bytes, bytes.size()); }
    /// Its bytes aren't counted.
    void addItem(ByteDataBase::Item item) { data_ls.push_back(std::move(item)); }

    /// Fails when there is no such item.
    const Value& getItemData(std::int32_t index) const;
    std::int16_t getHead() const { return static_cast<std::int16_t>(getItemData(0).int32()); }
    Ref<SocketLog> createSendByteArray() const;

    /// Gives it its running number, once for life.
    void createIndex();
    void clear();
    void Dispose() override { data_ls.clear(); }

    std::int32_t socketIndex = 0;
    std::int16_t msgHead = 0;
    std::int32_t byte_total = 0;                        // what its items will write
    static inline std::int32_t socket_total = 0;        // the last running number given out
    static inline bool needCompress = false;            // whether longer messages are deflated
    static inline std::atomic<bool> logEnabled = true;  // whether records describe themselves; follows the log's switch

private:
    void add(std::string_view type, Value value, std::size_t bytes);

    ByteDataBase::Items data_ls;
};

}  // namespace dorvo
