/*
 * Keeps count of which script states are lent to workers, and lets compilations take turns. A loan
 * makes its claim when created and ends it at the latest when destroyed.
 */
#include "update/unpacking/ScriptLoan.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "script/LuaScriptMgr.h"

namespace dorvo {
namespace {

std::mutex compiling;
constinit std::vector<const ScriptState*> lent;  // once for each loan; of the main thread

}  // namespace

ScriptLoan::Claim::Claim() {
    if (LuaScriptMgr::Instance) state_ = LuaScriptMgr::Instance->getLuaStateNew();
    // Thrown before anything is lent or listed, so there is nothing to undo.
    if (!state_) throw Error("there is no script state to compile into");
    state_->lend();
    lent.push_back(state_.get());
}
ScriptLoan::Claim::~Claim() = default;

void ScriptLoan::Claim::end() {
    // Emptying the field makes a second call do nothing.
    const Ref<ScriptState> state = std::exchange(state_, nullptr);
    if (!state) return;
    // Removes one entry only: with two loans on a state, the first end leaves one, and the second
    // gives the state back.
    lent.erase(std::ranges::find(lent, state.get()));
    if (std::ranges::count(lent, state.get()) == 0) state->takeBack();
}

ScriptLoan::ScriptLoan() : claim(std::make_shared<Claim>()) {}
ScriptLoan::~ScriptLoan() { claim->end(); }

Ref<ScriptFunction> ScriptLoan::compile(std::string_view source, const std::string& name) const {
    std::lock_guard turn(compiling);
    return claim->state_->compile(source, "@" + name);
}

void ScriptLoan::describe(ClassOf<ScriptLoan>& it) {
    it.extends<Object>();
    it.abstract();
}
DORVO_CLASS(ScriptLoan);

}  // namespace dorvo
