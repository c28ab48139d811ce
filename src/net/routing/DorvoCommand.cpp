/*
 * Keeps handlers under their names and calls them when a message of that name arrives.
 * Registration fills two tables, one with operations of objects and one with dotted names of
 * script functions. `processorSocketData` puts the prefix before the message's name and tries the
 * first table, then the second only if the first has no entry. Several handlers may share a name,
 * and they run in the order they were registered.
 */
#include "net/routing/DorvoCommand.h"

#include "core/DorvoBehaviour.h"
#include "core/EventDispatcher.h"
#include "engine/script/ScriptFunction.h"
#include "net/routing/Notification.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {
namespace {

bool isHandler(const std::string& name) { return name.find(DorvoCommand::prefix) != std::string::npos; }

/// Calls those that are there now.
template <class Table, class F>
bool callAll(const Table& handlers, const std::string& name, F&& call) {
    // The name is used only for this lookup, so a handler that routes another message may
    // overwrite `handlerName_` meanwhile.
    auto found = handlers.find(name);
    if (found == handlers.end()) return false;
    const auto& list = found->second;
    // The count is taken before the first call, so a handler added during the loop waits for the
    // next message. Appending to a deque leaves references to its entries valid, and growth of the
    // map doesn't move the list.
    for (std::size_t i = 0, count = list.size(); i < count; ++i) call(list[i]);
    return true;
}

}  // namespace

void DorvoCommand::registerCommand(const Ref<Object>& command) {
    for (const MethodCls& handler : MethodCls::allOf(command, isHandler)) {
        std::deque<MethodCls>& handlers = parser_ls[handler.name];
        handlers.push_back(handler);
        // A second handler is only reported; both are called.
        if (handlers.size() > 1) DorvoDebug::socketLog("command have more,", name);
    }
}

void DorvoCommand::registerCommandLua(const Ref<ScriptTable>& table, const std::string& tableName) {
    if (!table) throw ArgumentError("the table of handlers " + tableName + " is missing");
    for (const Value& entry : table->keys()) {
        const std::string key = entry.toText();
        // These keys are not taken as handlers. Any other is, whatever its value or prefix, but
        // only names that start with "socketTo" can match a message.
        if (key.empty() || key == "clearData" || key == "classname" || key == "getSceneBehName") continue;
        std::deque<std::string>& handlers = parserLua_ls[key];
        // Key "socketToLogin" of the table "LoginCommand" becomes "LoginCommand.socketToLogin".
        handlers.push_back(tableName + "." + key);
        if (handlers.size() > 1) DorvoDebug::socketLog("commandLua have more,", key, tableName);
    }
}

bool DorvoCommand::processorSocketData(const Notification& message) {
    handlerName_.resize(prefix.size());
    handlerName_ += message.getName();
    const Value& record = message.getBody();
    // The script table is searched only when no handler of the first table ran, so `handlerName_`
    // is still unchanged then.
    return callAll(parser_ls, handlerName_, [&](const MethodCls& own) { own.invokeMethod2(record); }) ||
           callAll(parserLua_ls, handlerName_,
                   [&](const std::string& name) { DorvoCallLuaTool::callLua(name, record); });
}

void DorvoCommand::registerEventCommand(const std::string& event, DorvoCommand& command) {
    // Without the app's dispatcher nothing is registered, and the caller isn't told.
    if (Ref<EventDispatcher> app = DorvoBehaviour::appEvents())
        app->addEventListener(event, {&command, &DorvoCommand::execute}, command.getCommandSign());
}

void DorvoCommand::describe(ClassOf<DorvoCommand>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
    it.operation("receiveDataFromSocketEvent", &DorvoCommand::receiveDataFromSocketEvent);
    it.operation("registerCommand", &DorvoCommand::registerCommand);
    it.operation("registerCommandLua", &DorvoCommand::registerCommandLua);
    it.operation("getEvent", &DorvoCommand::getEvent);
    it.operation("getCommandSign", &DorvoCommand::getCommandSign);
    it.operation("execute", &DorvoCommand::execute);
    it.function("registerEventCommand", &registerEventCommand);
    // The entries of this table hold references to objects; the script table holds only text.
    it.holds(&DorvoCommand::parser_ls);
}
DORVO_CLASS(DorvoCommand);

}  // namespace dorvo
