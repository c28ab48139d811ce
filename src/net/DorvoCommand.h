/*
 * Gives commands a common base whose own methods only report themselves as not built yet; getEvent
 * is virtual, so a subclass can answer with its event.
 */
#pragma once
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// One message handler of the command pattern.
class DorvoCommand : public Object {
public:
    static void describe(ClassOf<DorvoCommand>& it) { it.extends<Object>(); }

    virtual std::string getEvent() {
        log::notBuiltYet("DorvoCommand::getEvent");
        return "";
    }
    void registerEventCommand(const std::string& event) { log::notBuiltYet("DorvoCommand::registerEventCommand"); }
};

}  // namespace dorvo
