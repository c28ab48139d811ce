#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/script/ScriptFunction.h"

namespace dorvo {

/// The scripts' state in the hands of a worker that compiles into it. The state comes back when the worker's answer is
/// delivered; and without an answer, at the end of the frame in which the worker lets go of the loan.
class ScriptLoan : public Object {
public:
    class Claim;
    static void describe(ClassOf<ScriptLoan>& it);
    /// Lends the host's state, on the main thread. Fails when there is none, and while its scripts run.
    ScriptLoan();
    ~ScriptLoan() override;

    /// For the worker. Fails with a `ScriptError`. A worker that was killed may still be at it when the next one
    /// begins: they take turns, and the state comes back after the last.
    Ref<ScriptFunction> compile(std::string_view source, const std::string& name) const;

    /// By which the main thread ends the loan once the worker is done, without keeping it from ending by itself.
    const std::shared_ptr<Claim> claim;
};

class ScriptLoan::Claim {
public:
    Claim();
    ~Claim();
    /// On the main thread; the first call counts.
    void end();

private:
    friend class ScriptLoan;
    Ref<ScriptState> state_;
};

}  // namespace dorvo
