#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Callback.h"
#include "engine/object/Value.h"

namespace dorvo {

/// A named event with whatever its sender puts in. The same record also stands for a listener: who hears the events of
/// its name. Senders may keep one event and send it again and again with another payload.
class DorvoEvent : public Object {
public:
    using EventCallback = Callback<void(DorvoEvent&)>;
    static void describe(ClassOf<DorvoEvent>& it);
    explicit DorvoEvent(const std::string& name = {}, const Value& data = {}, const Value& data2 = {});

    /// Delivers an event to the listener that this record describes.
    void Execute(DorvoEvent& event);
    /// Keeps an event for the scripts, which are told its number and ask for it by that.
    static std::int32_t cacheEvent(const Ref<DorvoEvent>& event);
    /// None when it isn't among the last ones.
    static Ref<DorvoEvent> getCurrEvent(std::int32_t index);

    // Of a listener.
    EventCallback mCachedCallback;
    std::int32_t mCachedCallbackProxyId = 0;  // above 0: a listener of the scripts
    std::int64_t time = 0;                    // when it was registered last, in local milliseconds
    std::optional<std::string> sign;          // who registered it

    std::string name;
    Value data, data2, data3, data4, data5, data6, data7, data8, data9;
    Value target;  // by convention the sender
    Value target2;
    Value parent;
    std::int32_t index = 0;  // its number among the recent events, 0 before the scripts hear of it

    static inline bool flag1 = true;            // scripts are told the event's number, not given the event
    static inline bool flag2 = false;           // dispatchers are used again
    static inline bool flag3 = true;            // an event that is still kept keeps its number when it is sent again
    static inline std::int32_t max_total = 10;  // more than this many recent events push out the oldest
    static inline std::int32_t cacheEvt_total = 0;  // the last number given out
    static std::vector<Ref<DorvoEvent>> cachelist;  // the recent events, oldest first
};

}  // namespace dorvo
