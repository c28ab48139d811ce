#pragma once
#include "core/RequestMessageQueue.h"
#include "engine/log/Log.h"

namespace dorvo {

/// The launch's first stage: which servers to ask, and for which app version.
class Loading1 : public Object {
public:
    static void describe(ClassOf<Loading1>& it) { it.extends<Object>(); }

    /// Once the SDK has started.
    void init() { log::notBuiltYet("Loading1::init"); }
    /// The download line in use.
    std::string getCDN() {
        log::notBuiltYet("Loading1::getCDN");
        return "";
    }
    static void afterPKg_CRC(std::int32_t result) { log::notBuiltYet("Loading1::afterPKg_CRC"); }

    std::string appVer;
    static inline constinit Ref<RequestMessageQueue> delDictQueue;  // tells when the scripts of the packages are read
};

}  // namespace dorvo
