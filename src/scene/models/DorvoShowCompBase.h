#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

/// Base of the widgets through which a model is handled. It hears its pointer unfiltered, once that is asked for.
class DorvoShowCompBase : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoShowCompBase>& it);

protected:
    /// From now on the three operations below are called. Asking twice adds nothing.
    void _createEventDownUpOut();
    void _removeEventDownUpOut();

    virtual void onPress(BaseEventData&) {}
    virtual void onRelease(BaseEventData&) {}
    virtual void onMouseMove(BaseEventData&) {}

    void onEnd() override;
};

}  // namespace dorvo
