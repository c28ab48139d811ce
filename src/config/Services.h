#pragma once
#include <string>

namespace dorvo {

/// Where the update package on its way is kept.
class Services {
public:
    static void init() {}

    static inline std::string clientUpdatePackURL;  // a path in the cache
};

}  // namespace dorvo
