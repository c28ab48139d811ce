#pragma once
#include <exception>
#include <string>

namespace dorvo {

/// Where crashes are reported. Nobody is at the other end here: reports are only logged.
class CrashService {
public:
    static void start(const std::string& applicationId);
    static void setUserId(const std::string& id);
    static void setAppVersion(const std::string& version);
    static void setDebugMode(bool) {}
    /// Reports what leaves a hook, a routine or a worker by itself.
    static void catchExceptions();
    static void writeLine(const std::string& line);
    static void report(const std::string& name, const std::string& message, const std::string& stack);
    static void report(const std::exception& error);
};

}  // namespace dorvo
