#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class DorvoRotationCircle;

/// A child of a dial that stays upright while the dial turns.
class DorvoRotationCircleCell : public Component {
public:
    static void describe(ClassOf<DorvoRotationCircleCell>& it);

    void onStart() override;
    /// After the dial has turned, whichever of the two was made first.
    void onLateUpdate() override;

private:
    Ref<DorvoRotationCircle> circle_;
};

}  // namespace dorvo
