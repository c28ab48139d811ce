#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// The view into augmented reality. No tracking comes with the framework, so nothing ever finds a target.
class ARctrl : public Component {
public:
    static void describe(ClassOf<ARctrl>& it);
    void onStart() override;

    enum class ARState { Default, Searching, Find };
    bool FindSuc() const { return state == ARState::Find; }
    // Where a tracking would report.
    void StateChange() {}
    void ShowModel() {}

    ARState state = ARState::Default;
};

}  // namespace dorvo
