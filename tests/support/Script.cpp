/*
 * Gives tests a script state with the engine's and the framework's classes, and turns the result
 * or error of each chunk into text.
 */
#include "support/Script.h"

#include "engine/object/ClassOf.h"
#include "engine/script/EngineClasses.h"
#include "script/FrameworkClasses.h"

namespace dorvo::testing {

Script::Script() : state(create<ScriptState>()) {
    registerEngineClasses();
    registerFrameworkClasses();
    // Comes after both registrations, since it passes on what the registry holds by then.
    for (const ClassInfo* info : ClassRegistry::all()) state->registerClass(*info);
}

Script::~Script() { state->close(); }

std::string Script::operator()(const std::string& chunk) const {
    try {
        return state->run(chunk, "=test").toText();
    } catch (const ScriptError& error) {
        return error.what();
    }
}

}  // namespace dorvo::testing
