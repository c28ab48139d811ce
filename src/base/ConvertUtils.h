#pragma once
#include <bit>
#include <cmath>
#include <cstring>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/object/Value.h"

namespace pugi {
class xml_document;
}

namespace dorvo {

/// Conversions between bytes, texts and numbers. From any thread.
class ConvertUtils {
public:
    /// 128 to 255 are the negative ones.
    static std::int32_t byteToInt(std::uint8_t byte) { return static_cast<std::int8_t>(byte); }
    /// What isn't UTF-8 becomes U+FFFD.
    static std::string byteArrayToString(const Bytes& bytes);
    static Bytes stringToByteArray(const std::optional<std::string>& text);

    /// The smallest whole number that isn't below.
    static std::int32_t Ceiling(float number) { return Value(std::ceil(number)).int32(); }
    static std::int32_t floatToint(float number) { return Ceiling(number); }
    static float intTofloat(std::int32_t number) { return static_cast<float>(number); }
    static std::int64_t intToLong(std::int32_t number) { return number; }
    /// Fails when it doesn't fit.
    static std::int32_t longToInt(std::int64_t number);

    static std::string arrayToString(const std::vector<std::string>& items, const std::string& separator);
    /// Indented.
    static std::string ConvertXmlToString(const pugi::xml_document& document);

    /// The bytes of a number with 16, 32 or 64 bits, the least significant first.
    // clang-format off
    template <class T>
        requires(std::is_arithmetic_v<T> && sizeof(T) >= 2 && !std::is_same_v<T, bool>)
    static Bytes GetBytes(T number) {
        // clang-format on
        Bytes bytes(sizeof number);
        std::memcpy(bytes.data(), &number, sizeof number);
        if constexpr (std::endian::native == std::endian::big) return {bytes.rbegin(), bytes.rend()};
        return bytes;
    }
};

}  // namespace dorvo
