#pragma once
#include "core/DisposeData.h"
#include "net/messages/ByteDataBase.h"
#include "net/messages/SocketLog.h"

namespace dorvo {

/// A message that came in. Its parser reads the fields of the payload into it, and its handlers fetch them by position:
/// id, back code and error code are items 0 to 2, the body follows.
///
/// It is the connection's, and serves another message once the handlers have returned. Who needs it longer takes
/// `cloneProxy`, or names its id to `DorvoSocketManager::addCacheRecProxy`.
class DorvoSocketReceiveDataProxy : public DisposeData {
public:
    static void describe(ClassOf<DorvoSocketReceiveDataProxy>& it);

    // The payload.
    void setByteArray(const Ref<ByteArray>& buffer);
    void setData(Bytes bytes);
    std::int32_t position() const;
    void setPosition(std::int32_t position);
    std::int32_t bytesAvailable() const;

    // Each reads the next field, keeps it as an item, and answers it.
    std::uint8_t addByteData();
    std::int16_t addShortData();
    std::int32_t addIntData();
    std::int64_t addLongData();
    float addFloatData();
    double addDoubleData();
    std::string addMutableString();
    /// None for a length of 0. Only an offset of 0 leaves room for them all.
    Value addByteArray(std::int32_t length, std::int32_t offset);
    /// Reads a byte without keeping it.
    std::uint8_t addByteData2();
    /// An item that doesn't come from the payload.
    Value addItem(const Value& value);

    std::int32_t size() const { return static_cast<std::int32_t>(data_ls.size()); }
    /// None behind the last.
    Value getItemData(std::int32_t index) const;
    std::int16_t getMsgHead() const { return headItem(0); }
    std::int16_t getMsgBack() const { return headItem(1); }
    std::int16_t getErrorCode() const { return headItem(2); }
    bool isErrorCode() const { return getErrorCode() > 0; }
    Ref<SocketLog> createReceiveByteArray() const;

    /// Goes on with a copy of the payload, from its beginning. The items stay.
    void clone();
    /// A record of its own over a copy of the payload, with nothing read yet.
    Ref<DorvoSocketReceiveDataProxy> cloneProxy() const;
    void clear();
    void Dispose() override;

private:
    friend class ByteArray;
    template <class T>
    T keep(std::string_view type, T value);
    std::int16_t headItem(std::int32_t index) const;

    Ref<ByteArray> byteBa;
    ByteDataBase::Items data_ls;
    const std::shared_ptr<DorvoSocketReceiveDataProxy* const> whileItLives =
        std::make_shared<DorvoSocketReceiveDataProxy*>(this);
};

}  // namespace dorvo
