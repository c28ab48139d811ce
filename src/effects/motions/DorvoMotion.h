#pragma once
#include "engine/log/Log.h"
#include "ui/DorvoComponent.h"

namespace dorvo {

/// An animation made of the sprites of an atlas.
class DorvoMotion : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoMotion>& it) { it.extends<DorvoComponent>(); }

    void play() { log::notBuiltYet("DorvoMotion::play"); }
    void stop() { log::notBuiltYet("DorvoMotion::stop"); }
};

}  // namespace dorvo
