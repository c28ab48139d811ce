/*
 * A behaviour with a single call, `play`, which writes a log entry and leaves the object as it is.
 */
#pragma once
#include "core/DorvoBehaviour.h"
#include "engine/log/Log.h"

namespace dorvo {

/// Shakes its object.
class DorvoTweenShake : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoTweenShake>& it) { it.extends<DorvoBehaviour>(); }

    void play(float range, float seconds) { log::notBuiltYet("DorvoTweenShake::play"); }
};

}  // namespace dorvo
