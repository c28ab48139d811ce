#pragma once
#include <vector>

#include "engine/object/ClassOf.h"

namespace dorvo {

class DorvoCommand;

/// Where a game plugs its message vocabulary into the framework.
class DorvoModelLocator : public Object {
public:
    static void describe(ClassOf<DorvoModelLocator>& it);

    /// Registers what the operations below answer, once in a run, whichever locator comes first.
    void init();

    virtual bool ecrypt() const { return false; }
    /// Objects whose fields name the message codes.
    virtual std::vector<Ref<Object>> getServerCode() { return {}; }
    /// Objects whose operations parse incoming messages.
    virtual std::vector<Ref<Object>> getParserServerCode() { return {}; }
    /// Hears every decoded message.
    virtual Ref<DorvoCommand> getReceiveSocketDataCommand();
    virtual void registerEventCommand();
    virtual std::vector<Ref<DorvoCommand>> getEventCommands();

private:
    static bool inited_;
};

}  // namespace dorvo
