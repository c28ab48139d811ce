/*
 * Hands a game's message codes, parsers and commands to the framework, then enters the locator in
 * the core. The defaults answer empty lists, so a derived class supplies the content.
 */
#include "app/DorvoModelLocator.h"

#include "config/DorvoCore.h"
#include "core/DorvoDebug.h"
#include "net/routing/DorvoCommand.h"
#include "net/routing/ServerCodeCollection.h"

namespace dorvo {

bool DorvoModelLocator::inited_ = false;

Ref<DorvoCommand> DorvoModelLocator::getReceiveSocketDataCommand() { return nullptr; }
std::vector<Ref<DorvoCommand>> DorvoModelLocator::getEventCommands() { return {}; }

void DorvoModelLocator::init() {
    // The flag is static: a second locator, of whatever class, returns here and doesn't replace
    // the first in the core.
    if (std::exchange(inited_, true)) return;
    DorvoDebug::Log("DorvoModelLocator inited");
    ServerCodeCollection::initServerInterface(getServerCode());
    ServerCodeCollection::initParserServerCode(getParserServerCode());
    registerEventCommand();
    DorvoCore::instance()->modelLocator = Ref<DorvoModelLocator>(this);
}

void DorvoModelLocator::registerEventCommand() {
    // Each command is entered under the event it names itself.
    for (const Ref<DorvoCommand>& command : getEventCommands())
        DorvoCommand::registerEventCommand(command->getEvent(), *command);
}

void DorvoModelLocator::describe(ClassOf<DorvoModelLocator>& it) { it.extends<Object>(); }
DORVO_CLASS(DorvoModelLocator);

}  // namespace dorvo
