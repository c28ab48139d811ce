#include "update/unpacking/UnBytesThread.h"

#include "script/DorvoLuaInit.h"
#include "update/UpdateVerControl.h"
#include "update/WorkerAnswer.h"

namespace dorvo {
namespace {

std::vector<Ref<UpdateVerFile>> scriptsInStore() {
    std::vector<Ref<UpdateVerFile>> scripts;
    if (!UpdateVerControl::lst_path) return scripts;
    for (auto& [path, value] : UpdateVerControl::lst_path->entries)
        if (auto entry = value.as<UpdateVerFile>(); entry && entry->isLua()) scripts.push_back(entry);
    return scripts;
}

}  // namespace

void UnBytesThread::run(bool compiles) {
    if (started_) return;
    const Ref<ScriptLoan> loan = compiles ? create<ScriptLoan>() : nullptr;
    started_ = true;
    if (const Ref<Dictionary>& store = UpdateVerControl::lst_path)
        trace(compiles ? "lua 11count" : "lua 22count", store->entries.size());
    startThread([self = Ref<UnBytesThread>(this), scripts = scriptsInStore(), loan, drops = UpdateVerControl::flag5,
                 complete = std::move(completeCall)](Worker::Life& life) {
        for (const Ref<UpdateVerFile>& script : scripts) {
            if (life.isStopping()) return;
            if (loan)
                self->addLuaCacheNew(*script, *loan);
            else
                self->addLuaCache(*script);
            if (loan && drops) script->dropBytes();
        }
        WorkerAnswer::post(complete, *self, life, {}, loan);
    });
}

void UnBytesThread::addLuaCache(const UpdateVerFile& script) {
    const std::string name = script.getLuaStr();
    try {
        DorvoLuaInit::addLuaByte(name, script.read());
    } catch (const std::exception& error) {
        traceFault(script, error);
        DorvoLuaInit::luacache.erase(name.substr(0, name.rfind('.')));  // the older one doesn't fit the other scripts
    }
}

void UnBytesThread::addLuaCacheNew(const UpdateVerFile& script, const ScriptLoan& loan) {
    const std::string name = script.getLuaStr();
    Ref<ScriptFunction> function;
    try {
        function = loan.compile(view(script.read()), name);
    } catch (const std::exception& error) {
        traceFault(script, error);
    }
    DorvoLuaInit::addLuaCacheNew(name, function);
}

void UnBytesThread::traceFault(const UpdateVerFile& script, const std::exception& error) {
    trace("lua reg error", script.getLuaStr(), script.fullPath);
    trace(error.what());
    DorvoLuaInit::warnOfFault(script.getLuaStr(), error);
}

void UnBytesThread::describe(ClassOf<UnBytesThread>& it) { it.extends<ThreadBase>(); }
DORVO_CLASS(UnBytesThread);

}  // namespace dorvo
