#pragma once
#include <string>

#include "engine/script/ScriptState.h"

namespace dorvo::testing {

/// A script state that knows every class, as a script author finds it.
class Script {
public:
    Script();
    ~Script();
    /// What a chunk returns, or the message of its error.
    std::string operator()(const std::string& chunk) const;

    const Ref<ScriptState> state;
};

}  // namespace dorvo::testing
