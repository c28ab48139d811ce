#pragma once
#include "core/DorvoDyBehaviour.h"
#include "engine/log/Log.h"

namespace dorvo {

/// The one timer service: calls in every frame, every so many seconds, or once after so many. Timers carry an owner
/// tag, by which whole groups are removed.
class TimeManager : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<TimeManager>& it) { it.extends<DorvoDyBehaviour>(); }
    static const Ref<TimeManager>& Instance() {
        static constinit Ref<TimeManager> instance;
        if (!instance) instance = create<TimeManager>();
        return instance;
    }

    std::int32_t addFrameListener(const setFunction&, const std::string&, const Arguments& = {}) override { return none(); }
    std::int32_t addFrameListener(std::int32_t, const std::string&, const Arguments& = {}) override { return none(); }
    std::int32_t setInterval(const setFunction&, float, const std::string&, const Arguments& = {}) override { return none(); }
    std::int32_t setInterval(std::int32_t, float, const std::string&, const Arguments& = {}) { return none(); }
    std::int32_t setTimeout(const setFunction&, float, const std::string&, const Arguments& = {}) override { return none(); }
    std::int32_t setTimeout(std::int32_t, float, const std::string&, const Arguments& = {}) { return none(); }
    void removeFrameListener(std::int32_t) override {}
    void clearSetTimeout(std::int32_t) override {}
    void clearInterval(std::int32_t) override {}
    void removeAllTimeByDomain(const std::string& sign) {}
    void removeAllLua() {}
    void skipPause(std::int32_t id, bool skip) {}
    void pause(std::int32_t id) {}
    void unpause(std::int32_t id) {}
    void startServerTime() { log::notBuiltYet("TimeManager::startServerTime"); }

private:
    static std::int32_t none() {
        log::notBuiltYet("TimeManager");
        return 0;
    }
};

}  // namespace dorvo
