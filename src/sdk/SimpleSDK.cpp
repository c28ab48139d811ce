/*
 * Logs what a device would otherwise receive: a value goes in masked, and a command is parsed for
 * its event name, the only part of it that is written.
 */
#include "sdk/SimpleSDK.h"

#include "base/JsonObject.h"
#include "core/DorvoDebug.h"
#include "engine/log/Secrets.h"
#include "engine/object/ClassOf.h"

namespace dorvo::Tolvane {

void SimpleSDK::Set(const std::string& key, const std::string& value) {
    DorvoDebug::Log("SimpleSDK", "Set key :  " + key + ", value : " + secrets::masked(key, value));
}

void SimpleSDK::Send(const std::string& command) {
    DorvoDebug::Log("SimpleSDK", "Send eventName : " + create<JsonObject>(command)->GetString("eventName"));
}

}  // namespace dorvo::Tolvane
