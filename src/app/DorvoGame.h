#pragma once
#include "core/DorvoBaseLua.h"

namespace dorvo {

/// The framework base of the main component, and the one global game object: app-wide events are dispatched on it.
class DorvoGame : public DorvoBaseLua {
public:
    static void describe(ClassOf<DorvoGame>& it);
    void onCreated() override;

    static bool quited;  // no disposal work is done and no script called any more
};

}  // namespace dorvo
