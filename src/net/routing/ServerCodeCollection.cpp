/*
 * Maps message ids to names and names to parsers, in tables shared by the whole process. The init
 * and add methods fill them from classes and script tables. An incoming message then takes two
 * steps: `getSocketEvent` gives the name for its id, and `invokeMethod` runs the parser of that
 * name on the payload. Ids and parsers meet only through the name, so both must be registered
 * under the same spelling.
 */
#include "net/routing/ServerCodeCollection.h"

#include <unordered_map>

#include "core/DorvoDebug.h"
#include "engine/object/Text.h"
#include "engine/script/ScriptFunction.h"
#include "net/messages/DorvoSocketReceiveDataProxy.h"
#include "net/routing/MethodCls.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {
namespace {

struct Tables {
    // The parsers hold references to their objects, so the first use of the tables also arranges
    // for them to be emptied at the end.
    Tables() { Object::atEnd(&ServerCodeCollection::clear); }
    std::unordered_map<std::int16_t, std::string> code_ls;
    std::unordered_map<std::string, MethodCls> parser_ls;
    std::unordered_map<std::string, std::string> parserLua_ls;  // to the function's dotted name
};

Tables& tables() {
    static Tables all;
    return all;
}

// "keeyConnectMsg" passes, as its lower-case form ends in "msg". The tables themselves keep the
// original spelling.
bool isParser(const std::string& name) { return text::toLower(name).find("msg") != std::string::npos; }

}  // namespace

void ServerCodeCollection::initServerInterface(const std::vector<Ref<Object>>& interfaces) {
    for (const Ref<Object>& interface : interfaces)
        for (const auto& [name, value] : interface->classInfo().constants)
            if (value.int32() > 0 && value.int32() <= INT16_MAX)
                addCode(static_cast<std::int16_t>(value.int32()), name);
}

void ServerCodeCollection::initParserServerCode(const std::vector<Ref<Object>>& holders) {
    // A name that is taken already is logged and skipped, so the order of the holders decides
    // which parser stays.
    for (const Ref<Object>& holder : holders)
        for (const MethodCls& parser : MethodCls::allOf(holder, isParser))
            if (!tables().parser_ls.emplace(parser.name, parser).second)
                DorvoDebug::LogError("_initParserServerCode eror", parser.name);
}

void ServerCodeCollection::addServerInterfaceLua(const Ref<ScriptTable>& codes, const std::string&) {
    if (!codes) return;
    // The table is read the other way round: its key is the name and its value the id. Negative
    // ids are accepted here, unlike those from constants.
    for (const Value& key : codes->keys()) addCode(codes->int16(key), key.toText());
}

void ServerCodeCollection::addParserServerCodeLua(const Ref<ScriptTable>& parsers, const std::string& tableName) {
    if (!parsers) throw ArgumentError("the table of parsers " + tableName + " is missing");
    for (const Value& key : parsers->keys()) {
        const std::string name = key.toText();
        // On a duplicate, `entry` is the earlier one, whose function the error names. Keys handled
        // before the failing one stay registered. Only script parsers are compared; a name that
        // the framework parses too is accepted, but `invokeMethod` prefers the framework's.
        auto [entry, isNew] = tables().parserLua_ls.emplace(name, tableName + "." + name);
        if (!isNew) throw ArgumentError("the message " + name + " has a parser already: " + entry->second);
    }
}

void ServerCodeCollection::addCode(std::int16_t code, const std::string& name) {
    // Id 0 is left out silently, while a second name for an id is logged and dropped.
    if (code != 0 && !tables().code_ls.emplace(code, name).second) DorvoDebug::LogWarning("server code error,", code);
}

void ServerCodeCollection::clear() {
    tables().code_ls.clear();
    tables().parser_ls.clear();
    tables().parserLua_ls.clear();
}

const std::string& ServerCodeCollection::getSocketEvent(std::int16_t id) {
    // Gives the reference something lasting to point to when the id isn't found. A name that is
    // found belongs to the table, and the reference to it ends with `clear`.
    static const std::string unknown;
    auto found = tables().code_ls.find(id);
    return found == tables().code_ls.end() ? unknown : found->second;
}

Ref<DorvoSocketReceiveDataProxy> ServerCodeCollection::invokeMethod(const std::string& name,
                                                                    const Ref<ByteArray>& buffer) {
    const Tables& all = tables();
    // A parser found here settles the matter: if it gives no record, the scripts aren't asked.
    if (auto own = all.parser_ls.find(name); own != all.parser_ls.end()) return own->second.invokeMethod(buffer);
    auto scripted = all.parserLua_ls.find(name);
    if (scripted == all.parserLua_ls.end()) return nullptr;
    return DorvoCallLuaTool::callLuaReObject<DorvoSocketReceiveDataProxy>(scripted->second, buffer);
}

}  // namespace dorvo
