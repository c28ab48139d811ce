#pragma once
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/script/ScriptFunction.h"

namespace dorvo {

/// The tables of message codes and parsers.
class ServerCodeCollection {
public:
    static void initServerInterface(const std::vector<Ref<Object>>& declaring) {
        log::notBuiltYet("ServerCodeCollection::initServerInterface");
    }
    static void initParserServerCode(const std::vector<Ref<Object>>& parsers) {
        log::notBuiltYet("ServerCodeCollection::initParserServerCode");
    }
    static void addServerInterfaceLua(const Ref<ScriptTable>& codes, const std::string& name) {
        log::notBuiltYet("ServerCodeCollection::addServerInterfaceLua");
    }
    static void addParserServerCodeLua(const Ref<ScriptTable>& parsers, const std::string& name) {
        log::notBuiltYet("ServerCodeCollection::addParserServerCodeLua");
    }
};

}  // namespace dorvo
