#pragma once
#include <string>

#include "engine/log/Log.h"
#include "engine/object/Object.h"

namespace dorvo {

/// Where log lines go: the engine's console, or in release builds the file "outLog.txt". It also hears the engine's own
/// log: an error there, from whatever thread, is shown to the player in the game-error pop-up.
class WriteLog : public Object {
public:
    static void describe(ClassOf<WriteLog>& it);

    /// Begins both log files anew, once in a run.
    static void run();
    /// To the console, or to the file in a release build.
    static void Log(std::string line);
    /// To the file, whatever the build.
    static void writeLog(std::string line);
    /// To "outWarning.txt", which is for the scripts alone.
    static void Log3(const std::string& line);

    /// Begins to hear the engine's log. `force` does it without `DorvoDebug::enabled` too.
    static void registerLogCallback(bool force);
    static void unRegisterLogCallback();

    // The two writers. Lines are kept until they start for the first time.
    static void startWriters();
    static void stopWriters();
    /// After they were stopped: logging is wanted again.
    static void resumeWriters();

private:
    static void HandleLog(const log::Line& line);
    static void Log2(const std::string& line);
    static void updateServer(const std::string& message, const std::string& stack);
    static void showErrors();
};

}  // namespace dorvo
