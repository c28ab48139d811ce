/*
 * Turns every call into a line in the log, apart from the user id, which is dropped. Once
 * catchExceptions has run, logged exceptions are reported too.
 */
#include "engine/platform/CrashService.h"

#include "engine/log/Log.h"

namespace dorvo {

void CrashService::start(const std::string&) { log::information("crash service: started"); }
void CrashService::setUserId(const std::string&) {}
void CrashService::setAppVersion(const std::string& version) { writeLine("app version " + version); }

void CrashService::catchExceptions() {
    // A static is set up once, so calling this again adds no second listener. Reports are logged
    // as information and don't set it off again.
    static const int listener = log::listen([](const log::Line& line) {
        if (line.kind == log::Kind::exception) report(line.message, "", line.stack);
    });
    static_cast<void>(listener);
}
void CrashService::writeLine(const std::string& line) { log::information("crash service: " + line); }
void CrashService::report(const std::string& name, const std::string&, const std::string&) {
    log::information("crash service: a report about " + name);
}
void CrashService::report(const std::exception& error) { report(error.what(), "", ""); }

}  // namespace dorvo
