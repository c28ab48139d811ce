#pragma once
#include <cstdint>

namespace dorvo {

/// The codes that downloads and updates pass with their error events.
struct ErrorEnum {
    static constexpr std::int32_t error_fullDisk_code = 23;
    static constexpr std::int32_t error_noFind_code = 404;
    static constexpr std::int32_t error_notPub_code = 403;  // the package isn't published yet
    static constexpr std::int32_t error_head_code = 13;     // no usable answer
    static constexpr std::int32_t error_crc_code = 131;
    static constexpr std::int32_t CURLE_COULDNT_RESOLVE_HOST = 6;
};

}  // namespace dorvo
