#pragma once

namespace dorvo {

class ScriptState;

/// Gives a state its `require`, which is the same for loose scripts and for those of the script cache.
///
/// "a/b" and "a.b" are one module. It runs when it is first required, with its name as argument, and again when the
/// cache has got it anew. One that fails may be tried again. While it runs, whoever requires it gets what it has stored
/// so far, or true. Where the game has no script of a name, the runtime's own are found by their short names, and then
/// the native libraries.
///
/// Only a module that is missing or can't be compiled differs: a loose one is an error, a cached one answers true.
void installRequire(ScriptState& state);

}  // namespace dorvo
