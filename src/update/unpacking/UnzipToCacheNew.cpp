/*
 * Replaces the plain source by what the borrowed script state compiles from it, and turns a
 * `ScriptError` into none, so one bad script doesn't end the run.
 */
#include "update/unpacking/UnzipToCacheNew.h"

#include "script/DorvoLuaInit.h"
#include "update/unpacking/ScriptLoan.h"

namespace dorvo {

Ref<ScriptLoan> UnzipToCacheNew::borrowState() const { return create<ScriptLoan>(); }

Value UnzipToCacheNew::prepare(const std::string& name, Bytes source, const ScriptLoan* loan) {
    if (source.empty()) return {};
    // The mark rises with each hit: a 9 MB script is logged, an 8.5 MB one after it isn't.
    if (source.size() > largest_) {
        largest_ = source.size();
        trace("UnzipToCacheNew data max", largest_);
    }
    try {
        return loan->compile(view(source), name);
    } catch (const ScriptError& error) {
        trace(error.what());
        DorvoLuaInit::warnOfFault(name, error);
        return {};
    }
}

void UnzipToCacheNew::describe(ClassOf<UnzipToCacheNew>& it) { it.extends<UnzipToCache>(); }
DORVO_CLASS(UnzipToCacheNew);

}  // namespace dorvo
