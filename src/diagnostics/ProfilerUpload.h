#pragma once
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// Sends debug text to a developer's profiler server.
class ProfilerUpload : public Object {
public:
    ProfilerUpload() { log::notBuiltYet("ProfilerUpload"); }
    static void describe(ClassOf<ProfilerUpload>& it) { it.extends<Object>(); }

    void sendMsg(std::int32_t type, const std::string& text) { log::notBuiltYet("ProfilerUpload::sendMsg"); }
    static inline Ref<ProfilerUpload> instance;
};

}  // namespace dorvo
