#pragma once
#include <string>
#include <vector>

#include "engine/object/Object.h"

namespace dorvo {

class ByteArray;
class DorvoSocketReceiveDataProxy;
class ScriptTable;

/// Which name a message id has, and who parses the messages of that name: an operation of the framework, or else the
/// function of that name in a script's table. The first to claim an id or a name keeps it.
class ServerCodeCollection {
public:
    ServerCodeCollection() = delete;

    /// The constants above 0 of these objects' classes are ids, under their own names.
    static void initServerInterface(const std::vector<Ref<Object>>& interfaces);
    /// Their operations with "msg" in the name, in any case, are parsers.
    static void initParserServerCode(const std::vector<Ref<Object>>& holders);
    /// Ids by name.
    static void addServerInterfaceLua(const Ref<ScriptTable>& codes, const std::string& tableName);
    /// Every key is a message that the global table of this name parses. Fails at one that a script parses already.
    static void addParserServerCodeLua(const Ref<ScriptTable>& parsers, const std::string& tableName);
    static void addCode(std::int16_t code, const std::string& name);
    static void clear();

    /// Empty for an id that nobody knows.
    static const std::string& getSocketEvent(std::int16_t id);
    /// None when there is no parser, or when it gives no record.
    static Ref<DorvoSocketReceiveDataProxy> invokeMethod(const std::string& name, const Ref<ByteArray>& buffer);
};

}  // namespace dorvo
