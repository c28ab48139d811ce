#pragma once
#include <deque>
#include <unordered_map>

#include "core/DorvoDyBehaviour.h"
#include "net/routing/MethodCls.h"

namespace dorvo {

class Notification;
class ScriptTable;

/// Routes a message to its handlers, which are called "socketTo" and its name: the framework's when there are any, else
/// the scripts'. A command can also serve an event of the app.
class DorvoCommand : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<DorvoCommand>& it);

    virtual void receiveDataFromSocketEvent(Notification& message, bool isMain) {}
    /// The object's operations with "socketTo" in their names become handlers.
    void registerCommand(const Ref<Object>& command);
    /// So do the functions of the global table of this name.
    void registerCommandLua(const Ref<ScriptTable>& table, const std::string& tableName);
    /// Whether there was a handler.
    bool processorSocketData(const Notification& message);

    // As the listener of an app event.
    virtual std::string getEvent() { return ""; }
    virtual std::string getCommandSign() { return ""; }
    virtual void execute(DorvoEvent& event) {}
    static void registerEventCommand(const std::string& event, DorvoCommand& command);

    static constexpr std::string_view prefix = "socketTo";

private:
    // By the handlers' name. A handler may register others while it runs, so the lists keep their entries in place.
    std::unordered_map<std::string, std::deque<MethodCls>> parser_ls;
    std::unordered_map<std::string, std::deque<std::string>> parserLua_ls;  // the functions' dotted names
    std::string handlerName_{prefix};  // the last that was looked for; its memory serves the next
};

}  // namespace dorvo
