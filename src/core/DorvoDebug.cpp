/*
 * Sends log lines from C++ and scripts to WriteLog, the engine's log or the crash reporter. The
 * templates in the class test a switch and join their values, then pass one finished line to a
 * function here, which adds the time where needed and picks the target by platform and build.
 * Assigning `enabled` does more than store a flag: it also updates socket logging, the log writers
 * and, in the editor, the Lua side. Describe offers the same operations to scripts.
 */
#include "core/DorvoDebug.h"

#include "base/ToolUtils.h"
#include "core/DorvoTimeUtils.h"
#include "core/WriteLog.h"
#include "engine/log/Secrets.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/platform/CrashService.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/platform/Platform.h"
#include "engine/time/Clock.h"
#include "net/messages/DorvoSocketSendDataProxy.h"
#include "script/DorvoCallLuaTool.h"
#include "sdk/SDK.h"
#include "services/DorvoLuaUtil.h"

namespace dorvo {
namespace {

std::string timeOfDay() { return DorvoTimeUtils::getFormat(Clock::localTicks(), "HH:mm:ss:ffff"); }

/// Players have no console that shows when a line was written.
std::string timeInRelease() { return ToolUtils::isRelease() && !ToolUtils::isPC() ? timeOfDay() : ""; }

}  // namespace

// Starts as true, so assigning true first returns early and runs none of the setter's side
// effects.
DorvoDebug::Switch DorvoDebug::enabled;
std::atomic<bool> DorvoDebug::luaSetLogEnabled = true;
std::atomic<bool> DorvoDebug::crashReport = false;
// Constant initialisation makes this usable from the dynamic initialisers of other source files,
// whatever order they run in.
constinit Value DorvoDebug::packConf_ins;

void DorvoDebug::Switch::operator=(bool on) {
    if (on == on_) return;
    // On a Mac editor or a Windows player the switch stays on: assigning false there stores true
    // again. The lines below therefore read on_, the value in effect, and not the argument.
    on_ = on || ToolUtils::isMacEditor() || Platform::isWindowsPlayer();
    DorvoSocketSendDataProxy::logEnabled = on_.load();
    // Counterpart of stopLogThread, which may have ended the writers while logging was off.
    if (on_) WriteLog::resumeWriters();
    if (ToolUtils::isEditor()) DorvoCallLuaTool::callLua("DorvoLuaHooks.logEnabled", on_ ? 1 : 0);
}

// On the desktop, warnings pass even with `enabled` off.
bool DorvoDebug::isWarned() { return ToolUtils::isPC() || enabled; }
// Does not look at `enabled`, so loadLog and profileLog still work when that is off.
bool DorvoDebug::isWatched() { return !ToolUtils::isRelease2(); }

void DorvoDebug::logLine(const std::string& line) { WriteLog::Log(timeInRelease() + line); }
void DorvoDebug::writeLine(const std::string& line) { WriteLog::writeLog(timeOfDay() + line); }
void DorvoDebug::writeServerLine(const std::string& line) {
    std::string now = DorvoTimeUtils::getNowFormat("/");
    // Keeps what follows the first space, which drops a leading date. Without a space, find gives
    // npos, and npos + 1 wraps to 0, so the whole text stays.
    WriteLog::writeLog(now.substr(now.find(' ') + 1) + line);
}
void DorvoDebug::forceLine(const std::string& line) {
    // Phones get nothing from forceLog or profileLog, whatever the switches say.
    if (!ToolUtils::isPhone()) log::warning(timeInRelease() + line);
}
void DorvoDebug::editorLine(const std::string& line) {
    if (ToolUtils::isEditor()) log::information(line);
}

// Outside the editor the line passes through LogW, which tests isWarned again and joins a second
// time: LogWarning("a") arrives here as ":a / " and leaves LogW as "::a /  / ".
void DorvoDebug::warn(const std::string& line) {
    if (ToolUtils::isEditor())
        log::warning(line);
    else
        LogW(line);
}

// Log drops its line when `enabled` is off, but the engine's error log in the editor and the crash
// report elsewhere do not depend on that switch. As in warn, the line is joined twice:
// LogError("a") comes in as ":a / ", and Log makes it ">::a /  / ".
void DorvoDebug::fail(const std::string& line) {
    if (ToolUtils::isEditor()) {
        Log(" ------ error ------", line);
        log::error(line);
    } else {
        Log(line);
        const std::string shown = secrets::withPlainAddresses(line);
        if (crashReport) CrashService::report(shown, shown, shown);
    }
}

// The editor never reports to CrashService. Elsewhere, with crashReport off, the exception leaves
// no trace, not even a log line.
void DorvoDebug::LogException(const std::exception& error) {
    if (ToolUtils::isEditor())
        log::exception("", error);
    else if (crashReport)
        CrashService::report(error);
}

void DorvoDebug::stopLogThread() {
    // Does nothing while logging is on, so a script cannot end writers that are still in use.
    if (!enabled) WriteLog::stopWriters();
}
void DorvoDebug::setDefaultLoger(bool on) { log::setPrinting(on); }

std::string DorvoDebug::getSystemInfo() {
    // Rows are printed in this order. A heading has an empty value and the address row an empty
    // label, so one loop can join them all.
    struct {
        const char* label;
        std::string value;
    } lines[] = {
        {"---------ip---------", ""},
        {"", DorvoLuaUtil::getIP()},
        {"---------cpu---------", ""},
        {"操作系统的名称:", DeviceFacts::get("operatingSystem")},
        {"处理器的名称", DeviceFacts::get("processorType")},
        {"当前处理器的数量", DeviceFacts::get("processorCount")},
        {"当前系统内存数", DeviceFacts::get("systemMemorySize")},
        {"系统语言", DeviceFacts::get("systemLanguage")},
        {"---------gpu---------", ""},
        {"用户定义的设备的名称:", DeviceFacts::get("deviceName")},
        {"npot:", DeviceFacts::get("npotSupport")},
        {"设备的模型:", DeviceFacts::get("deviceModel")},
        {"当前显存的大小:", DeviceFacts::get("graphicsMemorySize")},
        {"显卡的名字:", DeviceFacts::get("graphicsDeviceName")},
        {"渲染阶段:", DeviceFacts::get("graphicsShaderLevel")},
        {"显卡的厂商:", DeviceFacts::get("graphicsDeviceVendor")},
        {"显卡的类型:", DeviceFacts::get("graphicsDeviceType")},
        {"显卡的标识符代码:", DeviceFacts::get("graphicsDeviceID")},
        {"该显卡所支持的图形API版本:", DeviceFacts::get("graphicsDeviceVersion")},
        {"一个唯一的设备标识符。这是保证为每一台设备是唯一的:", DeviceFacts::get("deviceUniqueIdentifier")},
    };
    std::string report;
    // The line break goes before each row except the first, so the report neither starts nor ends
    // with one.
    for (auto& [label, value] : lines) report += (report.empty() ? "" : "\n") + (label + value);
    // Battery and disk space come from the SDK object, so they are left out on the desktop and as
    // long as no instance exists.
    if (!ToolUtils::isPC() && SDK::instance)
        report += "\n剩余电量:" + text::of(std::int64_t(SDK::instance->GetPower())) +
                  "\n剩余空间:" + text::of(SDK::instance->freeDiskSpace(false));
    return report;
}

void DorvoDebug::describe(ClassOf<DorvoDebug>& it) {
    it.extends<Object>();
    it.constructor();
    // The log operations are templates with no single address to register, hence the small
    // lambdas. A script's values arrive as one Arguments, which append unrolls: Log("a", "b")
    // gives ">:a / b / ", just as from C++.
    it.function("Log", +[](Arguments values) { Log(values); });
    it.function("LogW", +[](Arguments values) { LogW(values); });
    it.function("writeLog", +[](Arguments values) { writeLog(values); });
    it.function("forceLog", +[](Arguments values) { forceLog(values); });
    it.function("loadLog", +[](Arguments values) { loadLog(values); });
    it.function("socketLog", +[](Arguments values) { socketLog(values); });
    it.function("profileLog", +[](Arguments values) { profileLog(values); });
    it.function("poolLog", +[](Arguments values) { poolLog(values); });
    it.function("cacheLog", +[](Arguments values) { cacheLog(values); });
    it.function("themeLog", +[](Arguments values) { themeLog(values); });
    it.function("threadLog", +[](Arguments values) { threadLog(values); });
    it.function("battleLog", +[](Arguments values) { battleLog(values); });
    it.function("LogWarning", +[](Arguments values) { LogWarning(values); });
    it.function("LogWarning2", +[](Arguments values) { LogWarning2(values); });
    it.function("LogError", +[](Arguments values) { LogError(values); });
    it.function("Log3", +[](Arguments values) { Log3(values); });
    // Scripts pass any value; its text is wrapped in an Error to fit the C++ signature.
    it.function("LogException", +[](Value error) { LogException(Error(error.toText())); });
    // Kept for scripts that still call them: there is nothing to check and no editor to pause.
    it.function("Assert", +[](Arguments) {});
    it.function("Break", +[] {});
    it.function("printObj", +[](Value value) { return value.toText(); });
    it.function("stopLogThread", &stopLogThread);
    it.function("setDefaultLoger", &setDefaultLoger);
    it.function("getSystemInfo", &getSystemInfo);
    // The setter goes through Switch::operator=, so a script's change has the same side effects as
    // one from C++, and reading back can give true after false was set.
    it.staticProperty("enabled", +[] { return static_cast<bool>(enabled); }, +[](bool on) { enabled = on; });
    it.staticProperty(
        "luaSetLogEnabled", +[] { return luaSetLogEnabled.load(); }, +[](bool on) { luaSetLogEnabled = on; });
    it.staticProperty("crashReport", +[] { return crashReport.load(); }, +[](bool on) { crashReport = on; });
    it.variable("isEditor", &isEditor);
    it.variable("enabled_drawline", &enabled_drawline);
    it.variable("loadLog_enabled", &loadLog_enabled);
    it.variable("packConf_ins", &packConf_ins);
}
DORVO_CLASS(DorvoDebug);

}  // namespace dorvo
