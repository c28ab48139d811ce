#pragma once
#include <map>
#include <string>

#include "engine/object/ClassOf.h"

namespace dorvo {

/// Markers that scripts put around their own code. They are counted, and feed no profiler.
class ClientProfiler {
public:
    ClientProfiler() = delete;
    static void describe(ClassOf<ClientProfiler>& it);

    static void BeginSample() { ++_sampleDepth; }
    /// Gives a marker's id its name.
    static void BeginSample(std::int32_t id, const std::string& name);
    /// One too many is passed over.
    static void EndSample() { _sampleDepth -= _sampleDepth > 0; }

    static inline std::int64_t _sampleDepth = 0;
    static inline std::map<std::int32_t, std::string> _showNames;
};

}  // namespace dorvo
