#pragma once
#include <string>

namespace dorvo {

/// Where the whole framework writes. Set at the start, and scripts may change it at any time: it belongs to the main
/// thread, and a worker is handed a copy.
class CacheFolder {
public:
    static inline std::string path;
    static inline std::string pictures;  // for those that players keep: on Android, on the external storage
};

}  // namespace dorvo
