/*
 * Static entry points that keep no state: each passes its own name to log::notBuiltYet and does
 * nothing more, so the account and the password don't reach the log.
 */
#pragma once
#include <cstdint>
#include <string>

#include "engine/log/Log.h"

namespace dorvo::Tolvane {

/// The account service of test builds on a desktop.
class SimpleSDKObject {
public:
    static void Passport(const std::string& account) { log::notBuiltYet("SimpleSDKObject::Passport"); }
    static void Password(const std::string& password) { log::notBuiltYet("SimpleSDKObject::Password"); }
    static void StartInit(std::int32_t kind) { log::notBuiltYet("SimpleSDKObject::StartInit"); }
    static void StartLogin(std::int32_t kind) { log::notBuiltYet("SimpleSDKObject::StartLogin"); }
};

}  // namespace dorvo::Tolvane
