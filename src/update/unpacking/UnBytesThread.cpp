/*
 * Loads the scripts of the package store on a background thread and puts them into the script
 * cache, as source or as compiled functions. The list of scripts, the loan and the settings are
 * gathered by the caller's thread before the new one starts. Each script is then read, with a
 * second try, and stored or its old entry replaced; a bad script doesn't hold up the others. The
 * answer is posted after the last one.
 */
#include "update/unpacking/UnBytesThread.h"

#include "engine/object/Collections.h"
#include "script/DorvoLuaInit.h"
#include "update/UpdateVerControl.h"
#include "update/WorkerAnswer.h"

namespace dorvo {
namespace {

std::vector<Ref<UpdateVerFile>> scriptsInStore() {
    std::vector<Ref<UpdateVerFile>> scripts;
    // Without a store the list is empty, and the thread still runs and answers.
    if (!UpdateVerControl::lst_path) return scripts;
    for (auto& [path, value] : UpdateVerControl::lst_path->entries)
        if (auto entry = value.as<UpdateVerFile>(); entry && entry->isLua()) scripts.push_back(entry);
    return scripts;
}

}  // namespace

void UnBytesThread::run(bool compiles) {
    if (started_) return;
    // Made before started_ is set: if no state can be lent, this throws and a later call can still
    // run.
    const Ref<ScriptLoan> loan = compiles ? create<ScriptLoan>() : nullptr;
    started_ = true;
    if (const Ref<Dictionary>& store = UpdateVerControl::lst_path)
        trace(compiles ? "lua 11count" : "lua 22count", store->entries.size());
    startThread([self = Ref<UnBytesThread>(this), scripts = scriptsInStore(), loan, drops = UpdateVerControl::flag5,
                 complete = std::move(completeCall)](Worker::Life& life) {
        const Ref<List> damaged = create<List>();
        for (const Ref<UpdateVerFile>& script : scripts) {
            if (life.isStopping()) return;
            const std::optional<Bytes> source = self->sourceOf(*script);
            // Added once for each script, so a package with two unreadable scripts is listed
            // twice. Scripts that fail to compile aren't in the list.
            if (!source) damaged->items.emplace_back(script->updateFile);
            if (loan)
                self->addLuaCacheNew(*script, source, *loan);
            else
                addLuaCache(*script, source);
            if (loan && drops) script->dropBytes();
        }
        WorkerAnswer::post(complete, *self, life, damaged, loan);
    });
}

/// None when it can't be read or unpacked.
std::optional<Bytes> UnBytesThread::sourceOf(const UpdateVerFile& script) {
    try {
        return script.read();
    } catch (const std::exception&) {
        // A storage may give at the second time what it has refused at the first.
    }
    try {
        return script.read();
    } catch (const std::exception& error) {
        traceFault(script, error);
        return std::nullopt;
    }
}

void UnBytesThread::addLuaCache(const UpdateVerFile& script, const std::optional<Bytes>& source) {
    // The source is added under the full name but erased without its extension: "ui/main.lua"
    // clears "ui/main". A name without a dot is used whole.
    const std::string name = script.getLuaStr();
    if (source)
        DorvoLuaInit::addLuaByte(name, *source);
    else
        DorvoLuaInit::luacache.erase(name.substr(0, name.rfind('.')));  // the older one doesn't fit the other scripts
}

void UnBytesThread::addLuaCacheNew(const UpdateVerFile& script, const std::optional<Bytes>& source,
                                   const ScriptLoan& loan) {
    const std::string name = script.getLuaStr();
    // Stays null when the source is missing or doesn't compile, and is passed on as null, so the
    // older function of that name isn't kept.
    Ref<ScriptFunction> function;
    try {
        if (source) function = loan.compile(view(*source), name);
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
