#pragma once
#include <atomic>
#include <string>
#include <string_view>

#include "engine/object/Call.h"

namespace dorvo {

/// The log of the framework and its scripts, from any thread. Every operation takes any values and joins them into one
/// line, each followed by " / ". Release builds write to "outLog.txt", all others to the engine's console.
class DorvoDebug : public Object {
public:
    static void describe(ClassOf<DorvoDebug>& it);

    // Lines for developers; all but the last three need `enabled`.
    template <class... A>
    static void Log(const A&... values) {
        if (enabled) logLine(">:" + join(values...));
    }
    template <class... A>
    static void socketLog(const A&... values) {
        if (enabled) Log("type socket:" + join(values...));
    }
    template <class... A>
    static void poolLog(const A&... values) {
        if (enabled) Log("type pool:" + join(values...));
    }
    template <class... A>
    static void cacheLog(const A&... values) {
        if (enabled) Log("type cache:" + join(values...));
    }
    template <class... A>
    static void themeLog(const A&... values) {
        if (enabled) Log("type theme:" + join(values...));
    }
    template <class... A>
    static void battleLog(const A&... values) {
        if (enabled) Log("type battle:" + join(values...));
    }
    template <class... A>
    static void LogW(const A&... values) {
        if (isWarned()) logLine(":" + join(values...));
    }
    template <class... A>
    static void forceLog(const A&... values) {
        forceLine(":" + join(values...));
    }
    template <class... A>
    static void profileLog(const A&... values) {
        if (isWatched()) forceLog("type profile:" + join(values...));
    }

    // Lines for the log file, whatever the build. The first shows the server's time.
    template <class... A>
    static void writeLog(const A&... values) {
        if (enabled) writeServerLine(":" + join(values...));
    }
    template <class... A>
    static void threadLog(const A&... values) {
        if (enabled) writeLine("type thread:" + join(values...));
    }
    template <class... A>
    static void loadLog(const A&... values) {
        if (isWatched()) writeLine(">:type load:" + join(values...));
    }

    template <class... A>
    static void LogWarning(const A&... values) {
        if (isWarned()) warn(":" + join(values...));
    }
    template <class... A>
    static void LogWarning2(const A&... values) {
        if (enabled) warn(":" + join(values...));
    }
    /// Also tells the crash reporter, when it is switched on.
    template <class... A>
    static void LogError(const A&... values) {
        fail(":" + join(values...));
    }
    static void LogException(const std::exception& error);
    /// For the editor's console alone.
    template <class... A>
    static void Log3(const A&... values) {
        editorLine(":" + join(values...));
    }

    /// Ends the log writers while logging is off.
    static void stopLogThread();
    /// Whether the engine's own log lines are printed.
    static void setDefaultLoger(bool on);
    /// What is known of this device, for reports.
    static std::string getSystemInfo();

    /// Whether there are lines for developers. Always on the desktop.
    static class Switch {
    public:
        operator bool() const { return on_.load(std::memory_order_relaxed); }
        void operator=(bool on);

    private:
        std::atomic<bool> on_ = true;
    } enabled;
    static std::atomic<bool> luaSetLogEnabled;  // the scripts' switch for the log files and for catching engine errors
    static std::atomic<bool> crashReport;       // errors go to the crash reporter too
    static inline bool isEditor = false;
    // Only the scripts read these.
    static inline bool enabled_drawline = true;
    static inline bool loadLog_enabled = true;
    static Value packConf_ins;

private:
    template <class... A>
    static std::string join(const A&... values) {
        std::string line;
        (append(line, values), ...);
        return line;
    }
    static void append(std::string& line, std::string_view text) { line.append(text).append(" / "); }
    static void append(std::string& line, const std::string& text) { append(line, std::string_view(text)); }
    static void append(std::string& line, const char* text) { append(line, std::string_view(text)); }
    static void append(std::string& line, const Arguments& values) {
        for (const Value& value : values) append(line, value.toText());
    }
    template <class T>
    static void append(std::string& line, const T& value) {
        append(line, toValue(value).toText());
    }

    static bool isWarned();
    static bool isWatched();
    static void logLine(const std::string& line);
    static void forceLine(const std::string& line);
    static void writeLine(const std::string& line);
    static void writeServerLine(const std::string& line);
    static void warn(const std::string& line);
    static void fail(const std::string& line);
    static void editorLine(const std::string& line);
};

}  // namespace dorvo
