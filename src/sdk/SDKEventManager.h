#pragma once
#include <initializer_list>
#include <string>
#include <utility>

namespace dorvo::Tolvane {

/// Puts together the commands for the publisher's SDK.
class SDKEventManager {
public:
    using Field = std::pair<const char*, std::string>;
    /// A command with its data in order; without data it carries an empty text.
    static void Send(const std::string& eventName, std::initializer_list<Field> data = {});

    static void CloseSplash() { Send("doCloseSplash"); }
    static void SetLanguage(const std::string& language);
    static void SetRoleRealNameAuth(const std::string& status);
    static std::string GetVersionName();
};

}  // namespace dorvo::Tolvane
