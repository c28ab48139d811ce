#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

class Dictionary;

/// The phone's native side: the publisher's SDK and the app's host activity. This one stands in for them. It logs what
/// it is sent, and answers what a friendly phone would, so that an ordinary start goes through.
///
/// A file says otherwise, where it says anything:
///
///     {
///       "available": true,                             whether the SDK starts at all
///       "device": { "deviceModel": "P7" },             see `DeviceFacts`
///       "values": { "ChannelCode": "test" },           what the SDK answers when it is asked for a value
///       "activity": { "getNetWorkType": 3 },           what the activity's methods answer
///       "replies": {                                   what comes back for a command, each part a frame later
///         "doInit": { "code": "101", "msg": "no network" },
///         "doCheckObb": [ { "code": "100", "obj": { "percent": "50" } }, … ],
///         "doShowFloat": { "operation": "onBackBtnPressed", "text": "" }
///       },
///       "voice": { … }, "movie": { … }                 see `VoiceStandIn` and `MoviePlayer`
///     }
///
/// A reply goes to the operation `proxyToGame` of the scene object "sdk", or to the operation that it names.
class NativeSide {
public:
    /// Fails with a line that says what is wrong with the file.
    static void load(const std::string& file);
    /// What the file says for the stand-in of another service; empty where it says nothing.
    static Ref<Dictionary> toldOf(const std::string& service);

    // The SDK. A value that was set is answered from then on.
    static bool start();
    static void stop();
    static std::string get(const std::string& key, const std::string& argument = {});
    static void set(const std::string& key, const std::string& value);
    /// A command: `{"eventName": …, "eventData": …}`.
    static void send(const std::string& command);

    /// A static method of the host activity, by name. Unknown ones answer none.
    static Value callActivity(const std::string& method, const std::vector<std::string>& arguments = {});
};

}  // namespace dorvo
