#pragma once
#include <cstddef>
#include <cstdint>
#include <string>

#include "engine/object/Value.h"

// The checksum by which downloads are known, in two forms. Both write it as a decimal number, and that text is
// compared.
namespace dorvo {

class File;

namespace CRC {

class ICRC {
public:
    virtual ~ICRC() = default;
    virtual std::int64_t Value() const = 0;
    virtual void Reset() = 0;
    virtual void Crc(std::int32_t byte) = 0;
    virtual void Crc(const Bytes& buf) = 0;
    virtual void Crc(const Bytes& buf, std::int32_t offset, std::int32_t length) = 0;
};

/// Its value is always the finished checksum of all it has seen.
class Crc32 : public ICRC {
public:
    std::int64_t Value() const override { return crc; }
    /// Goes on from an earlier checksum.
    void setValue(std::int64_t value) { crc = static_cast<std::uint32_t>(value); }
    void Reset() override { crc = 0; }
    void Crc(std::int32_t byte) override;
    void Crc(const Bytes& buf) override;
    void Crc(const Bytes& buf, std::int32_t offset, std::int32_t length) override;

    /// One step of the bare register.
    static std::uint32_t ComputeCrc32(std::uint32_t reg, std::uint8_t byte);
    /// Of a whole file; empty and with a console line when it can't be read.
    std::string createCRC(const std::string& path);

private:
    std::uint32_t crc = 0;
};

}  // namespace CRC

namespace Tolvane {

/// For content that comes in slices, frame by frame. It is finished only when asked, and may go on after that.
class CRC32 {
public:
    void Reset() { mHash = 0xFFFFFFFF; }
    void Update(const Bytes& bytes, std::int32_t count);
    std::string Final() const { return std::to_string(~mHash); }

    static std::uint32_t GetCRC32(const Bytes& bytes);
    /// Of the rest of an open file, which stays open.
    static std::uint32_t GetCRC32(File& stream);

private:
    std::uint32_t mHash = 0xFFFFFFFF;
};

}  // namespace Tolvane
}  // namespace dorvo
