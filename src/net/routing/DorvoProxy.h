#pragma once
#include "core/DorvoDyBehaviour.h"

namespace dorvo {

/// Base for the objects that keep what commands have received.
class DorvoProxy : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<DorvoProxy>& it);
};

/// Base for their plain records, which reach the log through it.
struct DorvoProxyData {
    template <class... A>
    static void trace(const A&... values) {
        DorvoDebug::Log(values...);
    }
    template <class... A>
    static void LogError(const A&... values) {
        DorvoDebug::LogError(values...);
    }
    static void LogException(const std::exception& error) { DorvoDebug::LogException(error); }
};

}  // namespace dorvo
